#include "art/jobs.h"

#include "art/items/items.h"

namespace art {
namespace {

using engine::Json;

// What can be dropped and drunk, and what its card on the ground says, follows from what each thing is.
void bake_lists(Tray& tray) {
    const std::string catalog_file = "ports/synchronization-v1/shared-inventory-v1/catalog-v1.json",
                      cards_file = "ports/gear-cards-eight-v1/card-loot-catalog-v1.json";
    Json catalog = tray.json(catalog_file), cards = tray.json(cards_file);
    Json &potions = catalog["potions"] = Json::array(),
         &droppable = catalog["actionsPolicy"]["drop"]["kinds"] = Json::array();
    for (const auto& [kind, about] : catalog.at("kinds").items()) {
        if (about.at("category") == "looks") continue;
        droppable.push_back(kind);
        if (about.at("category") == "potions") potions.push_back(kind);
        cards["items"][kind] = {{"label", about.at("name")}, {"rarity", "common"}};
    }
    tray.write_json(catalog_file, catalog);
    tray.write_json(cards_file, cards);
}

}  // namespace

void add_item_jobs(Bakery& files) {
    files.add({"items/thumbnails", {}, items::bake_thumbnails});
    files.add({"items/loot", {}, items::bake_loot});
    files.add({"items/cards", {}, items::bake_cards});
    files.add({"items/lists", {}, bake_lists});
}

void add_item_sheets(Bakery& sheets) { sheets.add({"items/all", {}, items::draw_sheet}); }

}  // namespace art
