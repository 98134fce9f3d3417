#pragma once
// The waves that the second form sends off its blade, and the rings where they end.
#include "game/combat/combat_controller.h"
#include "game/effects/art_layer.h"
#include "game/live/live_controller.h"

namespace game {

class WaveView {
public:
    struct Parts {
        std::string ability_id, skill;  // how the skill of its events begins
        std::size_t max_flights = 0, max_impacts = 0;
        double impact_ms = 0, appearance_ms = 0, ahead_ms = 0, cell = 0;
        engine::TextureRef atlas;  // six frames across, eight facings down

        static engine::Result<Parts> load(const engine::Package& package);
    };
    WaveView(const CombatController& combat, const LiveController& live, Parts parts)
        : combat_(combat), live_(live), parts_(std::move(parts)) {}

    void read();  // after each update of the world
    void draw(const engine::Painter& painter, const Moment& now);
    void clear() { rings_.clear(); }

private:
    struct Ring {
        engine::Vec3 position;
        double at;
    };
    void draw_wave(engine::Painter painter, const Flight& flight, const Moment& now) const;

    const CombatController& combat_;
    const LiveController& live_;
    const Parts parts_;
    std::vector<Ring> rings_;
    ArtLayer art_;
};

}  // namespace game
