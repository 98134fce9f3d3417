#pragma once
// The walls of the dungeon: pictures upright or lying in space, seen from their front.
#include "engine/files/files.h"
#include "game/render/faces.h"
#include "game/render/lighting.h"
#include "game/render/props.h"

namespace game {

class DungeonWalls {
public:
    static engine::Result<DungeonWalls> load(const engine::Package& package);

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
