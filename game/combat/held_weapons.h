#pragma once
#include "game/net/tables.h"

namespace game {

// Tells `hold(actor_id, kind)` what the world's tables put into each hand. Of two for one hand, the later stays there.
template <class Hold>
void each_held_weapon(const Tables& tables, Hold hold) {
    const auto read = [&](const Table& table, std::string_view held, std::string_view kind) {
        const Column actor = table.column("actorId"), in_hand = table.column(held);
        for (const Row& row : table)
            if (row.boolean(in_hand)) hold(row.text(actor), kind);
    };
    read(tables["world_equipment"], "lightsaber", "lightsaber");
    read(tables["world_guns"], "equipped", "pixel_blaster");
}

}  // namespace game
