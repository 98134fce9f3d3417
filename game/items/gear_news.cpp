#include "game/items/gear_news.h"

#include <fmt/format.h>

namespace game {

void GearNews::take(const Inventory& inventory, bool shown) {
    const OwnedItem* best = nullptr;
    int others = -1;  // besides the best
    for (const OwnedItem& item : inventory.items) {
        if (catalog_.info(item.kind).worn_in.empty()) continue;
        const int tier = policy_.rarity(item).tier;
        const auto [known, is_new] = tiers_.try_emplace(item.kind, tier);
        if (!is_new && tier <= known->second) continue;
        known->second = tier;
        ++others;
        if (!best || tier > policy_.rarity(*best).tier) best = &item;
    }
    if (!std::exchange(primed_, true) || !best || shown) return;
    toasts_.add(fmt::format("New in your bag: {} · {}{}", catalog_.info(best->kind).name, policy_.rarity(*best).label,
                            others > 0 ? fmt::format(", and {} more", others) : ""));
}

}  // namespace game
