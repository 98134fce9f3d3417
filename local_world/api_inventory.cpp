// What a character owns and wears. Every reply is the whole inventory.
#include "local_world/api.h"
#include "local_world/report.h"

namespace local_world {

using engine::Json;

namespace {

Json describe(const std::vector<Item>& items, const std::string& mount, bool mounted) {
    Json list = Json::array();
    for (const Item& item : items)
        list.push_back({{"id", item.id},
                        {"kind", item.kind},
                        {"equipped", item.equipped},
                        {"quantity", item.quantity},
                        {"createdAt", item.created_at}});
    return {{"items", list},
            {"mount", {{"equippedKind", mount}, {"active", mounted}}},
            {"progress", {{"level", 1}, {"experience", 0}}}};
}

}  // namespace

Api::Reply Api::inventory(Caller caller) {
    const std::int64_t account = caller.account.id;
    Result<std::vector<Item>> items = store_.items(account);
    const Result<Character> character = store_.character(account);
    if (!items || !character) co_return refusal(500, "Service unavailable");
    const auto slot = [this](const Item& item) {
        const ItemCatalog::Kind* kind = catalog_.find(item.kind);
        return kind ? kind->slot : std::string();
    };
    const auto mount = [&]() -> std::string {
        const auto found =
            std::ranges::find_if(*items, [&](const Item& item) { return item.equipped && slot(item) == "mount"; });
        return found == items->end() ? "" : found->kind;
    };

    bool mounted = character->mounted;
    const std::string action = caller.request.method == "GET" ? "list" : caller.text("action");
    if (action == "equip" || action == "unequip") {
        const auto item = std::ranges::find(*items, caller.text("itemId"), &Item::id);
        if (item == items->end()) co_return refusal(404, "You don't own this item.");
        const std::string place = slot(*item);
        if (place.empty()) co_return refusal(409, "This item can't be worn.");
        if (action == "equip")
            for (Item& other : *items)
                if (slot(other) == place) other.equipped = false;
        item->equipped = action == "equip";
        if (place == "mount") mounted = false;
    } else if (action == "toggle_mount") {
        if (mount().empty()) co_return refusal(409, "Equip a mount first.");
        mounted = !mounted;
    } else if (action != "list") {
        co_return refusal(400, "Unknown action");
    }
    if (action != "list") {
        if (!store_.save_equipped(account, *items) || !store_.set_mounted(account, mounted))
            co_return refusal(500, "Service unavailable");
        characters_.dress(account);
    }
    co_return ApiReply{200, describe(*items, mount(), mounted), {}};
}

}  // namespace local_world
