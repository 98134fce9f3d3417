#include "game/hud/map_marks.h"

#include <algorithm>
#include <iterator>

namespace game {

using engine::Color;

namespace {

constexpr int size = 7;
// c: the mark's own colour, k: its rim, g: gold, w and p and d: blossom from light to dark, e: a trunk
constexpr const char* drawings[][size] = {
    {"   k   ", "  kck  ", "  kck  ", " kccck ", " kccck ", "kcckcck", "kkk kkk"},  // self
    {"       ", "   k   ", "  kck  ", " kccck ", " kckck ", "  k k  ", "       "},  // peer
    {"  kkk  ", " kccck ", " kccck ", "  kkk  ", " kccck ", "kccccck", "kkkkkkk"},  // npc
    {"  kkk  ", "  kck  ", "  kck  ", "  kck  ", "  kkk  ", "  kck  ", "  kkk  "},  // quest
    {"  kkk  ", " kckck ", "kcccckk", "kccccck", "kccccck", "kccccck", "kkkkkkk"},  // shop
    {" kkkkk ", "kkccckk", "kckkkck", "kck kck", "kckkkck", "kkccckk", " kkkkk "},  // portal
    {"       ", "  kkk  ", " kccck ", "kckckck", "kccccck", "kkkkkkk", "       "},  // mob
    {"kgkgkgk", "kgggggk", " kccck ", "kckckck", "kccccck", "kkkkkkk", "       "},  // boss
    {" kkkk  ", "kpwwpk ", "kpwwpk ", "kpppdk ", " kddk  ", "  ee   ", "       "},  // tree
};
constexpr std::string_view kinds[] = {"self", "peer", "npc", "quest", "shop", "portal", "mob", "boss"};

Color color_of(char letter, Color own) {
    switch (letter) {
        case 'k':
            return Color::rgb(0x0b1325);
        case 'g':
            return Color::rgb(0xf7d271);
        case 'w':
            return Color::rgb(0xffd0d8);
        case 'p':
            return Color::rgb(0xeb95ae);
        case 'd':
            return Color::rgb(0xc85f86);
        case 'e':
            return Color::rgb(0x5f3a3c);
        default:
            return own;
    }
}

}  // namespace

MapMark map_mark(std::string_view kind) {
    const auto found = std::find(std::begin(kinds), std::end(kinds), kind);
    return found == std::end(kinds) ? MapMark::mob : static_cast<MapMark>(found - std::begin(kinds));
}

void put(engine::Image& picture, int x, int y, Color color) {
    if (x < 0 || y < 0 || x >= picture.width || y >= picture.height) return;
    std::uint8_t* pixel = picture.at(x, y);
    const float parts[] = {color.r, color.g, color.b, color.a};
    for (int i = 0; i < 4; ++i) pixel[i] = static_cast<std::uint8_t>(parts[i] * 255 + 0.5f);
}

void draw_mark(engine::Image& picture, MapMark mark, int x, int y, Color color, int quarters) {
    const auto& rows = drawings[static_cast<std::size_t>(mark)];
    for (int j = 0; j < size; ++j)
        for (int i = 0; i < size; ++i) {
            int column = i, row = j;
            for (int turn = quarters & 3; turn > 0; --turn) column = std::exchange(row, size - 1 - column);
            if (const char letter = rows[row][column]; letter != ' ')
                put(picture, x - size / 2 + i, y - size / 2 + j, color_of(letter, color));
        }
}

}  // namespace game
