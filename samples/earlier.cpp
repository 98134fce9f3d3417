// What the game once looked like.
#include "engine/base/output.h"
#include "engine/ui/scroll_area.h"
#include "engine/ui/slider.h"
#include "engine/ui/text_field.h"
#include "extras/reserve/earlier_looks.h"
#include "extras/reserve/stamina_ring.h"
#include "extras/reserve/startup_ambience.h"
#include "samples/views.h"

namespace samples {

using namespace engine;

namespace {

// The start screen, and rings of stamina in place of bars.
class Ambience final : public Control {
public:
    // The three rings start at x = 20, 156.8 and 336.8 for a stamina of 100, 62 and 12, because
    // the place moves right by 3.6 for each point lost.
    Ambience(reserve::StartupAmbience::Policy policy, reserve::StaminaRing::Definition ring)
        : ambience_(std::move(policy)), ring_(std::move(ring)) {
        set_minimum_size({1180, 560});
        for (const int stamina : {100, 62, 12}) {
            auto& shown = add<reserve::StaminaRing>(ring_, font());
            shown.place({20 + 3.6 * (100 - stamina), 20, 148, 124});
            shown.show({true, double(stamina), 100});
        }
    }

private:
    bool tick(double dt) override {
        ambience_.update(dt);
        // The sine is stretched by 1.5 and then cut, so the blend rests at 0 for half of the cycle
        // and at 1 for a while near the top. It leaves 0 when the clock passes about 1.7, and a
        // whole cycle takes about 20.9.
        ambience_.blend = std::clamp(1.5 * std::sin(ambience_.clock() * 0.3 - 0.5), 0.0, 1.0);
        redraw();
        return true;
    }
    void draw(const Painter& painter) const override { ambience_.draw(painter, size()); }

    reserve::StartupAmbience ambience_;
    const reserve::StaminaRing::Definition ring_;
};

// Each look gets a panel with the same controls in the same order, so what differs between the
// panels comes from the theme alone.
void build_looks(Margin& into, const std::vector<std::pair<std::string, ThemeRef>>& looks) {
    auto& row = into.add<Row>(16);
    for (const auto& [name, look] : looks) {
        auto& panel = row.add<Panel>();
        panel.set_theme(look);
        panel.expand({1, 0});
        panel.align(Align::fill, Align::start);
        auto& column = panel.add<Column>(12);
        column.add<Label>(name);
        column.add<Button>("Enter world");
        column.add<Button>("Not yet").set_enabled(false);
        auto& chosen = column.add<Button>("Stays down");
        // The button is made a toggle first and then switched on, which leaves it shown in its
        // pressed state.
        chosen.set_toggling(true);
        chosen.set_on(true);
        column.add<LineEdit>("Email address");
        column.add<Slider>(0, 1, 0.01, 0.6);
        column.add<ProgressBar>().set_value(72);
    }
}

}  // namespace

// Loads all three sources before building anything. If one fails there are no pages at all, and
// the printed reason is the first failure in the order ambience, ring, frames.
std::vector<Page> earlier_pages(const Package& package) {
    const auto ambience =
        reserve::StartupAmbience::Policy::load(package, "ports/atlas-residency-v1/startup-policy-v1.json");
    const auto ring = reserve::StaminaRing::Definition::load(package);
    const auto frames = reserve::FrameLook::load(package);
    if (!ambience || !ring || !frames) {
        print_line("Nothing from earlier: " + (!ambience ? ambience.error() : !ring ? ring.error() : frames.error()));
        return {};
    }
    // Themes are shared as const, so copying the list of looks into a page copies pointers and not
    // the themes.
    const auto shared = [](Theme theme) { return std::make_shared<const Theme>(std::move(theme)); };
    std::vector<std::pair<std::string, ThemeRef>> looks = {{"Start screen", shared(reserve::start_look(font()))},
                                                           {"Dialogs", shared(reserve::light_look(font()))},
                                                           {"Frames", shared(frames->create(font()))},
                                                           {"What one wants", shared(frames->create(font(), true))},
                                                           {"Menus", shared(frames->for_menus(font()))}};
    // The builders run after this function has returned, so they own copies of what they use. A
    // builder leaves its copies untouched and can therefore be run more than once.
    return {
        {"Ambience", [policy = *ambience, ring = *ring](Margin& into) { into.add<Ambience>(policy, ring).animate(); }},
        {"Earlier looks", [looks](Margin& into) { build_looks(into, looks); }}};
}

}  // namespace samples
