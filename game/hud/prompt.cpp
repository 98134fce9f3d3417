#include "game/hud/prompt.h"

#include <algorithm>

namespace game {

using engine::Vec2;

namespace {

constexpr double news_seconds = 4;
constexpr double above_edge = 116, beside_words = 14, edge = 16;  // logical pixels

}  // namespace

Prompt::Prompt(engine::Ui& ui, const DesignTheme& theme)
    : layer_(ui), button_(layer_.canvas().add<GlassButton>(theme, "", [this] { take(); })) {
    button_.set_visible(false);
}

void Prompt::offer(Offer offer) {
    if (!next_) next_ = std::move(offer);
}

void Prompt::say(std::string news) {
    news_ = std::move(news);
    news_left_ = news_.empty() ? 0 : news_seconds;
}

void Prompt::update(const Moment& now) {
    news_left_ -= now.dt;
    const bool offers = next_.has_value();
    if (offers) shown_ = *std::exchange(next_, std::nullopt);
    const bool turns = now.view().render_angle.has_value();  // then it goes along and doesn't blink
    button_.set_visible(offers && (turns ? button_.visible() : !now.occupied));
    if (!button_.visible()) return;
    if (const std::string_view text = news_left_ > 0 ? news_ : shown_.text; button_.text() != text)
        button_.set_text(std::string(text));
    place();
}

bool Prompt::take() {
    if (!button_.visible()) return false;
    const std::function<void()> take = shown_.take;
    take();
    return true;
}

void Prompt::lay_out(const HudSpace& space) {
    space_ = space;
    layer_.lay_out(space);
    button_.restyle().font_size = space.letters;
}

void Prompt::place() {
    const double width = std::min(std::max(shown_.least_size.x, button_.least_width() + 2 * beside_words),
                                  space_.size.x - 2 * edge),
                 height = std::max(shown_.least_size.y, space_.touch ? space_.finger : 0);
    if (!shown_.over) {
        const double bottom = space_.upright() ? space_.hands_top() - HudSpace::gap
                                               : space_.size.y - space_.safe_area.bottom - above_edge,
                     low = std::max(height, space_.finger);
        return button_.place({(space_.size.x - width) / 2, bottom - low, width, low});
    }
    const double margin = shown_.margin;
    const auto within = [&](double at, double length, double room) {
        return std::clamp(at, margin, std::max(margin, room - margin - length));
    };
    const Vec2 over = *shown_.over / space_.scale;
    button_.place({within(over.x - width / 2, width, space_.size.x), within(over.y - height, height, space_.size.y),
                   width, height});
}

}  // namespace game
