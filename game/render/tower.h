#pragma once
// The company tower from outside: one upright picture a side, of which those that face the camera are drawn.
#include <vector>

#include "engine/base/slices.h"
#include "engine/canvas/painter.h"
#include "engine/files/files.h"
#include "game/render/faces.h"
#include "game/render/lighting.h"

namespace game {

class Tower {
public:
    static engine::Task<engine::Result<Tower>> load(const engine::Package& package, engine::Slices& slices);

    void draw(const engine::Painter& painter, const ScreenMapping& screen, const Lighting& lighting);

private:
    struct Wall {
        std::string file;
        engine::Image painted;
        std::shared_ptr<engine::Texture> lit;
        engine::Vec2 before;  // where its light is measured
        std::optional<bool> lit_for_night;
    };
    static void light(Wall& wall, const Lighting& lighting);

    std::vector<Wall> walls_;
    Faces sides_;
};

}  // namespace game
