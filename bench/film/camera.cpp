/*
 * Takes pictures of a running game, one by one or as a sheet saved as PNG. A single shot is cut
 * out of the whole picture; a strip takes such shots in turn and runs the game's frames between
 * them. The first shot sets the size of the sheet's cells, so later ones must not be larger.
 */
#include "bench/film/camera.h"

#include <fmt/format.h>

#include <fstream>

#include "engine/host/frame_pace.h"

namespace film {
namespace {

constexpr int gap = 4;  // white pixels between the pictures

// Copies row by row, four bytes a pixel. Nothing is clipped, so both images must hold the whole
// rectangle.
void copy(const engine::Image& from, int left, int top, int width, int height, engine::Image& to, int x, int y) {
    for (int row = 0; row < height; ++row) std::copy_n(from.at(left, top + row), width * 4, to.at(x, y + row));
}

}  // namespace

engine::Image Camera::shoot(engine::Player& player) const {
    engine::Image whole = player.picture();
    const engine::Rect seen = part.intersection({0, 0, double(whole.width), double(whole.height)});
    // A part that is empty or lies outside gives the whole picture.
    if (seen.empty()) return whole;
    engine::Image cut(int(seen.width), int(seen.height));
    copy(whole, int(seen.x), int(seen.y), cut.width, cut.height, cut, 0, 0);
    return cut;
}

void Camera::strip(engine::Player& player, const std::filesystem::path& file, int pictures,
                   double seconds_apart) const {
    engine::Image sheet;
    const int across = std::min(columns, pictures);
    double late = 0;  // what the last one came after its moment: frames don't fall on every millisecond
    for (int i = 0; i < pictures; ++i) {
        const engine::Image picture = shoot(player);
        if (i == 0) {
            // Rounds up: 7 pictures in 3 columns need 3 rows.
            const int down = (pictures + across - 1) / across;
            sheet = {across * (picture.width + gap) - gap, down * (picture.height + gap) - gap};
            std::ranges::fill(sheet.pixels, std::uint8_t{255});
        }
        copy(picture, 0, 0, picture.width, picture.height, sheet, i % across * (picture.width + gap),
             i / across * (picture.height + gap));
        // Carries the rounding over, so errors don't add up: at 2.4 frames apart, 2, 3 and 2
        // frames are run.
        for (late -= seconds_apart; late < -engine::FramePace::frame_time / 2; late += engine::FramePace::frame_time)
            player.frame();
    }
    const engine::Bytes png = engine::encode_png(sheet);
    std::ofstream out(file, std::ios::binary);
    out.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    if (!out.flush()) player.complain(fmt::format("the strip {} can't be written", file.string()));
}

}  // namespace film
