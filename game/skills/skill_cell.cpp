#include "game/skills/skill_cell.h"

#include <fmt/format.h>

#include <cmath>

namespace game {

using engine::Color;
using engine::Painter;
using engine::Rect;

namespace {

constexpr Color dim = {1, 1, 1, 0.35f}, gold = Color::rgb(0xffd75e), choice = Color::rgb(0x6be3d4);
constexpr Color dull_gold = Color::rgb(0xa9682a);
constexpr Color charge_track = Color::rgb(0x2c4638), charge_fill = Color::rgb(0x7cddb0);

}  // namespace

void SkillCell::show(std::optional<engine::Icon> icon, std::string_view key) {
    icon_ = std::move(icon);
    key_ = key;
    redraw();
}

void SkillCell::set_ready(double share) { change(ready_, static_cast<int>(steps * std::clamp(share, 0.0, 1.0))); }

void SkillCell::set_charge(double share) {
    change(charge_, share < 0 ? -1 : static_cast<int>(steps * std::min(share, 1.0)));
}

void SkillCell::set_seconds(double seconds) { change(tenths_, static_cast<int>(std::ceil(10 * seconds))); }

void SkillCell::draw(const Painter& painter) const {
    GlassButton::draw(painter);
    Painter pen = painter;
    const double edge = size().x;
    const engine::Lettering letters = lettering();
    const std::string seconds = tenths_ > 0 ? fmt::format("{:.1f}", tenths_ / 10.0) : "";
    const std::string& words = tenths_ > 0 ? seconds : key_;
    if (icon_) {
        const double middle = words.empty() ? 0.5 : 0.36;
        const Rect area{std::round((edge - icon_->size.x) / 2), std::round(middle * edge - icon_->size.y / 2),
                        icon_->size.x, icon_->size.y};
        const double level = std::round(area.height * (steps - ready_) / steps);
        if (ready_ < steps) pen.region(icon_->texture, icon_->source, area, dim);
        const Rect full{area.x, area.y + level, area.width, area.height - level};
        if (ready_ > 0) pen.clipped(full).region(icon_->texture, icon_->source, area);
    }
    if (!words.empty())
        letters.draw(painter, words, {std::round((edge - letters.width(words)) / 2), 0.86 * edge - letters.ascent()},
                     tenths_ > 0 ? gold : ink());
    if (rim_ > 0) pen.frame({0, 0, edge, edge}, rim_ > 1 ? gold : dull_gold, 3);
    constexpr double dash = 8;
    if (choosable_)
        for (double at = 6; at < edge - 6; at += 2 * dash) {
            const double length = std::min(dash, edge - 6 - at);
            for (const double side : {0.0, edge - 2}) {
                pen.rect({at, side, length, 2}, choice);
                pen.rect({side, at, 2, length}, choice);
            }
        }
    if (charge_ < 0) return;
    const Rect bar{7, edge - 9, edge - 14, 5};
    pen.rect(bar, charge_track);
    pen.rect({bar.x, bar.y, bar.width * charge_ / steps, bar.height}, charge_fill);
}

}  // namespace game
