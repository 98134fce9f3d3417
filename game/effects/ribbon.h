#pragma once
// The light that a strike leaves behind: a crescent after a blade, a ring, a thrust, the way of a fist.
#include "game/effects/afterimage_version.h"
#include "game/effects/attack_model.h"

namespace game {

struct AfterimagePolicy {
    double max_active_ms = 0, max_late_ms = 0;  // longer blows leave none; later ones come without
    double trail_ms = 0, punch_trail_ms = 0;    // how long it lasts
    double melee_height = 0, punch_width = 0;   // metres; part of the reach
    int segments = 0;
    double flight_ahead_ms = 0, trail_meters = 0;  // how far a flight may outrun its report; the light behind it
    double impact_ms = 0;
    std::size_t max_flights = 0, max_impacts = 0, max_effects = 0;
    double pixel_step = 0;  // logical pixels
    engine::Color violet, mint, core, mob, beam;
    AfterimageVersion version = {};

    static engine::Result<AfterimagePolicy> load(const engine::Package& package);
};

struct Ribbon {
    AttackShape shape;
    double born = 0, lifetime = 0;  // milliseconds of the world's clock

    // The ribbon of a blow that hits or has hit, whose fighter covers `shape`.
    static std::optional<Ribbon> of(const AttackShape& shape, const CombatAction& action, double now,
                                    const AfterimagePolicy& policy, double kick_height);

    static constexpr int layers = 3;  // from the widest to the core
    // Four corners each; none before and after its time.
    void quads(std::vector<engine::Vec3>& out, double age, int layer, const AfterimagePolicy& policy,
               double frame_ms) const;

private:
    void arc(std::vector<engine::Vec3>& out, double t, int layer, int segments, bool sharp) const;
    void thrust(std::vector<engine::Vec3>& out, double t, int layer, double width) const;
    void limb(std::vector<engine::Vec3>& out, double age, int layer, double frame_ms) const;
};

}  // namespace game
