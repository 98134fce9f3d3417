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

// Weapons as they strike, for the button that does it.
struct StrikeIcons {
    std::map<std::string, engine::TextureRef, std::less<>> weapons;
    static engine::Result<StrikeIcons> load(const engine::Package& package);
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
    StrikeIcons strikes;

    static ItemParts read(engine::Documents& documents, const std::string& view_sha256);
};

}  // namespace game
