#include "game/ui/design_theme.h"

#include <charconv>

#include "engine/base/utf8.h"
#include "engine/files/pack.h"

namespace game {

using engine::Color;
using engine::Error;
using engine::Kind;
using engine::Result;

namespace {

constexpr char tokens_file[] = "ports/city-playability-v1/design-tokens-v1.json",
               masters_file[] = "ports/gm-ui-theme-v1/definition-v1.json";
constexpr std::string_view fonts_folder = "ports/synchronization-v1/cyber-ui-v1/fonts/", letters_file = "letters.bin";

constexpr std::pair<const char*, Color Palette::*> tokens[] = {
    {"paper", &Palette::paper},     {"edge", &Palette::edge},           {"inner", &Palette::inner},
    {"ink", &Palette::ink},         {"pinkInk", &Palette::pink_ink},    {"pink", &Palette::pink},
    {"green", &Palette::green},     {"greenInk", &Palette::green_ink},  {"hover", &Palette::hover},
    {"pressed", &Palette::pressed}, {"disabled", &Palette::disabled},   {"disabledText", &Palette::disabled_text},
    {"action", &Palette::action},   {"track", &Palette::track},         {"muted", &Palette::muted},
    {"news", &Palette::news},       {"raised", &Palette::raised},       {"rim", &Palette::rim},
    {"ribbon", &Palette::ribbon},   {"actionInk", &Palette::action_ink}};

// RRGGBB or RRGGBBAA.
Color color_in(const engine::JsonReader& value) {
    const std::string text = value.text();
    std::uint32_t hex = 0;
    const auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), hex, 16);
    if (problem != std::errc() || end != text.data() + text.size() || (text.size() != 6 && text.size() != 8)) {
        value.refuse("a colour is six or eight hexadecimal digits");
        return {};
    }
    return text.size() == 6 ? Color::rgb(hex) : Color::rgb(hex >> 8, float(hex & 255) / 255);
}

// A slim bar in the room that a finger needs.
class SlimBar final : public engine::StyleBox {
public:
    explicit SlimBar(Color color) : color_(color) {}
    void draw(const engine::Painter& painter, const engine::Rect& area) const override {
        const bool upright = area.width < area.height;
        const double spare = std::floor((upright ? area.width : area.height) / 3);
        engine::Painter(painter).rect(upright
                                          ? engine::Rect{area.x + spare, area.y, area.width - 2 * spare, area.height}
                                          : engine::Rect{area.x, area.y + spare, area.width, area.height - 2 * spare},
                                      color_);
    }
    std::shared_ptr<StyleBox> copy() const override { return std::make_shared<SlimBar>(*this); }

private:
    Color color_;
};

constexpr std::pair<Tone, std::string_view> tones[] = {
    {Tone::heading, "heading"}, {Tone::quiet, "quiet"}, {Tone::news, "news"}, {Tone::warning, "warning"}};

Result<std::shared_ptr<engine::Font>> load_font(const engine::Package& package, std::string_view file) {
    Result<engine::Bytes> bytes = package.read(std::string(fonts_folder).append(file));
    if (!bytes) return Error{bytes.error()};
    return engine::Font::load(std::move(*bytes));
}

}  // namespace

void set_tone(engine::Control& words, Tone tone) {
    std::string_view name;
    for (const auto& [known, called] : tones)
        if (known == tone) name = called;
    words.set_mark("tone", std::string(name));
    words.dress();
}

void set_ink(engine::Control& words, engine::Color ink) {
    words.set_mark("own_ink");
    words.restyle().text = ink;
}

void say(engine::Label& line, std::string text, Tone tone) {
    line.set_visible(!text.empty());
    line.set_text(std::move(text));
    set_tone(line, tone);
}

engine::Label& add_words(engine::Control& column, std::string text, Tone tone) {
    auto& words = column.add<engine::Label>(std::move(text));
    words.set_wrap(true);
    set_tone(words, tone);
    return words;
}

Tone tone_of(const engine::Control& words) {
    const std::string_view name = words.mark("tone");
    for (const auto& [known, called] : tones)
        if (called == name) return known;
    return Tone::plain;
}

double whole_pixels(double exact) {
    constexpr double tiny = 1.25;
    return exact < tiny ? 1 : std::max(2.0, std::floor(exact + 0.4));
}

