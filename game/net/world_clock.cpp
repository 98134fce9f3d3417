#include "game/net/world_clock.h"

#include <cmath>

namespace game {

double WorldClock::world_ms() const {
    if (!stamp_) return static_cast<double>(clock_.unix_msec());
    return *stamp_ + (clock_.seconds() - taken_at_) * 1000;
}

void WorldClock::align(double stamp) {
    if (!std::isfinite(stamp) || (sure_ && stamp <= world_ms())) return;
    sure_ = true;
    stamp_ = stamp;
    taken_at_ = clock_.seconds();
}

void WorldClock::read(const Tables& tables, std::string_view self) {
    const Table& fighters = tables["world_combat_actors_v1"];
    if (const Row* own = fighters.find(fighters.column("actorId"), self))
        if (const auto stamp = own->document("state")["updatedAt"].number()) align(*stamp);
    const Table& events = tables["world_combat_events_v1"];
    const Column at = events.column("at");
    for (const Row& event : events) align(event.number(at));
}

}  // namespace game
