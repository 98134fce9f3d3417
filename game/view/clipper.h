#pragma once
// Cuts ground shapes where the camera can't see them, before they are projected.
#include <span>
#include <vector>

#include "game/view/screen_mapping.h"

namespace game {

class Clipper {
public:
    using Polygon = std::vector<engine::Vec2>;
    static engine::Result<Clipper> load(const engine::Package& package);
    explicit Clipper(std::size_t max_input_vertices = 0, double near_inset = 0)
        : most_(max_input_vertices), inset_(near_inset) {}

    // Results may have fewer than 3 points: then there is nothing to draw. They hold until the next call.
    const Polygon& clip_near(std::span<const engine::Vec2> ground, const Navigation& navigation) const;
    const Polygon& present(std::span<const engine::Vec2> ground, const ScreenMapping& screen) const;  // screen pixels
    std::optional<std::pair<engine::Vec2, engine::Vec2>> segment(engine::Vec2 a, engine::Vec2 b,
                                                                 const ScreenMapping& screen) const;

private:
    double near_limit(const Navigation& navigation) const { return navigation.camera().near + inset_; }

    std::size_t most_;
    double inset_;  // metres beyond the near plane
};

}  // namespace game
