#include <fmt/format.h>

#include <charconv>

#include "art/core/palette.h"
#include "art/interface/interface.h"
#include "art/interface/rules.h"

namespace art {
namespace {

constexpr const char* frame_file = "ports/pixel-ui-frame-v1/definition-v3.json";
constexpr const char* token_file = "ports/city-playability-v1/design-tokens-v1.json";

std::uint32_t colour(const engine::JsonReader& value) {
    const std::string text = value.text();
    std::uint32_t hex = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), hex, 16);
    if (text.size() != 6 || end != text.data() + 6) value.refuse("is not a colour");
    for (const auto& ramp : palette)
        for (const std::uint32_t tone : ramp)
            if (tone == hex) return hex;
    value.refuse("is no tone of the palette");
    return hex;
}

// How well one colour stands out from another, from 1 to 21, as eyes see it.
double contrast(std::uint32_t a, std::uint32_t b) {
    const auto light = [](std::uint32_t c) {
        double sum = 0.05;
        for (auto [shift, weight] : {std::pair{16, 0.2126}, {8, 0.7152}, {0, 0.0722}}) {
            const double v = (c >> shift & 255) / 255.0;
            sum += weight * (v <= 0.04045 ? v / 12.92 : std::pow((v + 0.055) / 1.055, 2.4));
        }
        return sum;
    };
    return std::max(light(a), light(b)) / std::min(light(a), light(b));
}

void expect_readable(const engine::JsonReader& colours, std::string_view words,
                     std::initializer_list<const char*> grounds) {
    for (const char* ground : grounds)
        if (contrast(colour(colours[words]), colour(colours[ground])) < 4.5)
            colours[words].refuse(fmt::format("is hard to read on {}", ground));
}

void check_tokens(const engine::JsonReader& file) {
    const engine::JsonReader colours = file["palette"];
    for (const char* name : {"inner", "pink", "green", "track", "disabledText"}) colour(colours[name]);
    expect_readable(colours, "ink", {"paper", "edge", "raised", "hover", "pressed", "disabled"});
    expect_readable(colours, "actionInk", {"action", "greenInk"});
    for (const char* words : {"pinkInk", "greenInk", "muted"}) expect_readable(colours, words, {"paper"});
}

void check_frames(const engine::JsonReader& file) {
    const engine::JsonReader colours = file["palette"];
    colour(colours["inner"]);
    expect_readable(colours, "text", {"fill", "hover", "pressed"});
    for (const char* words : {"mint", "violet", "muted"}) expect_readable(colours, words, {"fill"});
    expect_readable(colours, "primaryText", {"primary"});

    const engine::JsonReader control = file["control"], layout = file["layout"], audio = file["audio"];
    if (control["iconInset"].number() + control["iconSize"].number() >= control["textInset"].number())
        control["textInset"].refuse("puts words over the icon");
    // On a narrow phone both buttons stand side by side.
    const double row = audio["x"].number() + audio["compactMusicWidth"].number() + audio["gap"].number() +
                       audio["compactSfxWidth"].number();
    if (row > 390) audio["compactSfxWidth"].refuse("does not fit beside the music button");
    if (layout["width"].number() + 2 * layout["bannerOverhang"].number() > 1280) layout["width"].refuse("is too wide");
}

}  // namespace

void bake_frames(Tray& tray) {
    checked(tray, token_file, check_tokens);
    checked(tray, frame_file, check_frames);
}

}  // namespace art
