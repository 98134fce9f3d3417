#pragma once
// What lies on the ground, as the world says.
#include "game/net/tables.h"

namespace game {

struct LootRow {
    LootRow() = default;
    explicit LootRow(const Row& row);

    std::string id, kind, rarity, name;
    engine::Vec3 place;
    double created_at = 0, available_at = 0, protected_until = 0, expires_at = 0;  // world milliseconds
    bool reserved_for_me = false;

    double landed_at() const;  // before that nobody can take it
};

}  // namespace game
