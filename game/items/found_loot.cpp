#include "game/items/found_loot.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace game {

using engine::Vec3;

namespace {

constexpr double lies_msec = 700, flight_msec = 420, apart_msec = 90;  // they leave one after another
constexpr double gift_meters = 2.5, gift_angle = 0.6;                  // gifts land to both sides of the player

}  // namespace

double FoundLoot::Thing::flight(double world_ms) const {
    return std::clamp((world_ms - flies_at) / flight_msec, 0.0, 1.0);
}

double FoundLoot::next_flight(double soonest) const {
    for (const Thing& thing : things_) soonest = std::max(soonest, thing.flies_at + apart_msec);
    return soonest;
}

void FoundLoot::take(LootRow row, double world_ms) {
    const double flies_at = next_flight(std::max(world_ms, row.created_at + hop_msec + lies_msec));
    const Vec3 place = row.place;
    things_.push_back({.row = std::move(row), .from = place, .to = place, .flies_at = flies_at});
}

void FoundLoot::spring(Vec3 from, Vec3 player, const OwnedItem& item, double at) {
    const auto number = static_cast<int>(things_.size());
    const double angle =
        std::atan2(player.x - from.x, player.z - from.z) + gift_angle * (number / 2 + 1) * (number % 2 ? 1 : -1);
    LootRow row;
    row.id = fmt::format("gift:{}", number);
    row.kind = item.kind;
    row.rarity = engine::text_or(item.record, "rarity");
    row.created_at = at;
    things_.push_back({.row = std::move(row),
                       .from = from,
                       .to = from + Vec3{std::sin(angle), 0, std::cos(angle)} * gift_meters,
                       .named = false,
                       .flies_at = next_flight(at + hop_msec + lies_msec)});
}

FoundLoot::News FoundLoot::update(double world_ms) {
    News news;
    const double before = std::exchange(before_, world_ms);
    for (Thing& thing : things_) {
        const double hop = std::clamp((world_ms - thing.row.created_at) / hop_msec, 0.0, 1.0);
        thing.row.place = thing.from + (thing.to - thing.from) * hop;
        news.lifted |= before < thing.flies_at && world_ms >= thing.flies_at;
    }
    news.stowed = std::erase_if(things_, [&](const Thing& thing) { return thing.flight(world_ms) >= 1; }) > 0;
    return news;
}

}  // namespace game
