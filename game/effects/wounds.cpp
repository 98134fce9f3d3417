#include "game/effects/wounds.h"

#include <cmath>

#include "game/avatar/struck.h"

namespace game {
namespace {

constexpr double late_ms = 3000;

}  // namespace

void Wounds::read(double seconds) {
    for (const CombatEvent& event : combat_.news())
        if (event.kind == "hit" && event.damage > 0 && combat_.fighter(event.target_id) &&
            std::abs(combat_.world_ms() - event.at) < late_ms)
            fresh_.push_back({.actor = std::hash<std::string_view>()(event.target_id),
                              .at = seconds,
                              .place = event.position,
                              .from = combat_.mob_place(event.actor_id).value_or(event.position)});
}

void Wounds::update(const Moment& now) {
    std::erase_if(fresh_, [&](const Wound& wound) { return now.seconds - wound.at >= struck_seconds; });
    for (Wound& wound : fresh_) wound.way = recoil(now.pixel(wound.place) - now.pixel(wound.from));
}

Jolt Wounds::jolt(std::string_view actor_id, double seconds) const {
    if (fresh_.empty()) return {};
    const std::size_t actor = std::hash<std::string_view>()(actor_id);
    const auto last = std::find_if(fresh_.rbegin(), fresh_.rend(), [&](const Wound& w) { return w.actor == actor; });
    if (last == fresh_.rend()) return {};
    const double since = seconds - last->at;
    if (since >= struck_seconds) return {};
    return {.struck = true, .shift = since < recoil_seconds ? last->way : engine::Vec2()};
}

}  // namespace game
