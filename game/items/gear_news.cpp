#include "game/items/gear_news.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {
namespace {

constexpr char gifts_file[] = "gifts-told-v1.json";  // the ids of the latest

}  // namespace

GearNews::GearNews(const ItemCatalog& catalog, const CardPolicy& policy, Toasts& toasts, engine::UserFiles& files)
    : catalog_(catalog), policy_(policy), toasts_(toasts), files_(files) {
    const auto told = files.read_json(gifts_file);
    if (!told || !told->is_array()) return;
    for (const engine::Json& id : *told)
        if (const std::string* text = engine::as_text(id)) gifts_.insert(*text);
}

void GearNews::take(const Inventory& inventory, bool shown) {
    std::vector<const OwnedItem*> news;
    for (const OwnedItem& item : inventory.items) {
        if (catalog_.info(item.kind).worn_in.empty()) continue;
        const int tier = policy_.rarity(item).tier;
        const auto [known, is_new] = tiers_.try_emplace(item.kind, tier);
        if (!is_new && tier <= known->second) continue;
        known->second = tier;
        news.push_back(&item);
    }
    if (!std::exchange(primed_, true)) news.clear();
    const std::size_t gifts_before = gifts_.size();
    for (const Inventory::Gift& gift : inventory.gifts) {
        const auto is_it = [&gift](const auto& item) { return item.kind == gift.kind; };
        const auto owned = std::ranges::find_if(inventory.items, is_it);
        if (!gifts_.insert(gift.id).second || owned == inventory.items.end()) continue;
        if (std::ranges::none_of(news, [&](const OwnedItem* item) { return is_it(*item); })) news.push_back(&*owned);
    }
    if (gifts_.size() > gifts_before) keep(inventory.gifts);
    if (news.empty() || shown) return;
    const OwnedItem& best =
        **std::ranges::max_element(news, {}, [this](const OwnedItem* item) { return policy_.rarity(*item).tier; });
    const ItemInfo& info = catalog_.info(best.kind);
    toasts_.add(fmt::format("New in your bag: {}{}{}", info.name,
                            info.worn_in.empty() ? "" : " · " + policy_.rarity(best).label,
                            news.size() > 1 ? fmt::format(", and {} more", news.size() - 1) : ""));
}

void GearNews::keep(const std::vector<Inventory::Gift>& told) {
    engine::Json ids = engine::Json::array();
    for (const Inventory::Gift& gift : told) ids.push_back(gift.id);
    (void)files_.write_json(gifts_file, ids);  // else they may be told again
}

}  // namespace game
