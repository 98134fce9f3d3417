#include "engine/base/output.h"
#include "engine/ui/containers.h"
#include "game/avatar/character_preview.h"
#include "game/hud/portrait_card.h"
#include "samples/views.h"

namespace samples {

using namespace engine;

namespace {

struct Shown {
    std::shared_ptr<game::Wardrobe> wardrobe;
    game::PortraitPolicy policy;
    game::GameFonts fonts;
};

Result<std::shared_ptr<game::Wardrobe>> open_wardrobe(const Package& package) {
    const SystemClock clock;
    Scheduler scheduler(clock);
    Result<std::shared_ptr<game::Wardrobe>> wardrobe = Error{"not read yet"};
    Tasks tasks;
    tasks.start([](const Package& files, Scheduler& frames, auto& out) -> Task<> {
        out = co_await game::Wardrobe::load(files, frames);
    }(package, scheduler, wardrobe));
    while (!tasks.empty()) scheduler.run();
    return wardrobe;
}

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
        for (const std::string& kind : kinds) owned.items.push_back({.id = kind, .kind = kind, .equipped = true});
        auto& preview = row.add<game::CharacterPreview>(shown.wardrobe);
        preview.set_minimum_size({150, 350});
        preview.update_snapshot(&owned);
    }
    for (const double health : {0.86, 0.2}) {
        auto& card = row.add<game::PortraitCard>(shown.policy, shown.fonts, shown.wardrobe);
        card.set_minimum_size(shown.policy.size);
        card.align(Align::start, Align::start);
        card.animate_figure(0, {.armor = {"hair_ponytail_red", "hoodie_gold"}});
        card.show(
            {.hp = {true, health * 120, 120}, .mp = {true, 52, 100}, .level = 12, .experience = 3480, .online = true});
    }
}

}  // namespace

std::vector<Page> figure_pages(const Package& package) {
    auto wardrobe = open_wardrobe(package);
    auto policy = game::PortraitPolicy::load(package);
    auto fonts = game::GameFonts::load(package);
    if (!wardrobe || !policy || !fonts) {
        print_line("No figures: " + (!wardrobe ? wardrobe.error() : !policy ? policy.error() : fonts.error()));
        return {};
    }
    const auto shown = std::make_shared<const Shown>(Shown{*wardrobe, *policy, *fonts});
    return {{"Figures", [shown](Margin& into) { build_figures(into, *shown); }}};
}

}  // namespace samples
