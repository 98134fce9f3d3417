#include "game/masters/live_signs.h"

namespace game {

using engine::Color;

namespace {

constexpr int inner = 7, outer = inner + 2;  // with a dark line around it
constexpr double pixel = 2;

struct Sign {
    Color color;
    std::array<std::string_view, inner> rows;  // # the colour, * gold
};
const std::array<Sign, live_kinds> signs = {
    {{Color::rgb(0xe0c9ff), {"  ###  ", "  ###  ", "  ###  ", " ##### ", "#######", "#######", "       "}},
     {Color::rgb(0x74b35f), {"       ", "  ###  ", " ##### ", "##.#.##", "##.#.##", "#######", "       "}},
     {Color::rgb(0xef7a5c), {"*  *  *", "** * **", "*******", "#######", "#.###.#", "#.###.#", "#######"}},
     {Color::rgb(0x959db2), {"       ", "  ###  ", " #...# ", " #...# ", " #...# ", "  ###  ", "       "}},
     {Color::rgb(0xf7d271), {"   #   ", "   #   ", "  ###  ", "#######", "  ###  ", "   #   ", "   #   "}}}};
constexpr Color dark = Color::rgb(0x0b1325), gold = Color::rgb(0xf7d271), faint = Color::rgb(0x6b7390);

void paint(engine::Image& picture, int left, int top, const Sign& sign, bool faded) {
    const auto at = [&](int x, int y) {
        return x < 0 || y < 0 || x >= inner || y >= inner
                   ? ' '
                   : sign.rows[static_cast<std::size_t>(y)][static_cast<std::size_t>(x)];
    };
    for (int y = -1; y <= inner; ++y)
        for (int x = -1; x <= inner; ++x) {
            const char letter = at(x, y);
            const bool rim = at(x - 1, y) != ' ' || at(x + 1, y) != ' ' || at(x, y - 1) != ' ' || at(x, y + 1) != ' ';
            if (letter == ' ' && !rim) continue;
            const bool lit = letter == '#' || letter == '*';
            const Color color = !lit ? dark : faded ? faint : letter == '*' ? gold : sign.color;
            const float parts[] = {color.r, color.g, color.b, 1};
            std::uint8_t* to = picture.at(left + 1 + x, top + 1 + y);
            for (int i = 0; i < 4; ++i) to[i] = static_cast<std::uint8_t>(parts[i] * 255 + 0.5f);
        }
}

}  // namespace

LiveSigns::LiveSigns() {
    engine::Image picture(outer * static_cast<int>(live_kinds), 2 * outer);
    for (std::size_t i = 0; i < live_kinds; ++i)
        for (const bool faded : {false, true})
            paint(picture, outer * static_cast<int>(i), faded ? outer : 0, signs[i], faded);
    texture_ = std::make_shared<engine::Texture>(std::move(picture));
}

engine::Icon LiveSigns::icon(LiveKind kind, bool faded) const {
    return {.texture = texture_,
            .source = {double(outer) * static_cast<int>(kind), faded ? double(outer) : 0, outer, outer},
            .size = {outer * pixel, outer * pixel}};
}

Color LiveSigns::color(LiveKind kind) { return signs[static_cast<std::size_t>(kind)].color; }

}  // namespace game
