#pragma once
// Every item by itself, as the bag and cards on the ground show it.
#include "art/core/bakery.h"

namespace art::items {

void bake_thumbnails(Tray& tray);
void bake_loot(Tray& tray);
void bake_cards(Tray& tray);  // the policy of what they say, with the digest of where weapons have their numbers
void draw_sheet(Tray& tray);

}  // namespace art::items
