#pragma once
// The game's look, made of the shipped design tokens: colours, frames, fonts, and sizes that fit the device. What
// depends on the device is asked anew each time; a theme keeps the values of its creation.
#include "engine/app/services.h"
#include "engine/ui/label.h"
#include "game/ui/pixel_frame.h"

namespace game {

struct Palette {
    engine::Color paper, edge, inner, ink, pink_ink, pink, green, green_ink, hover, pressed, disabled, disabled_text,
        action, track, muted, news,
        raised,      // buttons, which stand out from the paper; fields are let into it
        rim,         // of buttons
        action_ink,  // words on what is called for
        ribbon;      // the second mark at the head of a panel
};

// How words are meant; their colour follows.
enum class Tone : std::uint8_t { plain, heading, quiet, news, warning };
void set_tone(engine::Control& words, Tone tone);
engine::Label& add_words(engine::Control& column, std::string text,
                         Tone tone = Tone::plain);  // as many lines as needed
Tone tone_of(const engine::Control& words);
void set_ink(engine::Control& words, engine::Color ink);     // a colour of their own, such as that of a rarity
void say(engine::Label& line, std::string text, Tone tone);  // a line without words takes no room

// How many pixels of the screen are drawn for one, where that would be so many. Rather too few, or words are cut off;
// but letters that one reads need two, in all but a tiny window.
double whole_pixels(double exact);

struct GameFonts {
    std::shared_ptr<engine::Font> text;  // everything that is read
    engine::FontRef title;               // bold: headings and buttons
    engine::FontRef small;               // low capitals: numbers beside bars, keys under icons

    static engine::Result<GameFonts> load(const engine::Package& package);
    // Ends when a letter was missing and others have come: those that few need are in a file of their own.
    engine::Task<> add_letters(const engine::Package& package, engine::Scheduler& scheduler) const;
};

class DesignTheme {
public:
    static engine::Result<DesignTheme> load(const engine::Package& package, const engine::Display& display,
                                            engine::Host& host);
    // The same in a game master's colours, so that nobody takes one's dialogs for the other's.
    engine::Result<DesignTheme> for_masters(const engine::Package& package) const;

    bool mobile() const { return display_.screen().touch; }  // fingers are the main way of pointing
    bool in_browser() const { return host_.page() != nullptr; }
    double target_height() const;  // the least that a finger meets, in logical pixels
    double points(double length) const { return length * target_height() / 48; }  // a finger's world has 48 to a target
    // Letters and icons of a window are drawn in these, as the glass over the world is.
    double pixel() const { return whole_pixels(2 * display_.scale()) / display_.scale(); }
    double body_font() const { return large_print() ? 26 : mobile() ? points(14) : 8 * pixel(); }
    double small_font() const { return large_print() ? 22 : mobile() ? points(12) : 14; }

    // What the player reads on the key that an American keyboard calls so. Keys are bound by their place: whoever names
    // one to the player asks here, and again when the display has changed.
    std::string key_label(std::string_view name) const;
    std::string walking_keys() const;  // "WASD"

    const Palette& palette() const { return palette_; }
    engine::Color color(Tone tone) const;
    const GameFonts& fonts() const { return fonts_; }

    std::shared_ptr<PixelFrame> box(engine::Color fill, engine::Color edge, bool panel = false,
                                    bool focus = false) const;
    PixelFrame glass(engine::Color fill, float opacity = 0.66f) const;  // over the world, which shines through
    engine::ThemeRef create() const;

private:
    DesignTheme(Palette palette, GameFonts fonts, const engine::Display& display, engine::Host& host)
        : palette_(palette), fonts_(std::move(fonts)), display_(display), host_(host) {}
    bool large_print() const;

    Palette palette_;
    GameFonts fonts_;
    const engine::Display& display_;
    engine::Host& host_;
};

}  // namespace game
