#include "game/avatar/loadout.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

namespace game {

using engine::Error;
using engine::find;
using engine::Json;
using engine::JsonReader;
using engine::Result;

namespace {

constexpr char policy_file[] = "ports/combat-flow-v1/item-policy-v3.json";
constexpr const char* more_items[] = {"ports/server-demo-party-v1/items-v1.json",
                                      "ports/equipment-healing-v1/items-v2.json"};
constexpr char catalog_file[] = "inventory-dor119.json";
constexpr std::int64_t largest_package = 4194304;

void read_pins(std::map<std::string, ItemPin, std::less<>>& pins, const JsonReader& json) {
    for (const JsonReader& pin : json.members()) {
        const std::int64_t size = pin["rawBytes"].integer();
        if (pin["codec"].text() != "compact-item-v1" || size < 1 || size > largest_package)
            pin.refuse("isn't an item's package");
        pins[pin.key()] = {pin["path"].text(), pin["sha256"].text(),
                           static_cast<std::size_t>(std::max<std::int64_t>(size, 0))};
    }
}

void read_items(ItemPolicy& policy, const JsonReader& items) {
    for (const JsonReader& json : items.members()) {
        ItemKind item{.bit = json["bit"].integer(), .slot = json.has("slot") ? json["slot"].text() : ""};
        read_pins(item.packages, json["packages"]);
        if (json.has("occlusion")) read_pins(item.occlusion, json["occlusion"]);
        policy.items.insert_or_assign(json.key(), std::move(item));
    }
}

std::string armor_of(std::vector<std::string> kinds) {
    if (kinds.empty()) return std::string(none);
    std::sort(kinds.begin(), kinds.end());
    return fmt::format("pieces:{}", fmt::join(kinds, ","));
}

std::vector<std::string> kinds_of(std::string_view armor) {
    std::vector<std::string> kinds;
    if (!armor.starts_with("pieces:")) return kinds;
    for (armor.remove_prefix(7); !armor.empty();) {
        const std::size_t end = std::min(armor.find(','), armor.size());
        if (end > 0) kinds.emplace_back(armor.substr(0, end));
        armor.remove_prefix(std::min(end + 1, armor.size()));
    }
    return kinds;
}

ResolvedLoadout refused(std::string_view reason) { return {.supported = false, .reason = std::string(reason)}; }

std::string joined(const std::vector<std::string>& warnings) { return fmt::format("{}", fmt::join(warnings, " · ")); }

}  // namespace

Result<ItemPolicy> ItemPolicy::load(const engine::Package& package) {
    auto json = package.read_json(policy_file);
    if (!json) return Error{json.error()};
    JsonReader read(*json, policy_file);
    ItemPolicy policy{.max_pieces = static_cast<std::size_t>(read["maxPieces"].integer()),
                      .max_decoded_bytes = read["maxActiveDecodedBytes"].integer()};
    read_items(policy, read["items"]);
    if (auto done = read.done(); !done) return Error{done.error()};
    for (const char* file : more_items) {  // later files replace kinds of the same name
        if (!package.has(file)) continue;
        auto more = package.read_json(file);
        if (!more) return Error{more.error()};
        JsonReader added(*more, file);
        read_items(policy, added["items"]);
        if (auto done = added.done(); !done) return Error{done.error()};
    }
    return policy;
}

LoadoutResolver::LoadoutResolver(const ItemPolicy& items, std::set<std::string, std::less<>> weapons,
                                 const engine::Package& package)
    : items_(items), weapons_(std::move(weapons)) {
    auto json = package.read_json(catalog_file);
    const Json* kinds = json ? find(*json, "kinds") : nullptr;
    if (!kinds) return;  // then only the items with pictures are known
    for (const auto& [kind, entry] : kinds->items())
        catalog_[kind] = {engine::text_or(entry, "slot"), engine::integer_or(entry, "bit", 0)};
}

ResolvedLoadout LoadoutResolver::resolve_inventory(std::int64_t mask, std::string_view weapon) const {
    std::vector<std::string> kinds, warnings;
    std::int64_t covered = 0;
    for (const auto& [kind, item] : items_.items)
        if (item.bit > 0 && (item.bit & mask)) {
            kinds.push_back(kind);
            covered |= item.bit;
        }
    if (covered != mask) warnings.push_back("Some equipped gear is still awaiting a fitted bake");
    if (weapon.empty()) weapon = none;
    if (!weapons_.contains(weapon)) {
        warnings.push_back(fmt::format("Weapon bake pending: {}", weapon));
        weapon = none;
    }
    return {.loadout = {.armor = armor_of(std::move(kinds)), .weapon = std::string(weapon)},
            .reason = joined(warnings)};
}

ResolvedLoadout LoadoutResolver::resolve_saved(const Inventory& inventory) const {
    std::int64_t mask = 0;
    std::string weapon, mount;
    std::vector<std::string> direct, warnings;
    std::set<std::string> seen;
    for (const OwnedItem& item : inventory.items) {
        if (item.id.empty() || !seen.insert(item.id).second)
            return refused("Invalid or duplicated owned item identity");
        if (!item.equipped) continue;

        const std::string& kind = item.kind;
        const auto listed = catalog_.find(kind);
        const auto fitted = items_.items.find(kind);
        if (listed == catalog_.end() && fitted == items_.items.end()) {
            warnings.push_back(fmt::format("Item bake pending: {}", kind));
            continue;
        }
        const std::string& slot = listed != catalog_.end() ? listed->second.slot : fitted->second.slot;
        const std::int64_t bit = listed != catalog_.end() ? listed->second.bit : fitted->second.bit;
        if (slot == "weapon") {
            if (!weapon.empty()) return refused("Conflicting equipped weapons");
            weapon = kind;
        } else if (slot == "mount") {
            if (!mount.empty()) return refused("Conflicting equipped mounts");
            mount = kind;
        } else if (bit > 0) {
            mask |= bit;
        } else if (fitted != items_.items.end()) {
            direct.push_back(kind);
        } else {
            warnings.push_back(fmt::format("Item bake pending: {}", kind));
        }
    }

    ResolvedLoadout resolved = resolve_inventory(mask, weapon);
    if (mount == wings) resolved.loadout.back = mount;
    if (inventory.mount && inventory.mount->active) {
        const std::string& kind = inventory.mount->kind.empty() ? mount : inventory.mount->kind;
        if (kind != mount) return refused("Stale mount and inventory ownership");
        if (kind == wings)
            resolved.loadout.mobility = "flight";
        else if (kind == hover_cycle)
            resolved.loadout.mobility = "cycle";
        else
            warnings.push_back(fmt::format("Mount pose bake pending: {}", kind));
    }
    if (!direct.empty()) {
        for (std::string& kind : kinds_of(resolved.loadout.armor)) direct.push_back(std::move(kind));
        resolved.loadout.armor = armor_of(std::move(direct));
    }
    if (!resolved.reason.empty()) warnings.push_back(resolved.reason);
    resolved.reason = joined(warnings);
    return resolved;
}

ResolvedLoadout LoadoutResolver::resolve_peer(std::int64_t mask, std::string_view weapon,
                                              const std::vector<std::string>& formal_kinds,
                                              const MountState& mount) const {
    ResolvedLoadout resolved = resolve_inventory(mask, weapon);
    std::vector<std::string> kinds = kinds_of(resolved.loadout.armor);
    for (const std::string& kind : formal_kinds)
        if (items_.items.contains(kind) && std::find(kinds.begin(), kinds.end(), kind) == kinds.end())
            kinds.push_back(kind);
    resolved.loadout.armor = armor_of(std::move(kinds));
    if (mount.kind == wings) resolved.loadout.back = mount.kind;
    if (!mount.mounted) return resolved;
    if (mount.kind == wings)
        resolved.loadout.mobility = "flight";
    else if (mount.kind == hover_cycle)
        resolved.loadout.mobility = "cycle";
    else
        resolved.reason = fmt::format("Mount pose bake pending: {}", mount.kind);
    return resolved;
}

}  // namespace game
