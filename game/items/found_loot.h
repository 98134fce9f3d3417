#pragma once
// What is in the bag already, but whose picture isn't: each thing lies on the ground for a moment yet, so that one sees
// what one got, and then flies into the bag.
#include "game/items/loot_row.h"
#include "game/net/inventory.h"

namespace game {

inline constexpr double hop_msec = 450;  // in which a thing springs out of whoever had it

class FoundLoot {
public:
    struct Thing {
        LootRow row;  // which nobody can take any more
        engine::Vec3 from, to;
        bool named = true;    // who has it already isn't told
        double flies_at = 0;  // world milliseconds, as all times here

        double flight(double world_ms) const;  // 0 while it lies there, 1 in the bag
    };

    void take(LootRow row, double world_ms);
    // What came into the bag at once springs out of whoever had it all the same, toward the player, at that moment.
    void spring(engine::Vec3 from, engine::Vec3 player, const OwnedItem& item, double at);
    void clear() { things_.clear(); }

    struct News {
        bool lifted = false, stowed = false;  // one took off, one has arrived
    };
    News update(double world_ms);
    const std::vector<Thing>& things() const { return things_; }

private:
    double next_flight(double soonest) const;

    std::vector<Thing> things_;
    double before_ = 0;
};

}  // namespace game
