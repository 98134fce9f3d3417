#include "game/items/item_parts.h"

#include "engine/canvas/shipped_pictures.h"

namespace game {
namespace {

constexpr char slots_file[] = "ports/ui-icon-parity-v2/equipment-policy-v1.json";

}  // namespace

engine::Result<StrikeIcons> StrikeIcons::load(const engine::Package& package) {
    StrikeIcons icons;
    for (const std::string weapon : {"tamrik", "lightsaber", "pixel_blaster"}) {
        const auto icon = engine::read_texture(package, "ports/weapon-strike-icon-v2/" + weapon + "-v1.png");
        if (!icon) return engine::Error{icon.error()};
        icons.weapons[weapon] = *icon;
    }
    return icons;
}

ItemParts ItemParts::read(engine::Documents& documents, const std::string& view_sha256) {
    const auto sound = [&](auto loaded) {
        if (loaded) return std::move(*loaded);
        documents.refuse(loaded.error());
        return std::decay_t<decltype(*loaded)>();
    };
    ItemParts parts{.catalog = documents.load<ItemCatalog>(),
                    .cards = documents.load<CardPolicy>(),
                    .painter = documents.load<CardStyle>(),
                    .loot = sound(LootView::load(documents.package(), view_sha256)),
                    .pickup = documents.load<PickupPolicy>()};
    parts.thumbnails = sound(Thumbnails::load(documents.package(), parts.cards.thumbnails));
    parts.slots = documents.read(slots_file, [](const engine::JsonReader& json) {
        std::vector<EquipmentSlot> slots;
        for (const engine::JsonReader& slot : json["slots"].items())
            slots.push_back({slot["id"].text(), slot["label"].text()});
        return slots;
    });
    parts.naming = documents.load<NamingPolicy>();
    parts.strikes = documents.load<StrikeIcons>();
    return parts;
}

}  // namespace game
