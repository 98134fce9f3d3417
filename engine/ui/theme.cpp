#include "engine/ui/theme.h"

namespace engine {
namespace {

// The outline of a box with cut corners, clockwise. A few steps make the corner round.
std::vector<Vec2> rounded(const Rect& box, double radius) {
    constexpr int steps = 4;
    std::vector<Vec2> points;
    const Vec2 centers[] = {{box.right() - radius, box.y + radius},
                            {box.right() - radius, box.bottom() - radius},
                            {box.x + radius, box.bottom() - radius},
                            {box.x + radius, box.y + radius}};
    for (int corner = 0; corner < 4; ++corner)
        for (int step = 0; step <= steps; ++step) {
            const double angle = (corner - 1 + double(step) / steps) * pi / 2;
            points.push_back(centers[corner] + Vec2{std::cos(angle), std::sin(angle)} * radius);
        }
    return points;
}

}  // namespace

Kind relative(Kind kind) {
    switch (kind) {
        case Kind::toggle:
        case Kind::drop_down:
        case Kind::dialog_button:
        case Kind::tab:
            return Kind::button;
        case Kind::text_edit:
            return Kind::line_edit;
        case Kind::document:
            return Kind::label;
        case Kind::dialog:
        case Kind::menu:
        case Kind::tooltip:
            return Kind::panel;
        default:
            return Kind::plain;
    }
}

void FlatStyle::draw(const Painter& painter, const Rect& area) const {
    if (area.empty()) return;
    Painter pen = painter;
    const double cut = std::min({radius, area.width / 2, area.height / 2});
    if (cut <= 0) {
        if (fill.a > 0) pen.rect(area, fill);
        if (border_width > 0) pen.frame(area, border, border_width);
        return;
    }
    if (border_width > 0 && fill.a >= 1) {  // two solid shapes have no seam between them
        pen.polygon(rounded(area, cut), border);
        const Rect inside = area.grown(-border_width);
        if (!inside.empty()) pen.polygon(rounded(inside, std::max(0.0, cut - border_width)), fill);
        return;
    }
    if (fill.a > 0) pen.polygon(rounded(area, cut), fill);
    if (border_width > 0) pen.polyline(rounded(area.grown(-border_width / 2), cut), border, border_width, true);
}

Theme plain_theme(FontRef font) {
    constexpr Color paper = Color::rgb(0x23283a), raised = Color::rgb(0x30374f), lit = Color::rgb(0x3f4968),
                    sunken = Color::rgb(0x181c29), line = Color::rgb(0x59658a), ink = Color::rgb(0xf2f0ea),
                    soft = Color::rgb(0x98a0b8), accent = Color::rgb(0x7fc8d8), clear = Color::rgb(0, 0);
    auto box = [](Color fill, Color border, Insets margins = {10, 6, 10, 6}) {
        auto style = std::make_shared<FlatStyle>(fill, margins);
        style->border = border;
        style->border_width = 2;
        style->radius = 4;
        return style;
    };

    Theme theme;
    Look& every = theme.every;
    every.font = std::move(font);
    every.font_size = 16;
    every.text = every.text_hover = every.text_pressed = every.text_focus = ink;
    every.text_disabled = every.placeholder = soft;
    every.outline = sunken;
    every.caret = accent;
    every.selection = Color::rgb(0x3d6c86);
    every.normal = box(raised, line);
    every.hover = box(lit, line);
    every.pressed = box(sunken, accent);
    every.disabled = box(paper, raised);
    every.focus = box(clear, accent);
    every.panel = box(paper, line, {14, 12, 14, 12});
    every.track = std::make_shared<FlatStyle>(sunken);
    every.fill = std::make_shared<FlatStyle>(line);
    every.fill_hover = std::make_shared<FlatStyle>(accent);
    every.selected = std::make_shared<FlatStyle>(lit);
    every.gap = 8;
    every.thickness = 10;
    every.least_grip = 32;

    for (Kind kind : {Kind::button, Kind::line_edit, Kind::slider}) theme[kind].least_height = 36;
    theme[Kind::dialog_button].least_width = 90;
    theme[Kind::line_edit].normal = theme[Kind::line_edit].hover = box(sunken, line);
    theme[Kind::progress].fill = std::make_shared<FlatStyle>(Color::rgb(0x4f9a8c));
    theme[Kind::progress].thickness = 24;
    theme[Kind::separator].thickness = 2;
    theme[Kind::tooltip].panel = box(sunken, line, {8, 4, 8, 4});
    return theme;
}

}  // namespace engine
