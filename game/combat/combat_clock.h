#pragma once
// What a fighter does at a moment, and what it shows: from the stamps that the world wrote to phases, poses and pace.
#include <limits>
#include <map>
#include <tuple>

#include "engine/files/files.h"
#include "game/combat/combat_state.h"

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
    struct Move {
        std::string clip;
        bool pulse = false, chain = false;
        double startup = 0, active = 0, recovery_hit = 0, recovery_whiff = 0;  // frames
        std::optional<double> movement_multiplier;                             // in the air
    };
    struct Pose {
        std::string_view clip;  // lives as long as the state and the clock
        double seconds = 0;
        std::int64_t seq = 0;
    };
    static engine::Result<CombatClock> load(const engine::Package& package);

    const Move* move_for(const CombatAction& action) const;
    double frame_ms() const { return frame_ms_; }

    static CombatPhase phase(const CombatState& state, double now);
    double movement_multiplier(const CombatState& state, double now) const;
    Turning turning(const CombatState& state, double now) const;
    std::optional<Pose> pose(const CombatState& state, double now) const;  // nothing: it stands or walks

private:
    std::optional<Pose> reaction(const CombatState& state, double now) const;
    std::string_view action_clip(const CombatState& state, double now) const;
    double move_seconds(const Move& move, const CombatAction& action, double now) const;
    static double landing_seconds(const CombatAction& action, double now, double native);
    double native_seconds(std::string_view clip) const;

    double frame_ms_ = 1;
    // By ability, variant, whether in the air, and step of the series.
    std::map<std::tuple<std::string, std::string, bool, int>, Move, std::less<>> moves_;
    std::map<std::string, double, std::less<>> native_seconds_;
    double guard_ = 1, startup_ = 1, active_ = 1, recovery_ = 1;  // parts of the full pace
    double facing_offset_ = 0, turn_speed_ = 0;                   // radians, and radians a second
    double player_recovery_ = 0, knockdown_ = 0, fall_ = 0, get_up_ = 0;
};

}  // namespace game
