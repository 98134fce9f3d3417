#pragma once
// What a look changes in the whole scene: fog, light and background, which headlamp shines, and one clock for many
// figures of a crowd. All of it is remembered when first seen, and put back in "toon".
#include "engine/base/handle.h"
#include "extras/models/style/style_shaders.h"
#include "extras/space/scene.h"

namespace models::style {

// A material that stands for one of the scene's own. Values that stay the same aren't written again.
class Variant {
public:
    Variant(const engine::model::MaterialRef& source, std::shared_ptr<engine::model::ShaderMaterial> shown)
        : source_(source), shown_(std::move(shown)) {}
    engine::model::MaterialRef source() const { return source_.lock(); }
    const std::shared_ptr<engine::model::ShaderMaterial>& shown() const { return shown_; }
    void set(const std::string& name, engine::ShaderValue value);
    int writes() const { return writes_; }
    bool on_shared_clock = false;

private:
    std::weak_ptr<engine::model::SurfaceMaterial> source_;
    std::shared_ptr<engine::model::ShaderMaterial> shown_;
    int writes_ = 0;
};
using Variants = std::map<const engine::model::SurfaceMaterial*, Variant>;  // by source

class SceneOverrides {
public:
    SceneOverrides(engine::model::Scene& main, Variants& variants) : main_(main), variants_(variants) {}
    ~SceneOverrides() { release_clock(); }

    bool set_fog_range(double near, double far);
    std::function<engine::Vec3()> player_position;  // where there is one, it chooses the fog's range
    void pass(Mode mode);                           // over all airs and lights of the scene
    void sync_fog(Variant& variant, Mode mode) const;

    // The first active one shines, with the look's own light. An owner is any object: its address.
    bool register_scoped_headlamp(engine::model::LightNode& light, const void* owner);
    bool set_scoped_headlamp(const void* owner, bool active);
    bool release_scoped_headlamp(const void* owner);
    void sync_headlamps();

    // Figures whose own time is exactly the clock's take it from there: one write moves them all.
    bool set_shared_crowd_clock(engine::model::Node& owner, int epoch, double value,
                                const std::vector<engine::model::MaterialRef>& sources);
    bool advance_shared_crowd_clock(const engine::model::Node& owner, int epoch, double value);
    bool clear_shared_crowd_clock(const engine::model::Node& owner, int epoch);
    int clock_writes() const { return clock_writes_; }
    void sync_crowd(Variant& variant, const engine::model::StandardMaterial& source);

private:
    struct Headlamp {
        engine::Handle<engine::model::LightNode> light;
        const void* owner;
        bool active = false;
    };
    struct Seen {
        std::weak_ptr<const void> alive;
        engine::Color background, ambient, fog;
        engine::Vec2 fog_range;
        double ambient_energy = 0, exposure = 1;
        bool visible = true;
    };
    Seen& first_seen(const engine::model::Node& node);
    bool owns_clock(const engine::model::Node& owner, int epoch) const;
    void upload(double value);
    void release_clock();

    engine::model::Scene& main_;
    Variants& variants_;
    Mode mode_ = Mode::toon;
    engine::Vec2 fog_range_{100, 1350};
    bool source_fog_ = false;
    std::map<const engine::model::Node*, Seen> seen_;
    std::vector<Headlamp> headlamps_;

    inline static SceneOverrides* clock_driver_ = nullptr;  // one look at a time
    engine::Handle<engine::model::Node> clock_owner_;
    int clock_epoch_ = -1, clock_writes_ = 0;
    std::optional<double> clock_value_;
    std::set<const engine::model::SurfaceMaterial*> clock_sources_;
};

}  // namespace models::style
