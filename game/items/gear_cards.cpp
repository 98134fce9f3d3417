#include "game/items/gear_cards.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <cmath>
#include <set>

#include "engine/base/utf8.h"
#include "game/avatar/baked_figures.h"
#include "game/ui/labels.h"

namespace game {

using engine::Error;
using engine::Json;
using engine::JsonReader;
using engine::Result;

namespace {

constexpr char policy_file[] = "ports/gear-cards-eight-v1/card-policy-v4.json";
constexpr char style_file[] = "ports/gear-cards-eight-v1/premium-style-v2.json";

constexpr std::string_view known_keys[] = {
    "id",        "instanceId",    "kind",           "equipped",     "quantity",   "rarity",
    "stats",     "statModifiers", "upgrades",       "upgradeLevel", "level",      "enhanceLevel",
    "affixes",   "durability",    "maxDurability",  "bound",        "bindStatus", "ownerId",
    "tokenMint", "tokenId",       "upgradeOptions", "mossvel",      "createdAt"};
// What differs between equal cards.
constexpr std::string_view own_keys[] = {"id", "instanceId", "quantity", "createdAt"};

template <std::size_t n>
bool among(const std::string_view (&list)[n], std::string_view key) {
    return std::find(std::begin(list), std::end(list), key) != std::end(list);
}

std::string number_text(double value) {
    return value == std::floor(value) && std::abs(value) < 1e15 ? fmt::format("{:.0f}", value)
                                                                : fmt::format("{}", value);
}

bool tokenized(const OwnedItem& item) {
    for (const char* key : {"tokenMint", "tokenId"})
        if (const Json* token = engine::find(item.record, key); token && *token != "") return true;
    return false;
}

bool bound(const OwnedItem& item) { return engine::bool_or(item.record, "bound", false); }

std::string joined(const std::vector<std::string>& parts, const char* between) {
    return fmt::format("{}", fmt::join(parts, between));
}

// What a weapon does by itself, for those without numbers of their own.
decltype(CardPolicy::base_lines) read_base_lines(const JsonReader& json) {
    decltype(CardPolicy::base_lines) lines;
    for (const JsonReader& ability : json["abilities"].items()) {
        const Json* source = engine::find(ability.json(), "source");
        const std::string kind = source ? engine::text_or(*source, "inventoryKind") : "", verb = ability["verb"].text();
        if (kind.empty() || (verb != "light" && verb != "fire") || !ability["variants"].has("ground")) continue;
        const JsonReader ground = ability["variants"]["ground"];
        if (!ground.has("damage") || !ground.has("range") || source->contains("requiresBankai")) continue;
        std::vector<std::string> damage;
        if (ground["damage"].json().is_array())
            for (const JsonReader& blow : ground["damage"].items())
                if (damage.size() < 6) damage.push_back(number_text(blow.number()));
        if (damage.empty()) damage.push_back(number_text(ground["damage"].number()));
        lines.try_emplace(
            kind, fmt::format("Base DMG {} · Reach {}m", joined(damage, "/"), number_text(ground["range"].number())));
    }
    return lines;
}

}  // namespace

Result<CardPolicy> CardPolicy::load(const engine::Package& package) {
    engine::Documents documents(package);
    std::string stats, stats_sha256;
    CardPolicy policy = documents.read(policy_file, [&](const JsonReader& json) {
        stats = json["statSource"]["path"].text(), stats_sha256 = json["statSource"]["sha256"].text();
        CardPolicy read{.most_items = static_cast<std::size_t>(json["inventory"]["maxInputItems"].integer()),
                        .no_upgrades = json["upgrade"]["fallback"].text(),
                        .thumbnails = json["thumbnailPackage"].text()};
        for (const JsonReader& rarity : json["rarities"].members())
            read.rarities.push_back({rarity.key(), rarity["label"].text(), rarity["color"].color()});
        if (read.rarities.empty()) json["rarities"].refuse("is empty");
        for (const JsonReader& kind : json["defaultRarities"].members()) read.usual[kind.key()] = kind.text();
        return read;
    });
    documents.read(style_file, [&](const JsonReader& json) {
        for (Rarity& rarity : policy.rarities) rarity.tier = static_cast<int>(json["tier"][rarity.id].integer());
    });
    if (documents.sound() && has_digest(package, stats, stats_sha256))
        policy.base_lines = documents.read(stats, [](const JsonReader& json) { return read_base_lines(json); });
    return documents.done(std::move(policy));
}

const Rarity& CardPolicy::rarity(std::string_view id, std::string_view kind) const {
    const auto known = [&](std::string_view name) {
        return std::find_if(rarities.begin(), rarities.end(), [&](const Rarity& each) { return each.id == name; });
    };
    auto found = known(engine::lower_case(id));
    if (found == rarities.end())
        if (const auto each = usual.find(kind); each != usual.end()) found = known(each->second);
    return found == rarities.end() ? rarities.front() : *found;
}

const Rarity& CardPolicy::rarity(const OwnedItem& item) const {
    return engine::find(item.record, "rarity") ? rarity(engine::text_or(item.record, "rarity")) : rarity("", item.kind);
}

Result<void> GearCards::receive(std::shared_ptr<const Inventory> inventory) {
    if (!inventory) return Error{"Inventory response unavailable"};
    if (inventory->items.size() > policy_.most_items) return Error{"Inventory exceeds current card page budget"};
    std::set<std::string_view> seen;
    for (const OwnedItem& item : inventory->items) {
        if (item.kind.empty() || item.id.empty() || !seen.insert(item.id).second)
            return Error{"Invalid owned item identity"};
        const Json* amount = engine::find(item.record, "quantity");
        if (amount && engine::as_integer(*amount).value_or(0) < 1) return Error{"Invalid item quantity"};
    }
    if (inventory_ != inventory) stacks_.reset();
    inventory_ = std::move(inventory);
    return {};
}

const OwnedItem* GearCards::find(std::string_view id) const {
    for (const OwnedItem& item : inventory_->items)
        if (item.id == id) return &item;
    return nullptr;
}

std::int64_t GearCards::amount(std::string_view id) const {
    const OwnedItem* item = find(id);
    return item ? item->quantity() : 0;
}

std::string GearCards::stack_key(const OwnedItem& item) const {
    const auto alone = [&] { return "instance:" + item.id; };
    if (item.equipped || tokenized(item)) return alone();
    std::vector<std::pair<std::string_view, const Json*>> shared;
    for (const auto& [key, value] : item.record.items()) {
        if (!among(known_keys, key)) return alone();
        if (!among(own_keys, key) && !value.is_null()) shared.emplace_back(key, &value);
    }
    std::sort(shared.begin(), shared.end());
    std::string written = "{";  // known keys need no escapes
    for (const auto& [key, value] : shared) {
        if (written.size() > 1) written += ',';
        written.append("\"").append(key).append("\":").append(engine::write_json(*value, engine::JsonStyle::sorted));
    }
    return written + '}';
}

const std::vector<CardStack>& GearCards::stacks() const {
    if (stacks_) return *stacks_;
    std::map<std::string, CardStack> sorted;
    std::map<std::string, std::string> places;  // by stack key: the first item decides
    for (const OwnedItem& item : inventory_->items) {
        const std::string key = stack_key(item);
        const auto [place, is_new] =
            places.try_emplace(key, fmt::format("{}:{}:{}", info(item).category, item.kind, key));
        CardStack& stack = sorted[place->second];
        if (is_new) stack.item = &item;
        stack.count += item.quantity();
        stack.newest = std::max(stack.newest, engine::number_or(item.record, "createdAt", 0));
    }
    stacks_.emplace();
    for (const auto& [place, stack] : sorted) stacks_->push_back(stack);
    return *stacks_;
}

std::vector<CardStack> GearCards::bag() const {
    std::vector<CardStack> stacks = this->stacks();
    std::erase_if(stacks, [](const CardStack& stack) { return stack.item->equipped; });
    return stacks;
}

std::vector<const OwnedItem*> GearCards::worn_in(std::string_view slot) const {
    std::vector<const OwnedItem*> worn;
    for (const OwnedItem& item : inventory_->items)
        if (item.equipped && info(item).worn_in == slot) worn.push_back(&item);
    return worn;
}

std::string GearCards::stats_text(const OwnedItem& item) const {
    const std::int64_t level = engine::integer_or(item.record, "upgradeLevel", 0);
    const std::string upgraded = level > 0 ? fmt::format(" · Upgrade +{}", level) : "";
    if (const Json* stats = engine::find(item.record, "stats"); stats && stats->is_object()) {
        std::map<std::string, Json> sorted;
        for (const auto& [key, value] : stats->items()) sorted[key] = value;
        std::vector<std::string> entries;
        std::size_t looked_at = 0;
        for (const auto& [key, value] : sorted) {
            if (++looked_at > 6) break;
            if (const auto number = engine::as_number(value))
                entries.push_back(fmt::format("{}: {}", in_words(key), number_text(*number)));
            else if (const std::string* text = engine::as_text(value))
                entries.push_back(fmt::format("{}: {}", in_words(key), engine::first_characters(*text, 20)));
        }
        if (!entries.empty()) return joined(entries, " · ") + upgraded;
    }
    if (const auto base = policy_.base_lines.find(item.kind); base != policy_.base_lines.end()) return base->second;
    return fmt::format("{} · {}{}", info(item).slot, info(item).handling, upgraded);
}

std::string GearCards::upgrade_text(const OwnedItem& item) const {
    std::vector<std::string> names;
    if (const Json* options = engine::find(item.record, "upgradeOptions"); options && options->is_array())
        for (std::size_t i = 0; i < std::min<std::size_t>(options->size(), 3); ++i) {
            const Json& option = (*options)[i];
            if (option.is_object())
                names.emplace_back(engine::first_characters(
                    engine::text_or(option, "label", engine::text_or(option, "id", "Upgrade")), 40));
        }
    return names.empty() ? policy_.no_upgrades : "Upgrades: " + joined(names, ", ");
}

bool GearCards::disposable(const OwnedItem& item) const { return !item.equipped && !bound(item) && !tokenized(item); }

std::string GearCards::parting_text(const OwnedItem& item) const {
    if (disposable(item)) return "Drop: anyone can collect after it lands. Destroy: permanently removes one card.";
    if (bound(item) && !tokenized(item)) return "This one stays with you.";
    return "Remove equipped gear first. Tokenized or bound cards require their own secure actions.";
}

std::optional<Json> GearCards::request(std::string_view id, std::string_view action, std::string_view actor) const {
    const OwnedItem* item = find(id);
    if (!item) return {};
    const std::vector<ItemAction> offered = catalog_.actions(*item, inventory_->mount);
    if (std::none_of(offered.begin(), offered.end(), [&](const ItemAction& each) { return each.id == action; }))
        return {};
    Json body = {{"action", action}};
    if (action != "toggle_mount") body["itemId"] = id;
    if (action == "consume") body["actorId"] = actor;
    return body;
}

}  // namespace game
