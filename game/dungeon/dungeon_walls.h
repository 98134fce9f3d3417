#pragma once
// The walls of the dungeon: pictures upright or lying in space, seen from their front.
#include "engine/canvas/painter.h"
#include "engine/files/files.h"
#include "game/render/lighting.h"
#include "game/render/props.h"

namespace game {

class DungeonWalls {
public:
    static engine::Result<DungeonWalls> load(const engine::Package& package);

    void draw(const engine::Painter& painter, const ScreenMapping& screen, const Lighting& lighting,
              const Gloom& gloom) const;

private:
    struct Face {
        engine::Vec3 corner, right, down;  // the upper left one, and the ways along its edges
        engine::Rect source;
    };
    void draw_face(engine::Painter painter, const ScreenMapping& screen, const Face& face) const;

    engine::TextureRef texture_;
    std::vector<Face> faces_;
};

}  // namespace game
