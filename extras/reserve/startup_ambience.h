#pragma once
// An earlier start screen: a picture that drifts and fades into a second one, stars, people on their way along the
// horizon, petals, and a glow in the sky. The same at every start, for one clock moves all of it.
#include "engine/canvas/painter.h"
#include "engine/files/files.h"

namespace reserve {

class StartupAmbience {
public:
    struct Layer {
        int count = 0;
        double speed = 0, size = 0, opacity = 0;  // heights of the screen a second; pixels
    };
    struct Policy {
        engine::TextureRef intro, login, walkers;
        std::vector<Layer> petals;
        int star_count = 0, walker_columns = 1, walker_rows = 2, walker_count = 0;
        double star_opacity = 0, walk_seconds = 1, walk_fps = 1, intro_path = 0, login_path = 0;
        std::vector<double> walker_sizes;
        double glow = 0, glow_seconds = 1, longest_frame = 0.1, parallax = 0;
        engine::Color petal;

        static engine::Result<Policy> load(const engine::Package& package, std::string_view path);
    };
    explicit StartupAmbience(Policy policy);

    double blend = 0;        // 0: the first picture, 1: the second
    void update(double dt);  // only while one sees it
    void draw(engine::Painter painter, engine::Vec2 size) const;

    double clock() const { return clock_; }
    std::size_t petals() const { return petals_.size(); }

private:
    struct Petal {
        double x, y, phase, speed, size, opacity;
    };
    struct Star {
        double x, y, phase;
    };
    void draw_walkers(const engine::Painter& painter, engine::Vec2 size) const;
    void draw_petals(const engine::Painter& painter, engine::Vec2 size) const;

    const Policy policy_;
    std::vector<Petal> petals_;
    std::vector<Star> stars_;
    std::vector<double> walkers_;  // their phases
    double clock_ = 0;
    std::shared_ptr<engine::Material> sky_glow_;
};

}  // namespace reserve
