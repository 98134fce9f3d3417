/*
 * Builds whole themes out of colours and box styles. Each begins with the engine's plain theme,
 * fills the part that kinds of control share through dress, and then overrides single kinds. Two
 * looks have their colours written here; the third reads colours and measures from a JSON document
 * in load, makes its frames with box, and lays its menu theme on top of what create returns.
 */
#include "extras/reserve/earlier_looks.h"

namespace reserve {

using engine::Color;
using engine::Kind;
using engine::Look;
using engine::StyleRef;
using engine::Theme;

namespace {

constexpr Color clear = Color::rgb(0, 0);

// Goes the given part of the way to white and leaves alpha alone: a channel of 0.5 by 0.18 becomes
// 0.5 + 0.5 * 0.18 = 0.59. Keep `by` within 0 and 1, or channels leave that range.
constexpr Color lighter(Color c, float by) {
    return {c.r + (1 - c.r) * by, c.g + (1 - c.g) * by, c.b + (1 - c.b) * by, c.a};
}
// The same towards black: 0.5 by 0.2 becomes 0.4.
constexpr Color darker(Color c, float by) { return {c.r * (1 - by), c.g * (1 - by), c.b * (1 - by), c.a}; }

// Words, and the ground below them: as it is, under the pointer, held down, and out of use.
struct States {
    // The place in the array is the state, and dress relies on that order. Two entries swapped
    // still compile, but show a control in the wrong state.
    Color words[4];
    StyleRef grounds[4], focus;
};

// Touches words, grounds and focus only, so the font size, placeholder and caret that callers set
// before it stay as they are.
void dress(Look& look, const States& states) {
    look.text = states.words[0], look.text_hover = states.words[1];
    look.text_pressed = states.words[2], look.text_disabled = states.words[3];
    look.normal = states.grounds[0], look.hover = states.grounds[1];
    look.pressed = states.grounds[2], look.disabled = states.grounds[3];
    look.focus = states.focus;
}

// Gives a new style at each call, with a border 1 wide and square corners unless a radius is
// given.
StyleRef flat(std::uint32_t fill, std::uint32_t border, engine::Insets margins, double radius = 0) {
    auto style = std::make_shared<engine::FlatStyle>(Color::rgb(fill), margins);
    style->border = Color::rgb(border);
    style->border_width = 1;
    style->radius = radius;
    return style;
}

// For focus: the fill is clear so that the ground of the current state still shows inside the
// line.
StyleRef outline(std::uint32_t border, double width, double radius = 0) {
    auto style = std::make_shared<engine::FlatStyle>(clear);
    style->border = Color::rgb(border);
    style->border_width = width;
    style->radius = radius;
    return style;
}

}  // namespace

Theme start_look(engine::FontRef font) {
    const auto box = [](std::uint32_t fill, std::uint32_t border) { return flat(fill, border, {12, 12, 12, 12}); };
    Theme theme = engine::plain_theme(std::move(font));
    theme.every.font_size = 20;
    theme.every.placeholder = Color::rgb(0x8492b2);
    dress(theme.every,
          {{Color::rgb(0xecf2ff), Color::rgb(0xffffff), Color::rgb(0x78f3c0), Color::rgb(0x657490)},
           {box(0x111c39, 0x43557a), box(0x193450, 0x78f3c0), box(0x213850, 0xb4a0ff), box(0x12192c, 0x27334b)},
           outline(0x78f3c0, 2)});
    theme[Kind::line_edit].normal = theme[Kind::line_edit].hover = nullptr;  // like buttons
    return theme;
}

Theme light_look(engine::FontRef font) {
    // The defaults are the quiet border and the usual round corner, so the calls below name only
    // what departs from them.
    const auto box = [](std::uint32_t fill, std::uint32_t border = 0xd8dee5, double radius = 10) {
        return flat(fill, border, {12, 8, 12, 8}, radius);
    };
    Theme theme = engine::plain_theme(std::move(font));
    theme.every.font_size = 16;
    theme.every.placeholder = Color::rgb(0x778894);
    theme.every.caret = Color::rgb(0x253442);
    dress(theme.every, {{Color::rgb(0x253442), Color::rgb(0x152c3c), Color::rgb(0x152c3c), Color::rgb(0xa0abb6)},
                        {box(0xffffff), box(0xedf4f6, 0x9fb6c2), box(0xdcebef, 0x8aa6b5), box(0xf4f6f8, 0xe4e8ed)},
                        outline(0x4090b0, 1, 10)});
    theme.every.panel = box(0xfcfdfe);
    theme[Kind::line_edit].normal = theme[Kind::line_edit].hover = nullptr;  // like buttons
    // Tracks and fills get a border of their own colour, so no edge stands out, and a radius of 4
    // instead of 10 for their thin shape.
    theme[Kind::progress].track = box(0xe5ebee, 0xe5ebee, 4);
    theme[Kind::progress].fill = box(0x6b94a3, 0x6b94a3, 4);
    theme[Kind::slider].track = box(0xeef2f4, 0xeef2f4, 4);
    theme[Kind::slider].fill = box(0xdae5e9, 0xdae5e9, 4);
    return theme;
}

engine::Result<FrameLook> FrameLook::load(const engine::Package& package) {
    return read_document(package, "ports/pixel-ui-frame-v1/definition-v3.json", [](const engine::JsonReader& read) {
        const engine::JsonReader palette = read["palette"], frame = read["frame"], control = read["control"];
        // Colours are filled in by position, so this order has to remain that of Colors in the
        // header; a new colour goes to the same place in both.
        return FrameLook{.colors = {palette["fill"].color(), palette["mint"].color(), palette["inner"].color(),
                                    palette["text"].color(), palette["hover"].color(), palette["pressed"].color(),
                                    palette["violet"].color(), palette["primary"].color(),
                                    palette["primaryText"].color(), palette["muted"].color()},
                         .panel_notch = frame["notch"].number(),
                         .notch = control["notch"].number(),
                         .outer_width = frame["outerWidth"].number(),
                         .inner_width = frame["innerWidth"].number(),
                         .inner_inset = frame["innerInset"].number(),
                         .margin = control["margin"].number(),
                         .vertical_margin = control["verticalMargin"].number(),
                         .font_size = control["fontSize"].number()};
    });
}

std::shared_ptr<game::PixelFrame> FrameLook::box(Color fill, Color edge, bool panel, bool focus) const {
    // A panel has one margin on its four sides, while a control takes a separate one above and
    // below.
    const double along = panel ? margin : vertical_margin;
    auto frame = std::make_shared<game::PixelFrame>(engine::Insets{margin, along, margin, along});
    frame->fill = fill, frame->stroke = edge, frame->inner = colors.inner;
    frame->notch = panel ? panel_notch : notch;
    // A focus frame has no inner line and is outline only, because it marks a control that already
    // has a frame.
    frame->outer_width = outer_width, frame->inner_width = focus ? 0 : inner_width, frame->inner_inset = inner_inset;
    frame->outline_only = focus;
    return frame;
}

Theme FrameLook::create(engine::FontRef font, bool primary) const {
    constexpr Color bright = Color::rgb(0xffffff), out_of_use = Color::rgb(0x758693);
    Theme theme = engine::plain_theme(std::move(font));
    theme.every.font_size = font_size;
    theme.every.placeholder = colors.muted;
    theme.every.caret = colors.mint;
    theme.every.selection = Color::rgb(0x3a4966);
    theme.every.panel = box(colors.fill, colors.mint, true);
    theme[Kind::line_edit].normal = theme[Kind::line_edit].hover = nullptr;  // like buttons
    // Has a name because primary buttons borrow its ground for disabled and its focus frame
    // further down.
    const States plain{{colors.text, bright, colors.mint, out_of_use},
                       {box(colors.fill, colors.mint), box(colors.hover, Color::rgb(0xa5f1cb)),
                        box(colors.pressed, colors.violet), box(Color::rgb(0x101b2d), Color::rgb(0x3d635e))},
                       box(clear, colors.violet, false, true)};
    dress(theme.every, plain);
    // Goes to the button kind alone, so a primary theme differs from a plain one in its buttons
    // and nowhere else.
    if (primary)
        dress(theme[Kind::button],
              {{colors.primary_text, colors.primary_text, colors.primary_text, out_of_use},
               {box(colors.primary, Color::rgb(0xa5f1cb)), box(Color::rgb(0x82e9bb), Color::rgb(0xd4ffe8)),
                box(Color::rgb(0x39a67d), colors.violet), plain.grounds[3]},
               plain.focus});
    return theme;
}

Theme FrameLook::for_menus(engine::FontRef font) const {
    // `primary` stays false here, so buttons begin with the plain states and only two of their
    // grounds are replaced below.
    Theme theme = create(std::move(font));
    theme[Kind::button].hover = box(colors.hover, lighter(colors.mint, 0.18f));
    theme[Kind::button].disabled = box(darker(colors.fill, 0.2f), colors.inner);
    // Rows grow with the words: a font size of 16 gives at least 28.
    theme[Kind::menu].least_row = font_size + 12;
    // One box is made and shared by the chosen row of lists and menus and by the pressed tab, so
    // the three look alike.
    theme[Kind::list].selected = theme[Kind::menu].selected = theme[Kind::tab].pressed = box(colors.hover, colors.mint);
    // A tab under the pointer keeps its normal ground; only being pressed or disabled changes it.
    theme[Kind::tab].normal = theme[Kind::tab].hover = box(colors.fill, colors.mint);
    theme[Kind::tab].disabled = box(colors.fill, colors.inner);
    theme[Kind::tab].text_pressed = theme[Kind::tab].text_hover = colors.text;
    return theme;
}

}  // namespace reserve
