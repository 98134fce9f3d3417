#include "game/hud/progress_banner.h"

namespace game {
namespace {

constexpr double lower = 6, between = 8;

}  // namespace

ProgressBanner::ProgressBanner(engine::Ui& ui, const Interface& interface)
    : layer_(ui),
      lines_(layer_.canvas().add<engine::Column>(between)),
      progress_(lines_.add<engine::Label>()),
      company_(lines_.add<engine::Label>()) {
    const Palette& colors = interface.theme.palette();
    for (engine::Label* line : {&progress_, &company_}) {
        line->set_text_align(engine::Align::center);
        line->set_pointer_use(engine::PointerUse::ignore);
        line->set_wrap(true);
        line->restyle().outline = colors.paper;
        line->restyle().outline_width = 2;
    }
    set_tone(company_, Tone::heading);
    hide();
}

void ProgressBanner::show(std::string progress, std::string company) {
    progress_.set_text(std::move(progress));
    company_.set_text(std::move(company));
    lines_.set_visible(true);
}

void ProgressBanner::hide() { lines_.set_visible(false); }

void ProgressBanner::lay_out(const HudSpace& space) {
    layer_.lay_out(space);
    lines_.place(space.middle().moved({0, lower}));
    for (engine::Label* line : {&progress_, &company_}) line->restyle().font_size = space.letters;
}

}  // namespace game
