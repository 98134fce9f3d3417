#include "game/training/practice.h"

#include <cmath>

namespace game {

Practice::Practice(const Policy& policy, const Abilities& abilities, const CombatClock& clock)
    : policy_(policy), abilities_(abilities), clock_(clock) {
    access_.weapon = "tamrik";
}

const Ability* Practice::ability(Deed deed) const {
    if (deed == Deed::pulse) return abilities_.resolve("skill", access_);
    return abilities_.resolve(access_.weapon == "pixel_blaster" ? "fire" : "light", access_);
}

bool Practice::allows(Deed deed) const {
    if (deed == Deed::rest) return true;
    return mobility_ == Mobility::ground && (deed != Deed::burst || access_.weapon == "tamrik");
}

bool Practice::acting() const {
    using enum CombatPhase;
    const CombatPhase phase = CombatClock::phase(state_, now_);
    return phase == startup || phase == active || phase == recovery;
}

bool Practice::busy() const { return acting() || transforming(); }

bool Practice::press(Deed deed) {
    if (!allows(deed) || acting()) return false;
    if (deed == Deed::rest || deed == Deed::guard) {
        state_.guard = deed == Deed::guard;
        return true;
    }
    if (deed == Deed::burst) {
        burst_ = !burst_;
        burst_at_ = now_;
        return true;
    }
    if (transforming()) return false;
    if (deed == Deed::pulse && now_ - pulsed_at_ < policy_.pulse_cooldown_ms) return false;
    const Ability* ability = this->ability(deed);
    if (!ability) return false;
    const int combo = deed == Deed::strike && now_ - struck_at_ < policy_.combo_ms ? (combo_ + 1) % 4 : 0;
    CombatAction action{.seq = state_.sequence + 1,
                        .skill = deed == Deed::strike ? "light" : "skill",
                        .ability_id = ability->id,
                        .variant_id = ability->ground.id,
                        .weapon_kind = access_.weapon,
                        .combo = combo,
                        .started_at = now_};
    const CombatClock::Move* move = clock_.move_for(action);
    if (!move) return false;
    action.active_at = now_ + move->startup * clock_.frame_ms();
    action.active_end = action.active_at + move->active * clock_.frame_ms();
    action.end_at = action.active_end + move->recovery_whiff * clock_.frame_ms();
    if (deed == Deed::strike)
        combo_ = combo, struck_at_ = now_;
    else
        pulsed_at_ = now_;
    state_.guard = landed_ = false;
    state_.sequence = action.seq;
    state_.action = std::move(action);
    return true;
}

// A long frame may leap over all of a blow: it still lands, once.
std::optional<int> Practice::advance(double seconds, const Target& target) {
    now_ += std::max(0.0, seconds) * 1000;
    if (!state_.action || landed_ || now_ < state_.action->active_at) return {};
    landed_ = true;
    const Ability* ability = this->ability(state_.action->skill == "light" ? Deed::strike : Deed::pulse);
    if (!ability || !target.faced || target.ahead > ability->ground.range || target.aside > policy_.attack_depth)
        return {};
    const double damage = ability->ground.blow(state_.action->combo).damage * (burst_ ? policy_.burst_damage : 1);
    const int whole = static_cast<int>(std::lround(damage));
    health_ = std::max(0, health_ - whole);
    ++hits_;
    return whole;
}

void Practice::take(std::string_view weapon, Mobility mobility) {
    access_.weapon = weapon == no_item ? "" : weapon;
    mobility_ = mobility;
    state_.action.reset();
    state_.guard = burst_ = landed_ = false;
    combo_ = 0;
    struck_at_ = burst_at_ = never;
}

void Practice::reset() {
    state_ = {};
    burst_ = landed_ = false;
    combo_ = hits_ = 0;
    struck_at_ = pulsed_at_ = burst_at_ = never;
    health_ = most_health;
}

}  // namespace game
