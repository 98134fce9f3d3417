#pragma once
// The company tower from outside: one upright picture a side, of which those that face the camera are drawn.
#include <vector>

#include "engine/base/slices.h"
#include "engine/canvas/painter.h"
#include "engine/files/files.h"
#include "game/render/lighting.h"
#include "game/view/screen_mapping.h"

namespace game {

class Tower {
public:
    static engine::Task<engine::Result<Tower>> load(const engine::Package& package, engine::Slices& slices);

    void draw(const engine::Painter& painter, const ScreenMapping& screen, const Lighting& lighting);

private:
    struct Side {
        engine::Vec2 center, right, normal;  // on the ground; the last two of length 1
        double from = 0, to = 0;             // metres along `right`
        double top = 0, bottom = 0;
        std::size_t wall = 0;
    };
    struct Wall {
        std::string file;
        engine::Image painted;
        std::shared_ptr<engine::Texture> lit;
        std::optional<bool> lit_for_night;
    };
    static void light(Wall& wall, const Lighting& lighting, engine::Vec2 before);

    std::vector<Side> sides_;
    std::vector<Wall> walls_;
};

}  // namespace game
