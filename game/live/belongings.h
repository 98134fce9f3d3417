#pragma once
// Asks for the character's inventory now and then, so that what changed elsewhere shows here too. Whoever wants to
// know listens to WorldLink::inventory_received.
#include "game/net/world_link.h"

namespace game {

class Belongings {
public:
    explicit Belongings(WorldLink world) : world_(world) { refresh(); }

    void update(double dt);
    void refresh();  // at once, or after the answer that is under way

private:
    engine::Task<> ask();

    const WorldLink world_;
    double since_asked_ = 0;  // seconds
    bool busy_ = false, again_ = false, in_world_ = false, failed_ = false;
    engine::Tasks tasks_;
};

}  // namespace game
