#pragma once
// All that the documents say of items, for everyone who shows them.
#include "game/items/card_painter.h"
#include "game/items/ground_loot.h"
#include "game/items/loot_pickup.h"
#include "game/items/name_row.h"
#include "game/items/thumbnails.h"

namespace game {

struct EquipmentSlot {
    std::string id, label;
};

struct ItemParts {
    ItemCatalog catalog;
    CardPolicy cards;
    CardPainter painter;
    LootView loot;
    PickupPolicy pickup;
    Thumbnails thumbnails;
    std::vector<EquipmentSlot> slots;
    NamingPolicy naming;

    static ItemParts read(engine::Documents& documents, const std::string& view_sha256);
};

}  // namespace game
