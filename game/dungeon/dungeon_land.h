#pragma once
// The place below the meadow as it is baked: floor, walls, things, the dam around them, and its own light.
#include "game/dungeon/dungeon_gates.h"
#include "game/dungeon/dungeon_walls.h"
#include "game/render/flora.h"
#include "game/render/ground.h"
#include "game/render/landscape.h"

namespace game {

class DungeonLand {
public:
    // In slices between frames.
    static engine::Task<engine::Result<std::unique_ptr<DungeonLand>>> load(const engine::Package& package,
                                                                           engine::Scheduler& scheduler,
                                                                           const DungeonTemplate& plan);

    // `landscape` has this place's lighting then.
    void draw(const engine::Painter& painter, const Moment& now, Landscape& landscape);

    Lighting lighting;  // to be exchanged with the landscape's
    DungeonGates gates;
    const engine::TextureRef entrance;  // the way in, as it lies on the meadow

private:
    struct Floor {
        engine::Rect area;
        std::vector<std::uint16_t> tiles;
        engine::Color mist, vault;  // what far ground ends in; what is above everything
        Gloom gloom;
    };
    DungeonLand(LightingScene light, DungeonGates gates, engine::TextureRef entrance, Floor floor, Petals petals,
                Ground ground, Props props, DungeonWalls walls, engine::TextureRef dam);

    const Floor floor_;
    Petals petals_;
    Ground ground_;
    Props props_;
    DungeonWalls walls_;
    const engine::TextureRef dam_;
};

}  // namespace game
