#pragma once
// What the game knows of each kind of item, and what may be done with one now. Items themselves live in the world.
#include <map>

#include "engine/files/files.h"
#include "game/net/inventory.h"

namespace game {

struct ItemInfo {
    std::string name = "Inventory item", category = "other", slot = "Equipment", handling = "—",
                description = "An item owned by your character.";
    std::string worn_in;         // the slot that it fills, in lower case; empty: none
    std::string equip, unequip;  // labels
    bool potion = false, droppable = false;
};

struct ItemAction {
    std::string id, label;  // "consume", "equip", "unequip", "drop", "toggle_mount"
    friend bool operator==(const ItemAction&, const ItemAction&) = default;
};

class ItemCatalog {
public:
    static engine::Result<ItemCatalog> load(const engine::Package& package);

    const ItemInfo& info(std::string_view kind) const;   // that of any item for an unknown kind
    std::string_view name(std::string_view kind) const;  // an unknown kind is its own
    std::vector<ItemAction> actions(const OwnedItem& item, const std::optional<Inventory::Mount>& mount) const;
    const std::vector<std::string>& potions() const { return potions_; }

private:
    std::map<std::string, ItemInfo, std::less<>> kinds_;
    std::vector<std::string> potions_;
};

}  // namespace game
