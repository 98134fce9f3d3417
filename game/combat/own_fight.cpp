/*
 * Keeps two states of the own fighter: `said_` is the world's word, `seen_` is what the player is
 * shown. A press goes through `begin` and is shown at once as a guess, or waits for its turn,
 * which `update` watches. `say` then puts the world's action in place of the guess, moved back by
 * `lead_`; a guess that gets no answer in time is taken back.
 */
#include "game/combat/own_fight.h"

#include <algorithm>

namespace game {
namespace {

constexpr double patience_ms = 1000;  // for the world's answer

void move_by(CombatAction& action, double ms) {
    for (double* stamp : {&action.started_at, &action.active_at, &action.active_end, &action.end_at}) *stamp += ms;
}

}  // namespace

void OwnFight::say(CombatState said, double world_ms) {
    const bool news = said.action && (!said_.action || said.action->seq != said_.action->seq);
    said_ = std::move(said);
    known_ = true;
    if (news) {
        // A guess carries no number of the world's, so it is recognised by its ability.
        const auto seen = [&](const std::optional<CombatAction>& guess) {
            return guess && guess->ability_id == said_.action->ability_id;
        };
        lead_ = 0;
        // A guess shown from 1000 that the world starts at 1080 gives a lead of 80, and show_said
        // moves the world's stamps back to 1000.
        if (guessed_ && seen(seen_.action))
            lead_ = std::clamp(said_.action->started_at - seen_.action->started_at, 0.0, patience_ms);
        else if (seen(waiting_))
            waiting_.reset();
        guessed_ = false;
    }
    const bool struck = !said_.alive() || world_ms < said_.stagger_until;
    if (struck) refuse();
    if (guessed_) {
        // The world's word replaces everything but the guessed action, which is set aside and put
        // back.
        std::optional<CombatAction> guess = std::move(seen_.action);
        seen_ = said_;
        seen_.action = std::move(guess);
    } else {
        show_said();
    }
}

void OwnFight::drink(double health, double mana, double told_at) {
    // A word from the world that is as new or newer already counts the potion.
    if (told_at <= said_.updated_at) return;
    for (CombatState* state : {&said_, &seen_}) state->health = health, state->mana = mana;
}

void OwnFight::guard(bool up, double stamina, double world_ms) {
    // Changes only what is seen, so the world's next word overrides it. The new `updated_at` makes
    // JumpRules::stamina count on from here.
    seen_.guard = up;
    seen_.stamina = stamina;
    seen_.updated_at = world_ms;
}

void OwnFight::show_said() {
    seen_ = said_;
    if (seen_.action) move_by(*seen_.action, -lead_);
}

void OwnFight::refuse() {
    waiting_.reset();
    if (std::exchange(guessed_, false)) show_said();
}

void OwnFight::lose_world() {
    // A living fighter is forgotten, `known_` included; a dead one stays as it was seen and
    // doesn't get up.
    if (seen_.alive()) *this = {};
    seen_.stay_down();
}

double OwnFight::busy(Start how, double world_ms) const {
    if (!seen_.acts(world_ms)) return 0;
    const double until = how == Start::cut ? seen_.action->active_end : seen_.action->end_at;
    return std::max(0.0, until - world_ms);
}

void OwnFight::begin(CombatAction action, Start how, double world_ms) {
    if (busy(how, world_ms) <= 0) return show(std::move(action), world_ms);
    // Only one action waits; a later press takes its place.
    waiting_ = std::move(action);
    waits_for_ = how;
}

void OwnFight::show(CombatAction action, double world_ms) {
    waiting_.reset();
    move_by(action, world_ms);
    seen_.action = std::move(action);
    guessed_ = true;
}

void OwnFight::update(double world_ms) {
    if (waiting_ && busy(waits_for_, world_ms) <= 0) show(*std::exchange(waiting_, {}), world_ms);
    if (guessed_ && world_ms > seen_.action->started_at + patience_ms) refuse();
}

}  // namespace game
