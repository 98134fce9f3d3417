#include "game/king/king_banner.h"

#include <fmt/format.h>

#include <cmath>

namespace game {

using engine::Lettering;
using engine::Rect;

namespace {

constexpr double edge = 16;
constexpr double inset = 6, beside_crown = 68, bar = 6, gap = 4;

}  // namespace

class KingBanner::Pane final : public engine::Control {
public:
    explicit Pane(const Interface& interface) : interface_(interface) {}

    void show(const KingState::Boss& boss, std::string advice) {
        health_ = fmt::format("KING SLIME · {} / {} HP", boss.health, boss.max_health);
        advice_ = std::move(advice);
        share_ = std::clamp(double(boss.health) / std::max(1, boss.max_health), 0.0, 1.0);
        told_ = health_ + "\n" + advice_;
        redraw();
    }
    void set_print(double size) {
        print_ = size;
        redraw();
    }
    double height() const { return 2 * (inset + line() + gap) + bar; }
    std::string_view text() const override { return told_; }

protected:
    void draw(const engine::Painter& painter) const override {
        const DesignTheme& theme = interface_.theme;
        const Palette& colors = theme.palette();
        theme.glass(colors.paper, 0.78f).draw(painter, {0, 0, size().x, size().y});
        engine::Painter pen = painter;
        if (const auto crown = interface_.icons.texture("crown", 24, 2, interface_.display.scale()))
            pen.region(crown->texture, crown->source,
                       {10, std::round((size().y - crown->size.y) / 2), crown->size.x, crown->size.y});
        const Rect track{beside_crown, inset + line() + gap, size().x - beside_crown - edge, bar};
        pen.rect(track.grown(2), colors.edge);
        pen.rect(track, colors.raised);
        pen.rect({track.x, track.y, std::round(track.width * share_), track.height}, colors.ribbon);
        const auto write = [&](const engine::FontRef& font, const std::string& words, double y, engine::Color ink) {
            const Lettering letters{font, print_, {}, 0, global_scale()};
            letters.draw(painter, words, {std::round(track.center().x - letters.width(words) / 2), y}, ink);
        };
        write(theme.fonts().title, health_, inset, colors.ink);
        write(theme.fonts().text, advice_, track.bottom() + gap, colors.news);
    }

private:
    double line() const { return std::ceil(Lettering{interface_.theme.fonts().text, print_}.line_height()); }

    const Interface& interface_;
    std::string health_, advice_, told_;
    double share_ = 0, print_ = 18;
};

KingBanner::KingBanner(engine::Ui& ui, const Interface& interface)
    : layer_(ui), pane_(layer_.canvas().add<Pane>(interface)) {
    pane_.set_pointer_use(engine::PointerUse::ignore);
    hide();
}

void KingBanner::show(const KingState::Boss& boss, std::string advice) {
    pane_.show(boss, std::move(advice));
    pane_.set_visible(true);
}

void KingBanner::hide() { pane_.set_visible(false); }

void KingBanner::lay_out(const HudSpace& space) {
    layer_.lay_out(space);
    pane_.set_print(space.letters);
    const Rect free = space.middle();
    const double width = std::min(HudSpace::widest_banner, free.width),
                 left = std::clamp((space.size.x - width) / 2, free.x, free.right() - width);
    pane_.place({std::round(left), free.y, width, pane_.height()});
}

}  // namespace game
