#include "game/items/item_catalog.h"

#include <algorithm>

#include "engine/base/utf8.h"

namespace game {

using engine::JsonReader;

namespace {

constexpr char catalog_file[] = "ports/synchronization-v1/shared-inventory-v1/catalog-v1.json";
constexpr char stones_file[] = "ports/gm-item-lookup-v1/catalog-v3.json",
               demo_file[] = "ports/server-demo-party-v1/item-definitions-v1.json";

ItemInfo read_info(const JsonReader& kind) {
    return {.name = kind["name"].text(),
            .category = kind["category"].text(),
            .slot = kind["slot"].text(),
            .handling = kind["handling"].text(),
            .description = kind["description"].text()};
}

}  // namespace

engine::Result<ItemCatalog> ItemCatalog::load(const engine::Package& package) {
    ItemCatalog catalog;
    struct Category {
        std::string slot, equip, unequip;
    };
    std::map<std::string, Category, std::less<>> categories;
    std::vector<std::string> droppable;
    engine::Documents documents(package);
    documents.read(catalog_file, [&](const JsonReader& json) {
        if (json["schema"].text() != "brackenfold.inventory-catalog-web166.v1") json["schema"].refuse("is another");
        for (const JsonReader& kind : json["kinds"].members()) catalog.kinds_[kind.key()] = read_info(kind);
        const JsonReader policy = json["actionsPolicy"];
        for (const JsonReader& category : policy["categories"].members())
            categories[category.key()] = {category["slot"].text(), category["equip"].text(),
                                          category["unequip"].text()};
        droppable = policy["drop"]["kinds"].texts();
        catalog.potions_ = json["potions"].texts();
    });
    // A later kind takes the place of an earlier one.
    const auto add = [&](const char* file, std::string_view category = {}) {
        documents.read(file, [&](const JsonReader& json) {
            for (const JsonReader& item : json["items"].items())
                if (category.empty() || item["category"].text() == category)
                    catalog.kinds_[item["kind"].text()] = read_info(item);
        });
    };
    add(stones_file, "stones");
    add(demo_file);

    const auto has = [](const std::vector<std::string>& list, const std::string& kind) {
        return std::find(list.begin(), list.end(), kind) != list.end();
    };
    for (auto& [kind, info] : catalog.kinds_) {
        info.potion = has(catalog.potions_, kind);
        info.droppable = has(droppable, kind);
        const auto category = categories.find(info.category);
        if (category == categories.end()) continue;
        info.worn_in = engine::lower_case(category->second.slot == "declared" ? info.slot : category->second.slot);
        info.equip = category->second.equip;
        info.unequip = category->second.unequip;
    }
    return documents.done(std::move(catalog));
}

const ItemInfo& ItemCatalog::info(std::string_view kind) const {
    static const ItemInfo unknown;
    const auto found = kinds_.find(kind);
    return found == kinds_.end() ? unknown : found->second;
}

std::string_view ItemCatalog::name(std::string_view kind) const {
    const auto found = kinds_.find(kind);
    return found == kinds_.end() ? kind : std::string_view(found->second.name);
}

std::vector<ItemAction> ItemCatalog::actions(const OwnedItem& item,
                                             const std::optional<Inventory::Mount>& mount) const {
    const ItemInfo& about = info(item.kind);
    if (about.potion) return {{"consume", "Use"}};
    if (about.worn_in.empty()) return {};
    std::vector<ItemAction> actions;
    actions.push_back(item.equipped ? ItemAction{"unequip", about.unequip} : ItemAction{"equip", about.equip});
    if (about.droppable) actions.push_back({"drop", "Drop"});
    if (item.equipped && about.worn_in == "mount" && mount && mount->kind == item.kind)
        actions.push_back({"toggle_mount", mount->active ? "Dismount" : "Ride"});
    return actions;
}

}  // namespace game
