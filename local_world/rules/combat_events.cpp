#include "local_world/rules/combat_events.h"

namespace local_world {
namespace {

constexpr std::int64_t life_msec = 1000;
constexpr std::size_t most_events = 250;

}  // namespace

CombatEvents::CombatEvents(World& world) : world_(world), next_id_(static_cast<std::uint64_t>(world.now())) {
    connections_.push_back(world.beating.connect([this] {
        while (!told_.empty() && told_.front().first + life_msec <= world_.now()) {
            world_.tables.combat_events.erase(told_.front().second);
            told_.pop_front();
        }
    }));
}

void CombatEvents::tell(CombatEventRow event) {
    event.id = fmt::format("fight:{}", next_id_++);
    event.at = world_.now();
    told_.emplace_back(event.at, event.id);
    world_.tables.combat_events.put(std::move(event));
    if (told_.size() > most_events) {
        world_.tables.combat_events.erase(told_.front().second);
        told_.pop_front();
    }
}

}  // namespace local_world
