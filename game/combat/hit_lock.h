#pragma once
// Some hits hold the feet for a while: the own character neither walks nor jumps.
#include "engine/files/files.h"
#include "game/combat/combat_state.h"

namespace game {

class HitLock {
public:
    struct Policy {
        std::string kind, skill;
        double duration_ms = 0;
    };
    static engine::Result<HitLock> load(const engine::Package& package);

    void take(const CombatEvent& event, std::string_view self);  // never shortens
    bool blocked(double world_ms) const { return world_ms < until_; }
    void reset() { until_ = 0; }

private:
    Policy policy_;
    double until_ = 0;
};

}  // namespace game
