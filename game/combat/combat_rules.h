#pragma once
// What the documents say about fighting: the book that the world goes by too, and what the game alone needs.
#include "game/combat/aim_model.h"
#include "game/combat/combat_clock.h"
#include "game/combat/hit_lock.h"

namespace game {

struct CombatRules {
    CombatClock clock;
    AimModel aim;
    HitLock hit_lock;

    const FightBook& book() const { return clock.book(); }
    const Abilities& abilities() const { return book().abilities(); }
    static engine::Result<CombatRules> load(const engine::Package& package) {
        engine::Documents documents(package);
        return documents.done(
            CombatRules{documents.load<CombatClock>(), documents.load<AimModel>(), documents.load<HitLock>()});
    }
};

}  // namespace game
