#pragma once
// What a fighter does at a moment, what it shows, and what it has left: from the stamps that the world wrote to phases,
// poses, pace and breath.
#include <limits>

#include "game/combat/combat_state.h"
#include "game/fighting/fight_book.h"

namespace game {

enum class CombatPhase : std::uint8_t { down, stagger, hitstop, guard, ready, dodge, startup, active, recovery };

// How a body may turn. As it is made: as it likes.
struct Turning {
    std::optional<double> yaw;                               // the only one it may have
    double speed = std::numeric_limits<double>::infinity();  // radians a second

    double clamp(double previous, double next, double seconds) const;
};

class CombatClock {
public:
    struct Pose {
        std::string_view clip;  // lives as long as the state and the clock
        double seconds = 0;
        std::int64_t seq = 0;
    };
    static engine::Result<CombatClock> load(const engine::Package& package);

    const FightBook& book() const { return book_; }  // by which it goes

    static CombatPhase phase(const CombatState& state, double world_ms);
    double movement_multiplier(const CombatState& state, double world_ms) const;
    // Unless `strikes_hold`, only a dodge keeps its way.
    Turning turning(const CombatState& state, double world_ms, bool strikes_hold = true) const;
    std::optional<Pose> pose(const CombatState& state, double world_ms) const;  // nothing: it stands or walks

    double stamina(const CombatState& state, double world_ms) const;  // with what came back or drained since
    // Why it can't jump, as the player reads it; empty: it can.
    std::string_view jump_refusal(const CombatState& state, double world_ms, bool airborne = false) const;

private:
    const Move* move_for(const CombatAction& action) const;
    std::optional<Pose> reaction(const CombatState& state, double world_ms) const;
    std::string_view action_clip(const CombatState& state, double world_ms) const;
    double move_seconds(const Move& move, const CombatAction& action, double world_ms) const;
    static double landing_seconds(const CombatAction& action, double world_ms, double native);
    double native_seconds(std::string_view clip) const;

    FightBook book_;
    std::map<std::string, double, std::less<>> native_seconds_;
    double guard_ = 1, startup_ = 1, active_ = 1, recovery_ = 1;  // parts of the full pace
    double facing_offset_ = 0, turn_speed_ = 0;                   // radians, and radians a second
};

}  // namespace game
