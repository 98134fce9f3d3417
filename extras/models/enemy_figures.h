#pragma once
// Enemies as figures in a scene: each on its pedestal, with a ring when it is the target, the ground that its attack
// covers, and the short stop of a blow that hits.
#include "extras/models/clip_mixer.h"
#include "extras/models/enemy_clock.h"
#include "extras/space/gltf.h"

namespace models {

class EnemyFigures {
public:
    struct Data {
        Motion motion;
        engine::model::Model model;
        double scale = 1, position_y = 0;
        double frame_ms = 16;
        struct Move {
            double hitstop = 3, hitstun = 14;  // frames
        };
        std::map<std::string, Move, std::less<>> moves;

        static engine::Result<Data> load(const engine::Package& package);
    };
    // Both have to outlive it.
    EnemyFigures(engine::model::Scene& scene, const Data& data) : scene_(scene), data_(data) {}

    // Each frame: what the server says of those to be shown, and its time in milliseconds.
    void update(const std::vector<engine::Json>& enemies, double now, std::string_view focus_id);
    void process_event(const engine::Json& event, double now);
    void freeze_enemy(const std::string& id, double until, std::optional<engine::Vec3> held = {});
    bool frozen(const std::string& id) const { return frozen_.contains(id); }
    void reset();

    struct Label {
        std::string name, state;
        engine::Vec3 place;  // above the head
    };
    std::vector<Label> labels() const;
    engine::model::Node* find(std::string_view id) const;

private:
    struct Figure {
        explicit Figure(const Data& data) : clock(data.motion) {}
        engine::model::Node* root = nullptr;
        engine::model::Node* focus = nullptr;
        engine::model::MeshNode* telegraph = nullptr;
        std::shared_ptr<engine::model::StandardMaterial> warning, accent;
        std::optional<std::pair<double, double>> fan;  // as the telegraph was last built
        EnemyClock clock;
        std::unique_ptr<ClipMixer> mixer;
        Label label;
    };
    Figure& ensure(const std::string& id);
    void drop(const std::string& id);
    void render(Figure& figure, const engine::Json& enemy, double now, bool focused);

    engine::model::Scene& scene_;
    const Data& data_;
    std::map<std::string, Figure, std::less<>> figures_;
    std::map<std::string, EnemyClock::Freeze, std::less<>> frozen_;
    std::set<std::string> handled_;  // events
};

// Lies flat; its middle points along start + angle / 2.
engine::model::Surface fan_mesh(double start, double angle, engine::model::MaterialRef material);

}  // namespace models
