#pragma once
// All that the documents say of items, for everyone who shows them.
#include "game/items/card_painter.h"
#include "game/items/ground_loot.h"
#include "game/items/loot_pickup.h"

namespace game {

struct ItemParts {
    ItemCatalog catalog;
    CardPolicy cards;
    CardStyle style;
    LootView loot;
    PickupPolicy pickup;
    Thumbnails thumbnails;

    static ItemParts read(engine::Documents& documents, const std::string& view_sha256);
};

}  // namespace game
