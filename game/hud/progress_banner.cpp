#include "game/hud/progress_banner.h"

#include <algorithm>

namespace game {
namespace {

constexpr double top = 28, height = 64;
constexpr double beside = 560;  // what portrait and map take of the width
constexpr double least_width = 200, edge = 16;

}  // namespace

ProgressBanner::ProgressBanner(engine::Ui& ui, const Interface& interface)
    : layer_(ui), progress_(layer_.canvas().add<engine::Label>()), company_(layer_.canvas().add<engine::Label>()) {
    const Palette& colors = interface.theme.palette();
    for (engine::Label* line : {&progress_, &company_}) {
        line->set_text_align(engine::Align::center);
        line->set_pointer_use(engine::PointerUse::ignore);
        line->set_clipping(true);
        line->restyle().outline = colors.paper;
        line->restyle().outline_width = 2;
    }
    set_tone(company_, Tone::heading);
    hide();
}

void ProgressBanner::show(std::string progress, std::string company) {
    progress_.set_text(std::move(progress));
    company_.set_text(std::move(company));
    progress_.set_visible(true);
    company_.set_visible(true);
}

void ProgressBanner::hide() {
    progress_.set_visible(false);
    company_.set_visible(false);
}

void ProgressBanner::lay_out(const HudSpace& space) {
    layer_.lay_out(space);
    const double width = space.upright() ? space.size.x - 2 * edge : std::max(least_width, space.size.x - beside);
    const double x = (space.size.x - width) / 2,
                 y = space.upright() ? space.quick().bag.bottom() + HudSpace::gap  // no room between them
                                     : space.safe_area.top + top;
    progress_.place({x, y, width, height / 2});
    company_.place({x, y + height / 2, width, height / 2});
    for (engine::Label* line : {&progress_, &company_}) line->restyle().font_size = space.letters;
}

}  // namespace game
