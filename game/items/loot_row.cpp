#include "game/items/loot_row.h"

namespace game {

LootRow::LootRow(const Row& row)
    : id(row["id"].text()),
      kind(row["kind"].text()),
      rarity(row["rarity"].text()),
      name(row["name"].text()),
      place(row["x"].number(), row["y"].number(), row["z"].number()),
      created_at(row["createdAt"].number()),
      available_at(row["availableAt"].number()),
      protected_until(row["protectedUntil"].number()),
      expires_at(row["expiresAt"].number()),
      reserved_for_me(row["reservedForMe"].boolean()) {}

double LootRow::landed_at() const {
    if (available_at > 0) return available_at;
    return id.starts_with("pdrop:") ? protected_until : 0;  // what a player drops
}

}  // namespace game
