// The page around the browser build wears the game's look. Its colours, frames and small pictures are one style sheet,
// so that its first picture is whole; web/page.css says where they go. One pixel here is two on the page.
#include <fmt/format.h>

#include "art/core/files.h"
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/interface/colours.h"

namespace art::gallery {
namespace {

constexpr int frame_size = 15, ribbon_height = 22, tail_width = 14, tail_drop = 5;
constexpr std::uint32_t fold = look::solid(sakura, 1), dark_fold = look::solid(sakura, 0);

// Corners step in by 4, 4, 2 and 2 pixels.
bool inside(int x, int y, int shrink) {
    constexpr int steps[] = {4, 4, 2, 2};
    const int last = frame_size - 1 - shrink;
    const int u = std::min(x - shrink, last - x), v = std::min(y - shrink, last - y);
    return u >= 0 && v >= 0 && (v > 3 || u >= steps[v]);
}

// An outer stroke, a pixel of the filling, and a line; the pixel in the middle is stretched.
Picture frame(std::uint32_t fill, std::uint32_t line, std::uint32_t foot = 0) {
    Picture out(frame_size, frame_size);
    for (int y = 0; y < frame_size; y++)
        for (int x = 0; x < frame_size; x++) {
            if (!inside(x, y, 0)) continue;
            const bool on_line = inside(x, y, 2) && !inside(x, y, 3), low = y >= frame_size - 3;
            out.set(x, y, !inside(x, y, 1) ? look::edge : foot && low ? foot : on_line ? line : fill);
        }
    return out;
}

// Folded tails cut like a swallow's, and between them a pixel to be stretched.
Picture ribbon() {
    const int half = tail_width + 8, width = 2 * half + 1;
    Picture out(width, ribbon_height + tail_drop);
    for (int j = 0; j < ribbon_height; j++)
        for (int i = 0; i < half; i++) {
            const int end = 15 + std::abs(j - ribbon_height / 2) * 6 / (ribbon_height / 2);
            if (i > end) continue;
            const bool rim = j == 0 || j == ribbon_height - 1 || i == end || i < 9;
            for (int x : {half - 1 - i, half + 1 + i}) out.set(x, tail_drop + j, rim ? dark_fold : fold);
        }
    const int left = tail_width, inner = width - 2 * tail_width;
    out.fill(left, 0, inner, ribbon_height, dark_fold);
    out.fill(left + 1, 1, inner - 2, ribbon_height - 2, look::ribbon);
    out.fill(left + 1, 1, inner - 2, 1, look::solid(sakura, 3));
    out.fill(left + 1, ribbon_height - 4, inner - 2, 1, fold);
    return out;
}

Picture flower() {
    Canvas art(11, 11);
    const auto petals = {"   ppp   ", "   pcp   ", "ppppcpppp", "pcccgcccp", " ppcgcpp ",
                         "  pcccp  ", " ppcpcpp ", " pcp pcp ", "  p   p  "};
    const Paint rim = paint(sakura, 0);
    for (const auto& [x, y] : {std::pair{0, 1}, {2, 1}, {1, 0}, {1, 2}})
        art.stamp(x, y, petals, {{'p', rim}, {'c', rim}, {'g', rim}});
    art.stamp(1, 1, petals, {{'p', paint(sakura, 4)}, {'c', paint(sakura, 3)}, {'g', paint(gold, 3)}});
    return art.coloured();
}

Picture curious_slime(const View& view) {
    Stage stage(view, 0);
    const Thing& thing = slime(stage, sakura, -20, {});
    Sprite sprite(44, 40, 22, 35);
    render(sprite, thing.layers[0], view);
    calm(sprite);
    thing.stamp(sprite);
    return coloured(inked(sprite));
}

std::string base64(std::string_view bytes) {
    constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string out;
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        std::uint32_t three = 0;
        for (std::size_t k = 0; k < 3; k++)
            three = three << 8 | (i + k < bytes.size() ? static_cast<unsigned char>(bytes[i + k]) : 0u);
        for (std::size_t k = 0; k < 4; k++) out += i + k <= bytes.size() ? digits[three >> (18 - 6 * k) & 63] : '=';
    }
    return out;
}

}  // namespace

std::string page_look(const View& view) {
    using namespace look;
    std::string out = ":root {\n";
    const std::pair<const char*, std::uint32_t> colours[] = {
        {"paper", paper}, {"raised", raised}, {"edge", edge},     {"line", line},      {"ink", ink},
        {"soft", soft},   {"accent", accent}, {"action", action}, {"fold", dark_fold}, {"danger", solid(ember, 3)}};
    for (const auto& [name, colour] : colours) out += fmt::format("--{}: #{:06x};\n", name, colour & 0xffffff);
    const std::pair<const char*, Picture> pictures[] = {{"panel", frame(paper, line)},
                                                        {"field", frame(edge, line)},
                                                        {"field-focus", frame(edge, accent)},
                                                        {"button", frame(raised, line)},
                                                        {"button-focus", frame(raised, accent)},
                                                        {"button-off", frame(paper, line)},
                                                        {"button-down", frame(pressed, line)},
                                                        {"action", frame(action, accent, pressed)},
                                                        {"action-focus", frame(action, ink, pressed)},
                                                        {"ribbon", ribbon()},
                                                        {"flower", flower()},
                                                        {"slime", curious_slime(view)}};
    for (const auto& [name, picture] : pictures)
        out += fmt::format("--{}-art: url(data:image/png;base64,{});\n", name, base64(png(picture)));
    return out + "}\n";
}

}  // namespace art::gallery
