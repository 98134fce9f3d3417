#pragma once
// The own fighter as its player sees it. A blow begins with the press; what the world then says of it takes its place
// where the picture already is, so the answer never makes it jump.
#include "game/combat/combat_clock.h"

namespace game {

class OwnFight {
public:
    void say(CombatState said, double world_ms);  // the world's word
    // What it has after a potion, before the world's word comes; unless the world has spoken since that moment.
    void drink(double health, double mana, double told_at);
    void refuse();      // it doesn't want what was pressed
    void lose_world();  // until it says more

    enum class Start : std::uint8_t {
        free,  // as soon as nothing else is done
        cut    // also in place of the rest after a blow
    };
    // Milliseconds until an action can begin.
    double busy(Start start, double world_ms) const;
    // Its stamps count from 0; it waits until it can begin.
    void begin(CombatAction action, Start start, double world_ms);
    void guard(bool up, double stamina, double world_ms);  // with what is left of it now
    void update(double world_ms);

    bool known() const { return known_; }
    const CombatState& state() const { return seen_; }

private:
    void show(CombatAction action, double world_ms);
    void show_said();

    CombatState said_, seen_;
    bool known_ = false;
    bool guessed_ = false;  // the world hasn't spoken of the seen action yet
    double lead_ = 0;       // milliseconds by which the picture is ahead
    std::optional<CombatAction> waiting_;
    Start waits_for_ = Start::free;
};

}  // namespace game