Color DesignTheme::color(Tone tone) const {
    switch (tone) {
        case Tone::heading:
            return palette_.green_ink;
        case Tone::quiet:
            return palette_.muted;
        case Tone::news:
            return palette_.news;
        case Tone::warning:
            return palette_.pink_ink;
        default:
            return palette_.ink;
    }
}

Result<GameFonts> GameFonts::load(const engine::Package& package) {
    const auto text = load_font(package, "BrackenfoldPixelReadable-v2.ttf"),
               title = load_font(package, "PixelifySans.ttf"), small = load_font(package, "BrackenfoldSmall.ttf");
    for (const auto* font : {&text, &title, &small})
        if (!*font) return Error{font->error()};
    (*title)->set_fallback(*text);
    (*small)->set_fallback(*text);
    return GameFonts{*text, *title, *small};
}

engine::Task<> GameFonts::add_letters(const engine::Package& package, engine::Scheduler& scheduler) const {
    while (!text->lacked_letters()) co_await scheduler.next_frame();
    co_await engine::arrival(package, scheduler, std::string(fonts_folder).append(letters_file));
    if (const auto letters = load_font(package, letters_file)) text->set_fallback(*letters);
}

Result<DesignTheme> DesignTheme::load(const engine::Package& package, const engine::Display& display,
                                      engine::Host& host) {
    const auto palette = engine::read_document(package, tokens_file, [](const engine::JsonReader& json) {
        Palette colors;
        for (const auto& [name, color] : tokens) colors.*color = color_in(json["palette"][name]);
        return colors;
    });
    if (!palette) return Error{palette.error()};
    auto fonts = GameFonts::load(package);
    if (!fonts) return Error{fonts.error()};
    return DesignTheme(*palette, std::move(*fonts), display, host);
}

Result<DesignTheme> DesignTheme::for_masters(const engine::Package& package) const {
    const auto palette = engine::read_document(package, masters_file, [&](const engine::JsonReader& json) {
        Palette colors = palette_;
        for (const auto& [name, color] : tokens)
            if (json["gmPalette"].has(name)) colors.*color = color_in(json["gmPalette"][name]);
        return colors;
    });
    if (!palette) return Error{palette.error()};
    return DesignTheme(*palette, fonts_, display_, host_);
}

std::string DesignTheme::key_label(std::string_view name) const {
    const bool letter = name.size() == 1 && name[0] >= 'A' && name[0] <= 'Z';  // all others are called alike
    const std::string printed = letter ? host_.printed_on(engine::key_by_name(name)) : "";
    // Keyboards of other scripts have Latin letters, too, and whoever reads У would look for their Y.
    constexpr char32_t end_of_latin = 0x250;
    std::size_t first = 0;
    const bool readable = engine::next_character(printed, first) < end_of_latin && fonts_.text->has(printed);
    return readable && !printed.empty() ? printed : std::string(name);
}

std::string DesignTheme::walking_keys() const {
    return key_label("W") + key_label("A") + key_label("S") + key_label("D");
}

// 48 points of a finger's world, as the device counts them, in the game's pixels and rounded up to an even number.
double DesignTheme::target_height() const {
    constexpr double least = 48;
    if (!mobile()) return least;
    const engine::Screen& screen = display_.screen();
    const double physical = std::max(1, screen.height);
    const double density = in_browser() ? screen.dots_per_inch / 96 : std::max(1.0, screen.dots_per_inch / 160);
    return std::ceil(least * density * display_.size().y / physical / 2) * 2;
}

// A wide canvas on a small device. The narrow canvas of an upright phone has large pixels of its own, and a tablet,
// whose shorter side measures 600 points or more, has room.
bool DesignTheme::large_print() const {
    const engine::Vec2 size = display_.size();
    return mobile() && size.x > size.y && size.y / points(1) < 600;
}

