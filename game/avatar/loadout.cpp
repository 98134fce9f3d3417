/*
 * Translates what somebody owns or is reported to wear into a loadout of items that have pictures.
 * Saved inventories are first checked and sorted by equipped(), peers come as a mask and a list of
 * kinds, and both then go through resolve_inventory(). Contradictions in a saved inventory refuse
 * it, while missing pictures only leave a thing out. Armour leaves both paths sorted by name, so
 * the same clothes give the same list in whatever order they came.
 */
#include "game/avatar/loadout.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

namespace game {

using engine::Error;
using engine::find;
using engine::Json;
using engine::Result;

namespace {

constexpr char catalog_file[] = "inventory-dor119.json";

ResolvedLoadout refused(std::string_view reason) { return {.supported = false, .reason = std::string(reason)}; }

std::string joined(const std::vector<std::string>& warnings) { return fmt::format("{}", fmt::join(warnings, " · ")); }

}  // namespace

LoadoutResolver::LoadoutResolver(const ItemPolicy& items, std::set<std::string, std::less<>> weapons,
                                 std::vector<ArmorSet> sets, const engine::Package& package)
    : items_(items), weapons_(std::move(weapons)), sets_(std::move(sets)) {
    // The catalogue may be missing or unreadable; that isn't an error here.
    auto json = package.read_json(catalog_file);
    const Json* kinds = json ? find(*json, "kinds") : nullptr;
    if (!kinds) return;  // then only the items with pictures are known
    for (const auto& [kind, entry] : kinds->items())
        catalog_[kind] = {engine::text_or(entry, "slot"), engine::integer_or(entry, "bit", 0)};
}

std::vector<std::string> LoadoutResolver::pieces_of(std::int64_t mask) const {
    std::vector<std::string> kinds;
    // Kinds come out in the order of their names, as the map keeps them. A mask of 5 picks the
    // items with bits 1 and 4 but not 2; those with bit 0 can't be reached by a mask.
    for (const auto& [kind, item] : items_.items)
        if (item.bit > 0 && (item.bit & mask)) kinds.push_back(kind);
    return kinds;
}

std::vector<std::string> LoadoutResolver::pieces_of(std::string_view set) const {
    const auto known = std::find_if(sets_.begin(), sets_.end(), [&](const ArmorSet& s) { return s.name == set; });
    return known == sets_.end() ? std::vector<std::string>() : pieces_of(known->mask);
}

// Goes by the catalogue alone, so a kind that it doesn't list is left out even if it has a
// picture.
std::vector<std::string> LoadoutResolver::body_of(const Loadout& loadout) const {
    std::vector<std::string> kinds;
    for (const std::string& kind : loadout.armor)
        if (const auto item = catalog_.find(kind);
            item != catalog_.end() && (item->second.slot == "skin" || item->second.slot == "hair"))
            kinds.push_back(kind);
    return kinds;
}

ResolvedLoadout LoadoutResolver::resolve_inventory(std::int64_t mask, std::string_view weapon) const {
    std::vector<std::string> kinds = pieces_of(mask), warnings;
    std::int64_t covered = 0;
    // Every kind came from this same map, so the lookup can't miss. A mask of 7 with items for 1
    // and 2 covers 3, and the difference shows that something has no picture.
    for (const std::string& kind : kinds) covered |= items_.items.find(kind)->second.bit;
    if (covered != mask) warnings.push_back("Some equipped gear is still awaiting a fitted bake");
    if (weapon.empty()) weapon = no_item;
    // A weapon without a picture is replaced by no_item and named in the reason; the clothes stay.
    if (!weapons_.contains(weapon)) {
        warnings.push_back(fmt::format("Weapon bake pending: {}", weapon));
        weapon = no_item;
    }
    return {.loadout = {.armor = std::move(kinds), .weapon = std::string(weapon)}, .reason = joined(warnings)};
}

Result<LoadoutResolver::Equipped> LoadoutResolver::equipped(const Inventory& inventory) const {
    Equipped worn;
    std::set<std::string> seen;
    for (const OwnedItem& item : inventory.items) {
        // Stands before the test for equipped, so a bad or repeated identity in the bag also
        // refuses the whole inventory.
        if (item.id.empty() || !seen.insert(item.id).second) return Error{"Invalid or duplicated owned item identity"};
        if (!item.equipped) continue;
        const auto listed = catalog_.find(item.kind);
        const auto fitted = items_.items.find(item.kind);
        CatalogEntry entry;
        // The catalogue has the first word, the fitted items the second. A kind that neither knows
        // keeps an empty slot and bit 0 and so ends up among the others.
        if (listed != catalog_.end())
            entry = listed->second;
        else if (fitted != items_.items.end())
            entry = {fitted->second.slot, fitted->second.bit};
        // The slot goes before the bit: a weapon or mount never enters the mask, even if it has a
        // bit.
        if (entry.slot == "weapon") {
            if (!worn.weapon.empty()) return Error{"Conflicting equipped weapons"};
            worn.weapon = item.kind;
        } else if (entry.slot == "mount") {
            if (!worn.mount.empty()) return Error{"Conflicting equipped mounts"};
            worn.mount = item.kind;
        } else if (entry.bit > 0) {
            worn.mask |= entry.bit;
        } else {
            worn.others.push_back(item.kind);
        }
    }
    worn.riding = inventory.mount && inventory.mount->active;
    // Only a mount that is named can contradict the equipped one; an empty name is accepted.
    if (worn.riding && !inventory.mount->kind.empty() && inventory.mount->kind != worn.mount)
        return Error{"Stale mount and inventory ownership"};
    return worn;
}

// False means that the mount has no pose here and the figure stays on the ground. The loadout has
// to arrive with mobility at ground, or the answer would be true for any mount.
bool LoadoutResolver::ride(Loadout& loadout, std::string_view mount) {
    if (mount == wings)
        loadout.mobility = Mobility::flight;
    else if (mount == hover_cycle)
        loadout.mobility = Mobility::cycle;
    return loadout.mobility != Mobility::ground;
}

ResolvedLoadout LoadoutResolver::resolve_saved(const Inventory& inventory) const {
    const Result<Equipped> worn = equipped(inventory);
    if (!worn) return refused(worn.error());
    ResolvedLoadout resolved = resolve_inventory(worn->mask, worn->weapon);
    std::vector<std::string>& armor = resolved.loadout.armor;
    std::vector<std::string> warnings;
    // What no mask can express is added by name, provided it has a picture.
    for (const std::string& kind : worn->others)
        if (items_.items.contains(kind))
            armor.push_back(kind);
        else
            warnings.push_back(fmt::format("Item bake pending: {}", kind));
    // IdleFigure::wear() compares the lists in order, so another order would pass for other
    // clothes.
    std::sort(armor.begin(), armor.end());
    // Wings are worn on the back as soon as they are equipped, whether or not they are in use.
    if (worn->mount == wings) resolved.loadout.back = worn->mount;
    if (worn->riding && !ride(resolved.loadout, worn->mount))
        warnings.push_back(fmt::format("Mount pose bake pending: {}", worn->mount));
    // Goes last, so that the more particular warnings of this method are read first.
    if (!resolved.reason.empty()) warnings.push_back(resolved.reason);
    resolved.reason = joined(warnings);
    return resolved;
}

ResolvedLoadout LoadoutResolver::resolve_peer(std::int64_t mask, std::string_view weapon,
                                              const std::vector<std::string>& formal_kinds,
                                              const MountState& mount) const {
    ResolvedLoadout resolved = resolve_inventory(mask, weapon);
    std::vector<std::string>& armor = resolved.loadout.armor;
    for (const std::string& kind : formal_kinds)
        if (items_.items.contains(kind) && std::find(armor.begin(), armor.end(), kind) == armor.end())
            armor.push_back(kind);
    std::sort(armor.begin(), armor.end());
    if (mount.kind == wings) resolved.loadout.back = mount.kind;
    if (mount.mounted && !ride(resolved.loadout, mount.kind))
        resolved.reason = fmt::format("Mount pose bake pending: {}", mount.kind);
    return resolved;
}

}  // namespace game
