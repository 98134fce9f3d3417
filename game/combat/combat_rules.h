#pragma once
// What the documents say about fighting, as both sides read it.
#include "game/combat/abilities.h"
#include "game/combat/aim_model.h"
#include "game/combat/combat_clock.h"
#include "game/combat/hit_lock.h"
#include "game/combat/jump_rules.h"

namespace game {

struct CombatRules {
    Abilities abilities;
    CombatClock clock;
    AimModel aim;
    JumpRules jumps;
    HitLock hit_lock;

    static engine::Result<CombatRules> load(const engine::Package& package) {
        engine::Documents documents(package);
        return documents.done(CombatRules{documents.load<Abilities>(), documents.load<CombatClock>(),
                                          documents.load<AimModel>(), documents.load<JumpRules>(),
                                          documents.load<HitLock>()});
    }
};

}  // namespace game
