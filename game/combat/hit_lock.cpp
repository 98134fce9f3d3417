/*
 * Reads which kind and skill of hit holds the feet and for how long, and turns each matching event
 * into a moment until which its target is blocked.
 */
#include "game/combat/hit_lock.h"

#include <algorithm>

namespace game {

engine::Result<HitLock> HitLock::load(const engine::Package& package) {
    return engine::read_document(package, "ports/loot-contact-v1/policy-v1.json", [](const engine::JsonReader& json) {
        const engine::JsonReader events = json["events"];
        HitLock lock;
        lock.policy_ = {events["kind"].text(), events["skill"].text(), events["durationMs"].number()};
        return lock;
    });
}

void HitLock::take(const CombatEvent& event, std::string_view self) {
    // With a duration of 500, hits at 1000 and 1200 block until 1700; one from 900 that arrives
    // late changes nothing.
    if (event.target_id == self && event.kind == policy_.kind && event.skill == policy_.skill)
        until_ = std::max(until_, event.at + policy_.duration_ms);
}

}  // namespace game
