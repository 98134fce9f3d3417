/*
 * Builds two pages, one with dressed characters beside portrait cards and one with item cards.
 * figure_pages loads the wardrobe, policy, fonts and item parts once and puts them into a const
 * Shown, which both builders keep alive through a shared pointer. The builders make up inventories
 * and hand them to the game's own controls. If a load fails, its reason is printed and no page is
 * offered.
 */
#include "engine/base/output.h"
#include "engine/ui/containers.h"
#include "extras/reserve/card_panel.h"
#include "game/avatar/character_preview.h"
#include "game/hud/portrait_card.h"
#include "game/items/item_parts.h"
#include "samples/views.h"

namespace samples {

using namespace engine;

namespace {

struct Shown {
    std::shared_ptr<game::Wardrobe> wardrobe;
    game::PortraitPolicy policy;
    game::GameFonts fonts;
    game::ItemParts items;
};

// Built on first use and kept until the program ends, so the returned reference stays valid.
const std::vector<std::vector<std::string>>& outfits() {
    static const std::vector<std::vector<std::string>> worn = {
        {"hair_short_brown", "verdant_coat", "verdant_top", "verdant_trousers", "verdant_boots", "tamrik"},
        {"hair_buns_pink", "skin_tan", "dress_blue", "sneakers_white", "white_levitation_wings"},
        {"metal_helmet", "metal_cuirass", "metal_gauntlets", "metal_greaves", "lightsaber"},
        {"tamrik", "lightsaber"}};  // nobody holds both
    return worn;
}

void build_figures(Margin& into, const Shown& shown) {
    auto& row = into.add<Row>(24);
    for (const std::vector<std::string>& kinds : outfits()) {
        game::Inventory owned;
        // The kind serves as the id too, which works because no outfit lists a kind twice.
        for (const std::string& kind : kinds) owned.items.push_back({.id = kind, .kind = kind, .equipped = true});
        auto& preview = row.add<game::CharacterPreview>(shown.wardrobe);
        preview.set_minimum_size({150, 350});
        // The inventory ends with this pass of the loop, so the address is good only until then.
        preview.update_snapshot(&owned);
    }
    // The fractions are of 120 health: one card shows 103.2 and the other 24.
    for (const double health : {0.86, 0.2}) {
        auto& card = row.add<game::PortraitCard>(shown.policy, shown.fonts, shown.wardrobe);
        card.set_minimum_size(shown.policy.size);
        card.align(Align::start, Align::start);
        card.animate_figure(0, {.armor = {"hair_ponytail_red", "hoodie_gold"}}, false);
        card.show(
            {.hp = {true, health * 120, 120}, .mp = {true, 52, 100}, .level = 12, .experience = 3480, .online = true});
    }
}

class CardPicture final : public Control {
public:
    CardPicture(const Shown& shown, std::string kind, int tier) : shown_(shown), kind_(std::move(kind)), tier_(tier) {
        set_minimum_size({162, 150});
    }

private:
    void draw(const Painter& painter) const override {
        const Rect area{0, 0, size().x, size().y};
        // The ground of the tier goes first, because the thumbnail covers the same area and has to
        // lie over it.
        shown_.items.painter.ground(painter, area, tier_, true);
        shown_.items.thumbnails.draw(painter, kind_, area);
    }

    // This is a reference, so Shown must outlive the control. The page's builder holds the shared
    // pointer that keeps it.
    const Shown& shown_;
    const std::string kind_;
    const int tier_;
};

// One of each tier.
void build_cards(Margin& into, const Shown& shown) {
    // The first item names neither rarity nor stats, which puts an entry with few details beside
    // the full ones.
    const auto owned = parse_json(R"({"items":[
        {"id":"a","kind":"hp_potion"},
        {"id":"b","kind":"verdant_boots","rarity":"uncommon","stats":{"speed":3,"guard":2}},
        {"id":"c","kind":"metal_helmet","rarity":"rare","stats":{"guard":9},"upgradeOptions":[{"label":"Visor"}]},
        {"id":"d","kind":"pixel_blaster","rarity":"epic","upgradeOptions":[{"label":"Wide lens"},{"label":"Cool coil"}]},
        {"id":"e","kind":"tamrik","rarity":"legendary","stats":{"attack":18,"reach":1.6},"upgradeLevel":3},
        {"id":"f","kind":"white_levitation_wings","rarity":"mythic","stats":{"glide":9},"upgradeLevel":5}]})");
    game::GearCards cards(shown.items.catalog, shown.items.cards);
    // If the inventory isn't accepted the page simply stays empty.
    if (!cards.receive(game::Inventory::read(*owned))) return;
    auto& row = into.add<Row>(4);
    row.align(Align::start, Align::start);
    for (const game::OwnedItem& item : cards.inventory().items) {
        const game::Rarity& rarity = cards.rarity(item);
        auto& card = row.add<reserve::CardPanel>(shown.items.painter, rarity).add<Column>(6);
        card.add<CardPicture>(shown, item.kind, rarity.tier);
        // Adds one centred, wrapping label to the current card. It captures the card by reference,
        // so it is made anew for each item and the order of the calls is the order of the lines.
        const auto write = [&card](const std::string& text, const FontRef& font, double size, Color ink) {
            auto& label = card.add<Label>(text);
            label.set_wrap(true);
            label.set_text_align(Align::center);
            label.restyle().font = font;
            label.restyle().font_size = size;
            label.restyle().text = ink;
        };
        write(cards.info(item).name, shown.fonts.title, 20, Color());
        write(rarity.label, shown.fonts.small, 16, rarity.color);
        write(cards.stats_text(item), shown.fonts.text, 18, Color::rgb(0xc7ccd8));
        write(cards.upgrade_text(item), shown.fonts.text, 18, rarity.color);
    }
}

}  // namespace

// The first three loads are all tried before any is checked, and the first failure in the order
// wardrobe, policy, fonts is the one printed.
std::vector<Page> figure_pages(const Package& package) {
    auto wardrobe = at_once([&](Scheduler& frames) { return game::Wardrobe::load(package, frames); });
    auto policy = game::PortraitPolicy::load(package);
    auto fonts = game::GameFonts::load(package);
    if (!wardrobe || !policy || !fonts) {
        print_line("No figures: " + (!wardrobe ? wardrobe.error() : !policy ? policy.error() : fonts.error()));
        return {};
    }
    Documents documents(package);
    // Needs the loaded wardrobe for its digest, so this can't move above the check.
    game::ItemParts items = game::ItemParts::read(documents, (*wardrobe)->view_sha256());
    // done gives back its argument or the error gathered while reading. Only success matters here,
    // so the 0 has no meaning.
    if (const auto done = documents.done(0); !done) {
        print_line("No items: " + done.error());
        return {};
    }
    const auto shown = std::make_shared<const Shown>(Shown{*wardrobe, *policy, *fonts, std::move(items)});
    return {{"Figures", [shown](Margin& into) { build_figures(into, *shown); }},
            {"Cards", [shown](Margin& into) { build_cards(into, *shown); }}};
}

}  // namespace samples
