#pragma once
// The character's items as cards: equal ones on one stack, each with its tier and what can be said about it. Nothing
// here changes an item: every change is a question to the world, and its answer replaces all.
#include "engine/base/geometry.h"
#include "game/items/item_catalog.h"

namespace game {

struct Rarity {
    std::string id, label;
    engine::Color color;
    int tier = 0;  // 0 to 5
};

struct CardPolicy {
    std::vector<Rarity> rarities;                                // the first is the common one
    std::map<std::string, std::string, std::less<>> usual;       // kind → rarity
    std::map<std::string, std::string, std::less<>> base_lines;  // of weapons: what they do by themselves
    std::size_t most_items = 0;
    std::string no_upgrades, thumbnails;

    static engine::Result<CardPolicy> load(const engine::Package& package);
    const Rarity& rarity(std::string_view id, std::string_view kind = {}) const;  // of an item that says so
    const Rarity& rarity(const OwnedItem& item) const;
};

struct CardStack {
    const OwnedItem* item = nullptr;  // the first of them; lives as long as the cards' inventory
    std::int64_t count = 0;
    double newest = 0;  // milliseconds
};

class GearCards {
public:
    GearCards(const ItemCatalog& catalog, const CardPolicy& policy) : catalog_(catalog), policy_(policy) {}

    // Checked as a whole: after a refusal the last cards stay.
    engine::Result<void> receive(std::shared_ptr<const Inventory> inventory);
    const Inventory& inventory() const { return *inventory_; }
    const OwnedItem* find(std::string_view id) const;
    std::int64_t amount(std::string_view id) const;  // of that item; 0: it isn't there

    const std::vector<CardStack>& stacks() const;  // in the order in which they are shown
    std::vector<CardStack> bag() const;            // without what is worn
    std::vector<const OwnedItem*> worn_in(
        std::string_view slot) const;  // "": whatever is worn elsewhere than in a slot

    const ItemInfo& info(const OwnedItem& item) const { return catalog_.info(item.kind); }
    const Rarity& rarity(const OwnedItem& item) const { return policy_.rarity(item); }
    std::string stats_text(const OwnedItem& item) const;
    std::string upgrade_text(const OwnedItem& item) const;
    bool disposable(const OwnedItem& item) const;           // by dropping or destroying
    std::string parting_text(const OwnedItem& item) const;  // what that means, or why it can't be

    // What to ask the world; nothing when the card doesn't offer that any more.
    std::optional<engine::Json> request(std::string_view id, std::string_view action, std::string_view actor) const;

private:
    std::string stack_key(const OwnedItem& item) const;

    const ItemCatalog& catalog_;
    const CardPolicy& policy_;
    std::shared_ptr<const Inventory> inventory_ = std::make_shared<const Inventory>();
    mutable std::optional<std::vector<CardStack>> stacks_;  // of this inventory, once somebody has asked
};

}  // namespace game
