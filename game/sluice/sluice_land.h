#pragma once
// The place below the meadow as it is baked: floor, walls, things, the dam around them, and its own light.
#include "game/render/flora.h"
#include "game/render/ground.h"
#include "game/render/landscape.h"
#include "game/sluice/sluice_gates.h"
#include "game/sluice/sluice_walls.h"

namespace game {

class SluiceLand {
public:
    // In slices between frames.
    static engine::Task<engine::Result<std::unique_ptr<SluiceLand>>> load(const engine::Package& package,
                                                                          engine::Scheduler& scheduler,
                                                                          const SluicePlan& plan);

    // `landscape` has this place's lighting then.
    void draw(const engine::Painter& painter, const Moment& now, Landscape& landscape);

    Lighting lighting;  // to be exchanged with the landscape's
    SluiceGates gates;
    const engine::TextureRef entrance;  // the way in, as it lies on the meadow

private:
    struct Floor {
        engine::Rect area;
        std::vector<std::uint16_t> tiles;
        engine::Color mist, vault;  // what far ground ends in; what is above everything
        Gloom gloom;
    };
    struct Parts {
        Floor floor;
        Petals petals;
        Ground ground;
        Props props;
        SluiceWalls walls;
        engine::TextureRef dam;
    };
    SluiceLand(LightingScene light, SluiceGates gates, engine::TextureRef entrance, Parts parts);

    Parts parts_;
};

}  // namespace game
