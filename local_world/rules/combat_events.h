#pragma once
// What just happened in a fight, told for a moment: games turn it into sparks, sounds and pulses.
#include <deque>

#include "local_world/world.h"

namespace local_world {

class CombatEvents {
public:
    explicit CombatEvents(World& world);

    void tell(CombatEventRow event);  // gets its id and its time here

private:
    World& world_;
    std::uint64_t next_id_;
    std::deque<std::pair<std::int64_t, std::string>> told_;  // when and which, the oldest first
    engine::Connections connections_;
};

}  // namespace local_world
