#pragma once
// A fight in the world: its rules, what one sees of it, and how it moves the figures.
#include "game/effects/attack_view.h"
#include "game/effects/heal_pulses.h"
#include "game/effects/wave_view.h"
#include "game/effects/wounds.h"

namespace game {

class Fight {
public:
    struct Parts {
        CombatRules rules;
        AttackView::Parts attacks;
        WaveView::Parts waves;
        bool strikes_hold = true;  // whoever strikes looks where it began; else wherever the player pushes
        static Parts read(engine::Documents& documents) {
            return {documents.load<CombatRules>(), AttackView::Parts::read(documents),
                    documents.load<WaveView::Parts>()};
        }
    };
    Fight(WorldLink world, const WorldClock& clock, LiveController& live, Parts parts);

    void read(const Tables& tables);
    void lose_world();
    void take(const Inventory& inventory) { combat_.take(inventory); }
    void update(const Moment& now);
    void warn(const AttackShape& shape) { attacks_.warn(shape); }  // on the ground, in this frame
    // Somebody provokes an enemy, at a moment of the world, and one sees it for a second.
    void call_out(std::string_view actor_id, double at) { caller_ = actor_id, called_at_ = at; }
    struct Seen {
        bool hidden = false;   // somebody stands before the own character
        engine::Rect aimed{};  // where the enemy stands that aims_at() names; empty: it isn't seen
    };
    void draw(const engine::Painter& painter, const Moment& now, const Seen& seen);
    // The enemy that a strike would turn to, while the player may strike. Empty: none.
    std::string_view aims_at(const Moment& now) const;
    bool press(Action action);
    bool request(std::string_view verb) { return combat_.request(verb, stance()); }  // as the controller names it
    bool fallen() const { return fallen_; }
    // Seconds since somebody took the second form, while they have that.
    std::optional<double> since_burst(std::string_view actor_id) const;
    bool busy() const;     // in a blow, or taking that form: no time to change clothes
    bool engaged() const;  // an enemy is so near that one has no time for anything else
    bool hunts() const;    // one has one in reach, or has just struck or been struck: the next blow may come at once

    CombatController& combat() { return combat_; }

private:
    Acting acting(std::string_view actor_id) const;
    const CombatState* state_of(std::string_view actor_id) const;
    std::optional<double> since_burst(const CombatState& state) const;
    CombatController::Stance stance() const;

    const WorldLink world_;
    LiveController& live_;
    const AimModel::FindHulls find_hulls_;
    CombatController combat_;
    AttackView attacks_;
    WaveView waves_;
    HealPulses heals_;
    Wounds wounds_;
    const bool strikes_hold_;
    bool fallen_ = false;
    std::string caller_;
    double called_at_ = 0;
    double seconds_ = 0;  // of the game, in the last frame
    double fought_at_ = -1e9;
};

}  // namespace game
