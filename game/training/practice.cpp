/*
 * Keeps a clock, the current blow and the dummy's health. press() decides whether a deed may begin
 * and stores a blow in state_ and strike_; advance() moves the clock and settles the hit from
 * them. The burst is no blow but a switch: it scales the damage of what lands while it is on.
 */
#include "game/training/practice.h"

#include <cmath>

namespace game {

Practice::Practice(const Policy& policy, const FightBook& book) : policy_(policy), book_(book) {
    access_.weapon = "tamrik";
}

std::string_view Practice::verb(Deed deed) const {
    return deed == Deed::pulse ? "skill" : Abilities::strike_verb(access_);
}

const Ability* Practice::ability(Deed deed) const { return book_.abilities().resolve(verb(deed), access_); }

bool Practice::allows(Deed deed) const {
    if (deed == Deed::rest) return true;
    return mobility_ == Mobility::ground && (deed != Deed::burst || access_.weapon == "tamrik");
}

bool Practice::acting() const {
    using enum CombatPhase;
    const CombatPhase phase = CombatClock::phase(state_, now_ms_);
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
        burst_at_ = now_ms_;
        return true;
    }
    if (transforming()) return false;
    if (deed == Deed::pulse && now_ms_ - pulsed_at_ < policy_.pulse_cooldown_ms) return false;
    // Within combo_ms of the last strike the series goes on from where it stood; later it starts
    // anew. A pulse between two strikes leaves series_ as it is.
    const bool goes_on = deed == Deed::strike && now_ms_ - struck_at_ < policy_.combo_ms;
    const auto strike = book_.strike(verb(deed), access_, false, goes_on ? series_ : Series());
    if (!strike) return false;
    CombatAction action = CombatAction::of(*strike, deed == Deed::strike ? "light" : "skill", access_.weapon);
    action.seq = state_.sequence + 1;
    // Moves the stamps onto the clock that acting() and advance() compare them with: 120 in a blow
    // pressed at 5000 becomes 5120.
    for (double* stamp : {&action.started_at, &action.active_at, &action.active_end, &action.end_at}) *stamp += now_ms_;
    if (deed == Deed::strike)
        series_ = {strike->ability->id, strike->combo}, struck_at_ = now_ms_;
    else
        pulsed_at_ = now_ms_;
    strike_ = strike;
    state_.guard = landed_ = false;
    state_.sequence = action.seq;
    state_.action = std::move(action);
    return true;
}

// A long frame may leap over all of a blow: it still lands, once.
std::optional<int> Practice::advance(double seconds, const Target& target) {
    now_ms_ += std::max(0.0, seconds) * 1000;
    if (!state_.action || landed_ || now_ms_ < state_.action->active_at) return {};
    // Set before the reach is checked, so a miss uses up the blow: a target that comes near later
    // isn't hit by it.
    landed_ = true;
    if (!target.faced || target.ahead > strike_->variant->range || target.aside > policy_.attack_depth) return {};
    const double damage = strike_->blow().damage * (burst_ ? policy_.burst_damage : 1);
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
    series_ = {};
    // pulsed_at_ stays, so a change of weapon doesn't cut short the wait for the next pulse.
    struck_at_ = burst_at_ = never;
}

void Practice::reset() {
    state_ = {};
    burst_ = landed_ = false;
    series_ = {};
    hits_ = 0;
    // The clock itself runs on. As it starts at 0 and never is ten seconds before that, waits of
    // up to ten seconds count as over.
    struck_at_ = pulsed_at_ = burst_at_ = never;
    health_ = most_health;
}

}  // namespace game
