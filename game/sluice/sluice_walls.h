#pragma once
// The walls of the sluice: pictures upright or lying in space, seen from their front.
#include "engine/files/files.h"
#include "game/render/faces.h"
#include "game/render/lighting.h"
#include "game/render/props.h"

namespace game {

class SluiceWalls {
public:
    static engine::Result<SluiceWalls> load(const engine::Package& package);

    void draw(const engine::Painter& painter, const ScreenMapping& screen, const Lighting& lighting,
              const Gloom& gloom) const;

private:
    struct Wall {
        Face face;
        engine::Vec2 middle;
    };
    std::vector<Wall> walls_;
};

}  // namespace game