std::shared_ptr<PixelFrame> DesignTheme::box(Color fill, Color edge, bool panel, bool focus) const {
    const double above = panel ? 8 : 4;  // so that icons fit, which are larger where their pixels are whole ones
    auto frame = std::make_shared<PixelFrame>(engine::Insets{12, above, 12, above});
    frame->fill = fill;
    frame->stroke = edge;
    frame->inner = palette_.inner;
    frame->notch = panel ? 10 : 6;
    frame->inner_width = focus ? 0 : 1;
    frame->outline_only = focus;
    if (panel)
        frame->accents = {palette_.green_ink, palette_.ribbon};  // buttons for fingers are as large as small ones
    return frame;
}

PixelFrame DesignTheme::glass(Color fill, float opacity) const {
    PixelFrame frame;
    frame.fill = fill.faded(opacity);
    frame.stroke = palette_.edge;
    frame.notch = 6;
    frame.inner_width = 0;
    return frame;
}

engine::ThemeRef DesignTheme::create() const {
    const Palette& p = palette_;
    const auto plain = [](Color fill) { return std::make_shared<engine::FlatStyle>(fill); };
    const auto button = [&](Color fill) {
        const auto frame = box(fill, p.edge);
        frame->inner = p.rim;
        return frame;
    };
    auto theme = std::make_shared<engine::Theme>();

    engine::Look& every = theme->every;
    every.font = fonts_.text;
    every.font_size = body_font();
    every.text = every.text_hover = every.text_pressed = every.text_focus = p.ink;
    every.text_disabled = p.disabled_text;
    every.outline = p.edge;
    every.placeholder = p.muted;
    every.caret = p.green_ink;
    every.selection = p.pressed;
    every.normal = button(p.raised);
    every.hover = button(p.hover);
    every.pressed = button(p.pressed);
    every.disabled = box(p.disabled, p.edge);
    every.focus = box({0, 0, 0, 0}, p.pink_ink, false, true);
    every.panel = box(p.paper, p.edge, true);
    every.track = plain(p.track);
    every.fill = every.fill_hover = plain(p.green_ink);
    every.selected = plain(p.pressed);
    every.gap = std::round(points(8));

    const double target = target_height();
    for (const Kind kind : {Kind::button, Kind::line_edit, Kind::text_edit, Kind::slider})
        (*theme)[kind].least_height = target;
    if (display_.size().x >= points(340)) (*theme)[Kind::button].font = fonts_.title;  // which is wider
    (*theme)[Kind::line_edit].normal = (*theme)[Kind::line_edit].hover = box(p.edge, p.edge);
    const auto page = box(p.edge, p.edge);
    page->margins = {12, 8, 12, 8};
    (*theme)[Kind::text_edit].normal = (*theme)[Kind::text_edit].hover = page;
    (*theme)[Kind::slider].normal = (*theme)[Kind::slider].hover = box(p.ink, p.edge);
    (*theme)[Kind::tab].normal = box(p.paper, p.edge);
    const auto chosen = box(p.pressed, p.edge);
    chosen->inner = p.green_ink;
    (*theme)[Kind::tab].pressed = chosen;
    const auto menu = box(p.edge, p.edge);
    menu->inner = p.green_ink;
    menu->margins = {12, 8, 12, 8};
    (*theme)[Kind::menu].panel = menu;
    (*theme)[Kind::separator].fill = plain(p.inner);
    (*theme)[Kind::separator].thickness = 2;
    (*theme)[mobile() ? Kind::button : Kind::dialog_button].least_width = target;
    (*theme)[Kind::dialog].gap = 12;
    (*theme)[Kind::menu].least_row = target;
    if (mobile()) (*theme)[Kind::list].least_row = target;
    (*theme)[Kind::scroll_bar].thickness = mobile() ? target / 2 : 14;
    (*theme)[Kind::scroll_bar].least_grip = 48;
    if (mobile()) {
        (*theme)[Kind::scroll_bar].track = std::make_shared<SlimBar>(p.track);
        (*theme)[Kind::scroll_bar].fill = std::make_shared<SlimBar>(p.green_ink);
    }

    engine::Look& slider = (*theme)[Kind::slider];
    slider.normal = plain(p.ink);
    slider.hover = plain(p.green_ink);
    slider.fill = plain(p.green);
    slider.thickness = std::round(points(8));

    engine::Look& progress = (*theme)[Kind::progress];
    progress.track = box(p.track, p.edge);
    progress.fill = box(p.green, p.green_ink);
    progress.thickness = 28;
    return theme;
}

}  // namespace game
