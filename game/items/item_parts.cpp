#include "game/items/item_parts.h"

namespace game {

ItemParts ItemParts::read(engine::Documents& documents, const std::string& view_sha256) {
    const auto sound = [&](auto loaded) {
        if (loaded) return std::move(*loaded);
        documents.refuse(loaded.error());
        return std::decay_t<decltype(*loaded)>();
    };
    ItemParts parts{.catalog = documents.load<ItemCatalog>(),
                    .cards = documents.load<CardPolicy>(),
                    .style = documents.load<CardStyle>(),
                    .loot = sound(LootView::load(documents.package(), view_sha256)),
                    .pickup = documents.load<PickupPolicy>()};
    parts.thumbnails = sound(Thumbnails::load(documents.package(), parts.cards.thumbnails));
    return parts;
}

}  // namespace game
