/*
 * Turns a parsed JSON reply into an immutable snapshot that callers can share. The item list
 * decides whether there is a snapshot at all. Gifts, mount and progress are optional: where one is
 * missing, its field keeps its default, such as level 1 or no mount.
 */
#include "game/net/inventory.h"

namespace game {

using engine::find;
using engine::Json;

std::shared_ptr<const Inventory> Inventory::read(const Json& reply) {
    constexpr std::size_t most_items = 10'000;  // that can be looked through between two frames
    const Json* items = find(reply, "items");
    // Exactly 10,000 items still pass; one more gives null, not a shortened list.
    if (!items || !items->is_array() || items->size() > most_items) return nullptr;
    auto inventory = std::make_shared<Inventory>();
    inventory->items.reserve(items->size());
    // Presence picks the key: where "id" exists, "instanceId" isn't tried, whatever "id" holds.
    // The record is a copy, so it outlives the reply.
    for (const Json& item : *items)
        inventory->items.push_back({.id = engine::text_or(item, find(item, "id") ? "id" : "instanceId"),
                                    .kind = engine::text_or(item, "kind"),
                                    .equipped = engine::bool_or(item, "equipped", false),
                                    .record = item});
    if (const Json* gifts = find(reply, "gifts"); gifts && gifts->is_array())
        for (const Json& gift : *gifts)
            inventory->gifts.push_back({engine::text_or(gift, "id"), engine::text_or(gift, "kind")});
    if (const Json* mount = find(reply, "mount"); mount && mount->is_object())
        inventory->mount = Mount{engine::text_or(*mount, find(*mount, "equippedKind") ? "equippedKind" : "mountKind"),
                                 engine::bool_or(*mount, find(*mount, "active") ? "active" : "mounted", false)};
    if (const Json* progress = find(reply, "progress")) {
        inventory->progress.level = engine::integer_or(*progress, "level", 1);
        for (const char* key : {"totalExp", "xp", "exp", "experience"})
            if (find(*progress, key)) {  // the first that is there decides, whatever it holds
                // With totalExp 900 and xp 40 this gives 900.
                inventory->progress.experience = engine::integer_or(*progress, key, 0);
                break;
            }
    }
    return inventory;
}

}  // namespace game
