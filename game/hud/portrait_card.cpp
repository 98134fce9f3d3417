#include "game/hud/portrait_card.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/ui/ui.h"
#include "game/hud/medallion.h"

namespace game {

using engine::Align;
using engine::Color;
using engine::Painter;
using engine::Rect;
using engine::Vec2;

namespace {

constexpr double art_pixel = 2, print = 16;
constexpr double pane_top = 114;  // of the ground behind the numbers
constexpr char stamina_help[] =
    "Stamina · Strike 5–10 · Kick 10 · Jump 12 · Dodge 28. Regains 22/s after 0.65s without spending. Walking and "
    "running are free.";

// `scale`: of the control in the view.
engine::Lettering letters(const engine::FontRef& font, double scale) {
    return {.font = font, .size = print, .outline = {}, .outline_width = 0, .scale = scale};
}

void write(Painter& painter, const engine::FontRef& font, double scale, std::string_view text, double x,
           double baseline, Color color, Align align = Align::start) {
    const double width = letters(font, scale).width(text);
    const double left = align == Align::start ? x : align == Align::center ? x - std::floor(width / 4) * 2 : x - width;
    painter.text(font, print, text, {left, baseline}, color);
}

}  // namespace

PortraitCard::PortraitCard(const PortraitPolicy& policy, const GameFonts& fonts, std::shared_ptr<Wardrobe> wardrobe)
    : policy_(policy), font_(fonts.small), figure_(std::move(wardrobe)) {
    pane_.fill = policy.palette.fill.faded(0.76f);
    pane_.stroke = policy.palette.edge;
    pane_.inner_width = 0;
    pane_.notch = 6;
    plaque_ = pane_;
    plaque_.fill = policy.palette.fill;
    plaque_.notch = 4;
    show(vitals_);
}

void PortraitCard::animate_figure(double dt, const Loadout& worn, bool lies) {
    (void)figure_.wear(worn);
    if (figure_.advance(dt, lies)) redraw();
}

void PortraitCard::show(const Vitals& vitals) {
    if (!ring_ || vitals.hp != vitals_.hp || vitals.mp != vitals_.mp) {
        engine::Image picture = draw_medallion(policy_, vitals.hp.ratio(), vitals.mp.ratio());
        if (ring_)
            ring_->replace(std::move(picture));
        else
            ring_ = std::make_shared<engine::Texture>(std::move(picture));
    }
    vitals_ = vitals;
    told_.clear();
    fmt::format_to(std::back_inserter(told_), "Lv {} · HP {} · MP {} · XP {}", vitals.level,
                   label(vitals.hp, policy_.largest_number), label(vitals.mp, policy_.largest_number),
                   vitals.experience);
    redraw();
}

void PortraitCard::draw(const Painter& ground) const {
    Painter painter = ground;
    const PortraitPolicy::Palette& colors = policy_.palette;
    pane_.draw(painter, {0, pane_top, policy_.size.x, policy_.size.y - pane_top});
    if (ring_) {
        const Vec2 size = Vec2(ring_->width(), ring_->height()) * art_pixel, corner = policy_.ring.center - size / 2;
        painter.picture(ring_, {corner.x, corner.y, size.x, size.y});
    }
    draw_bust(painter);

    const double middle = policy_.ring.center.x, width = policy_.size.x, scale = global_scale();
    const std::string level = fmt::format("Lv {}", vitals_.level);
    const double plaque = letters(font_, scale).width(level) + 12;
    plaque_.draw(painter, {middle - std::floor(plaque / 4) * 2, 0, plaque, 20});
    write(painter, font_, scale, level, middle, 15, colors.text, Align::center);
    write(painter, font_, scale, "HP " + label(vitals_.hp, policy_.largest_number), 8, 131, colors.hp_text);
    write(painter, font_, scale, "MP " + label(vitals_.mp, policy_.largest_number), width - 6, 131, colors.mp_text,
          Align::end);
    painter.rect({16, 142, 6, 6}, vitals_.online ? colors.online : colors.warning);
    write(painter, font_, scale, "DAVOZ", middle + 4, 151, colors.text, Align::center);
    write(painter, font_, scale, fmt::format("XP {}", vitals_.experience), middle, 165, colors.muted, Align::center);
}

// Head and shoulders in a round window, row by row.
void PortraitCard::draw_bust(Painter& painter) const {
    const FigurePicture* picture = figure_.picture();
    if (!picture) return;
    const PortraitPolicy::Preview& window = policy_.preview;
    Rect shown = figure_.bounds();
    shown.height *= window.waist;
    if (shown.empty()) return;
    // Each of its pixels is a whole number of the screen's; the window hides what is too much then.
    const double fitting = (window.radius - window.inset) * 2 / std::max(shown.width, shown.height),
                 pixels = global_scale() * ui()->view().physical_per_logical,
                 scale = std::max(1.0, std::round(fitting * pixels)) / pixels;
    const Vec2 foot = window.center - shown.center() * scale;
    for (int row = 0; row < picture->texture->height(); ++row) {
        const double height = row - picture->pivot.y, top = foot.y + height * scale;
        const double off = top + scale / 2 - window.center.y;
        if (height >= shown.bottom() || std::abs(off) >= window.radius) continue;
        const double half = std::sqrt(window.radius * window.radius - off * off);
        const auto column = [&](double x) { return std::round((x - foot.x) / scale + picture->pivot.x); };
        const double from = std::max(0.0, column(window.center.x - half)),
                     to = std::min(double(picture->texture->width()), column(window.center.x + half));
        if (from < to)
            painter.region(picture->texture, {from, double(row), to - from, 1},
                           {foot.x + (from - picture->pivot.x) * scale, top, (to - from) * scale, scale});
    }
}

StaminaBar::StaminaBar(const PortraitPolicy& policy, const GameFonts& fonts) : policy_(policy), font_(fonts.small) {
    set_pointer_use(engine::PointerUse::pass);
    set_tooltip(stamina_help);
}

void StaminaBar::show(const Metric& stamina) {
    if (std::exchange(stamina_, stamina) != stamina) redraw();
}

void StaminaBar::draw(const Painter& ground) const {
    Painter painter = ground;
    const PortraitPolicy::Palette& colors = policy_.palette;
    const double scale = global_scale(), low = 0.25, ratio = stamina_.ratio();
    const Rect track{8, 1, size().x - 16, 8};
    painter.rect(track.grown(2), colors.edge);
    painter.rect(track, colors.track);
    painter.rect({track.x, track.y, std::round(track.width * ratio), track.height},
                 ratio > low ? colors.stamina : colors.low);
    const std::string words =
        stamina_.known ? fmt::format("ST {:.0f} / {:.0f}", std::ceil(stamina_.now), std::trunc(stamina_.most)) : "ST —";
    write(painter, font_, scale, words, size().x / 2, 21, colors.muted, Align::center);
}

}  // namespace game
