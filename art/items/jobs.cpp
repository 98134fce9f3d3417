#include "art/jobs.h"

#include "art/items/items.h"

namespace art {

void add_item_jobs(Bakery& files) {
    files.add({"items/thumbnails", {}, items::bake_thumbnails});
    files.add({"items/loot", {}, items::bake_loot});
    files.add({"items/cards", {}, items::bake_cards});
}

void add_item_sheets(Bakery& sheets) { sheets.add({"items/all", {}, items::draw_sheet}); }

}  // namespace art
