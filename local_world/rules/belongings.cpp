#include "local_world/rules/belongings.h"

#include "local_world/secrets.h"

namespace local_world {

using engine::Json;

namespace {

constexpr std::string_view down = "Wait until you're back on your feet.", away = "Enter the world first.";

}  // namespace

Belongings::Belongings(const Realm& realm, Store& store, Requests& requests, const Wearables& catalog,
                       Characters& characters, Loot& loot, ItemTools& tools)
    : world_(realm.world),
      store_(store),
      catalog_(catalog),
      characters_(characters),
      fighters_(realm.fighters),
      bag_(realm.bag),
      loot_(loot),
      tools_(tools) {
    requests.on("/api/inventory",
                [this](const Account& account, const Json& body) { return inventory(account, body); });
    requests.on(
        "/api/inventory", [this](const Account& account, const Json&) { return everything(account); }, "GET");
    requests.on("/api/item-disposition",
                [this](const Account& account, const Json& body) { return part_with(account, body); });
}

std::string Belongings::slot(const Item& item) const {
    const Wearables::Kind* kind = catalog_.find(item.kind);
    return kind ? kind->slot : std::string();
}

std::string Belongings::mount(const Items& items) const {
    const auto found =
        std::ranges::find_if(items, [&](const Item& item) { return item.equipped && slot(item) == "mount"; });
    return found == items.end() ? "" : found->kind;
}

ApiReply Belongings::inventory(const Account& account, const Json& body) {
    const std::string action = engine::text_or(body, "action");
    if (action == "list") return everything(account);
    Result<Items> items = store_.items(account.id);
    if (!items) return broken(items.error());
    if (action == "toggle_mount") return ride(account, *items);
    if (action != "equip" && action != "unequip" && action != "consume") return refusal(400, "Unknown action");
    const auto item = std::ranges::find(*items, engine::text_or(body, "itemId"), &Item::id);
    if (item == items->end()) return refusal(404, "This isn't in your bag any more. Press Refresh.");
    if (action == "consume") return consume(account, *item, engine::bool_or(body, "quick", false));
    return wear(account, *items, *item, action == "equip");
}

ApiReply Belongings::wear(const Account& account, Items& items, Item& item, bool on) {
    const std::string place = slot(item);
    if (place.empty()) return refusal(409, "This can't be worn. Choose another card.");
    if (const Fighter* fighter = fighters_.find(account.id); fighter && !fighter->alive()) return refusal(409, down);
    if (on)
        for (Item& other : items)
            if (slot(other) == place) other.equipped = false;
    item.equipped = on;
    Result<void> saved = store_.save_equipped(account.id, items);
    if (saved && place == "mount") saved = store_.set_mounted(account.id, false);
    if (!saved) return broken(saved.error());
    characters_.dress(account.id);
    return everything(account);
}

ApiReply Belongings::ride(const Account& account, const Items& items) {
    const Result<Character> character = store_.character(account.id);
    if (!character) return broken(character.error());
    if (mount(items).empty()) return refusal(409, "Equip wings or a cycle first.");
    if (!character->mounted) {
        const Fighter* fighter = fighters_.find(account.id);
        if (!fighter) return refusal(409, away);
        if (const auto may = fighters_.may_mount(*fighter); !may) return refusal(409, may.error());
    }
    if (const auto saved = store_.set_mounted(account.id, !character->mounted); !saved) return broken(saved.error());
    characters_.dress(account.id);
    return everything(account);
}

ApiReply Belongings::consume(const Account& account, const Item& item, bool quick) {
    Fighter* fighter = fighters_.find(account.id);
    if (!fighter) return refusal(409, away);
    Result<void> drunk;
    world_.transact([&] { drunk = bag_.drink(*fighter, item); });
    if (!drunk) return refusal(409, drunk.error());
    if (!quick) return everything(account);
    return {200, {{"consumedItemId", item.id}, {"resources", fighters_.state_of(*fighter)}}, {}};
}

ApiReply Belongings::part_with(const Account& account, const Json& body) {
    const std::string action = engine::text_or(body, "action"), command = engine::text_or(body, "commandId");
    if (action != "drop" && action != "destroy") return refusal(400, "Unknown action");
    if (!is_hexadecimal(command, 32)) return refusal(400, "Malformed command");
    const Result<bool> done = store_.has_done(account.id, command);
    if (!done) return broken(done.error());
    if (*done) return {};
    const Result<Items> items = store_.items(account.id);
    if (!items) return broken(items.error());
    const auto item = std::ranges::find(*items, engine::text_or(body, "itemId"), &Item::id);
    if (item == items->end()) return refusal(404, "This isn't in your bag any more. Press Refresh.");
    if (item->equipped) return refusal(409, "Take it off first.");
    if (item->quantity <= item->bound) return refusal(409, "This one stays with you.");
    const Fighter* fighter = fighters_.find(account.id);
    if (action == "drop" && !fighter) return refusal(409, away);
    const Result<void> taken = store_.together([&]() -> Result<void> {
        const Result<void> gone = bag_.take(account.id, *item, false);
        return gone ? store_.put_done(account.id, command) : gone;
    });
    if (!taken) return broken(taken.error());
    if (action == "drop") loot_.put_down(*fighter, *item);
    return {};
}

ApiReply Belongings::everything(const Account& account) {
    const Result<Items> items = store_.items(account.id);
    const Result<Character> character = store_.character(account.id);
    if (!items) return broken(items.error());
    if (!character) return broken(character.error());
    Json list = Json::array();
    for (const Item& item : *items) {
        Json entry = {{"id", item.id},
                      {"kind", item.kind},
                      {"equipped", item.equipped},
                      {"quantity", item.quantity},
                      {"createdAt", item.created_at}};
        if (item.quantity <= item.bound) entry["bound"] = true;
        const std::string rarity = bag_.tiers().of(item);
        if (!rarity.empty()) entry["rarity"] = rarity;
        const Tiers::Worth worth = bag_.tiers().worth(item);
        if (worth.attack_power) entry["stats"]["attackPower"] = worth.attack_power;
        if (worth.defence) entry["stats"]["defence"] = worth.defence;
        if (const std::string remark = bag_.tiers().remark(item); !remark.empty())
            entry["upgradeOptions"] = Json::array({{{"id", rarity}, {"label", remark}}});
        list.push_back(std::move(entry));
    }
    const Fighters::Progress progress = fighters_.progress(account.id);
    return {200,
            {{"items", list},
             {"gifts", tools_.gifts_to(account.id)},
             {"mount", {{"equippedKind", mount(*items)}, {"active", character->mounted}}},
             {"progress", {{"level", progress.level}, {"experience", progress.experience}}}},
            {}};
}

}  // namespace local_world
