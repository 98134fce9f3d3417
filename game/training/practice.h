#pragma once
// The rules of the training room: the player's own blows against a dummy that neither falls nor strikes back, without
// any world. Times are milliseconds of a clock of its own.
#include "game/avatar/loadout.h"
#include "game/combat/combat_clock.h"

namespace game {

class Practice {
public:
    enum class Deed : std::uint8_t { rest, guard, strike, pulse, burst };
    struct Policy {
        double combo_ms = 0, pulse_cooldown_ms = 0;
        double transform_ms = 0, burst_damage = 1;  // the latter a factor
        double attack_depth = 0;                    // metres that a blow reaches to either side
    };
    struct Target {  // from the player, in metres
        double ahead = 0, aside = 0;
        bool faced = false;
    };
    static constexpr int most_health = 400;

    Practice(const Policy& policy, const FightBook& book);  // both must outlive it

    bool allows(Deed deed) const;  // with what is in hand, and as one gets about
    bool press(Deed deed);         // true: it begins
    // The damage of a blow that has landed meanwhile.
    std::optional<int> advance(double seconds, const Target& target);
    void take(std::string_view weapon, Mobility mobility);  // ends what is being done
    void stop() { state_.action.reset(); }                  // what is being done
    void reset();

    const CombatState& state() const { return state_; }
    double now_ms() const { return now_ms_; }
    bool busy() const;  // in a blow, or on the way into the other form
    bool transforming() const { return now_ms_ - burst_at_ < policy_.transform_ms; }
    bool burst() const { return burst_; }
    double since_burst() const { return now_ms_ - burst_at_; }
    const Ability* ability(Deed deed) const;  // of a strike or pulse
    int target_health() const { return health_; }
    int hits() const { return hits_; }

private:
    std::string_view verb(Deed deed) const;  // likewise
    bool acting() const;

    const Policy& policy_;
    const FightBook& book_;
    CombatAccess access_;
    Mobility mobility_ = Mobility::ground;
    CombatState state_;
    static constexpr double never = -10'000;
    double now_ms_ = 0, struck_at_ = never, pulsed_at_ = never, burst_at_ = never;
    bool burst_ = false, landed_ = false;
    std::optional<Strike> strike_;  // the last one
    Series series_;                 // without pulses
    int health_ = most_health, hits_ = 0;
};

}  // namespace game
