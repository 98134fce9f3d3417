#include "game/combat/own_fight.h"

#include <algorithm>

namespace game {
namespace {

constexpr double patience_ms = 1000;  // for the world's answer

void move_by(CombatAction& action, double ms) {
    for (double* stamp : {&action.started_at, &action.active_at, &action.active_end, &action.end_at}) *stamp += ms;
}

}  // namespace

void OwnFight::say(CombatState said, double now) {
    const bool news = said.action && (!said_.action || said.action->seq != said_.action->seq);
    said_ = std::move(said);
    known_ = true;
    if (news) {
        const auto seen = [&](const std::optional<CombatAction>& guess) {
            return guess && guess->ability_id == said_.action->ability_id;
        };
        lead_ = 0;
        if (guessed_ && seen(seen_.action))
            lead_ = std::clamp(said_.action->started_at - seen_.action->started_at, 0.0, patience_ms);
        else if (seen(waiting_))
            waiting_.reset();
        guessed_ = false;
    }
    const bool struck = !said_.alive() || now < said_.stagger_until;
    if (struck) refuse();
    if (guessed_) {
        std::optional<CombatAction> guess = std::move(seen_.action);
        seen_ = said_;
        seen_.action = std::move(guess);
    } else {
        show_said();
    }
}

void OwnFight::show_said() {
    seen_ = said_;
    if (seen_.action) move_by(*seen_.action, -lead_);
}

void OwnFight::refuse() {
    waiting_.reset();
    if (std::exchange(guessed_, false)) show_said();
}

void OwnFight::begin(CombatAction action, Start how, double queue_ms, double now) {
    const bool resting = seen_.acts(now) && now >= seen_.action->active_end;
    if (!seen_.acts(now) || (how == Start::cut && resting))
        start(std::move(action), now);
    else if (seen_.action->end_at - now <= queue_ms)
        waiting_ = std::move(action);
}

void OwnFight::start(CombatAction action, double now) {
    waiting_.reset();
    move_by(action, now);
    seen_.action = std::move(action);
    guessed_ = true;
}

void OwnFight::update(double now) {
    if (waiting_ && !seen_.acts(now)) start(*std::exchange(waiting_, {}), now);
    if (guessed_ && now > seen_.action->started_at + patience_ms) refuse();
}

}  // namespace game
