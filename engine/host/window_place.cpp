/*
 * Keeps a window's place as JSON and fits it to the screens there are now. The numbers that read
 * lets through are bounded but may still lie off every screen, and fitted is what sorts that out.
 * It returns a changed copy and leaves the original as it was.
 */
#include "engine/host/window_place.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr Vec2 least{1280, 720};
constexpr double share = 0.75;    // of the screen, at most
constexpr double title_bar = 32;  // rather too much: nobody tells before there is a window

}  // namespace

WindowPlace WindowPlace::read(const Json& json) {
    const auto number = [&](const char* name) {
        // A missing number becomes 0; the bounds keep each one within what write can cast to int.
        return double(std::clamp<std::int64_t>(integer_or(json, name, 0), -99'999, 99'999));
    };
    return {.area = {number("x"), number("y"), number("width"), number("height")},
            .maximised = bool_or(json, "maximised", false),
            .full_screen = bool_or(json, "full_screen", false)};
}

Json WindowPlace::write() const {
    return {{"x", int(area.x)},           {"y", int(area.y)},       {"width", int(area.width)},
            {"height", int(area.height)}, {"maximised", maximised}, {"full_screen", full_screen}};
}

WindowPlace WindowPlace::fitted(std::span<const Rect> rooms) const {
    // The screen that holds the window's centre counts, else the first one, so rooms must not be
    // empty.
    const auto around = std::ranges::find_if(rooms, [&](const Rect& room) { return room.contains(area.center()); });
    const Rect room = around != rooms.end() ? *around : rooms.front();
    const auto fits = [&](Vec2 size) { return size.x <= room.width && size.y + title_bar <= room.height; };
    WindowPlace place = *this;
    Vec2 size = area.size();
    // A room of 2560 x 1440 gives floor(2 * 0.75 * 2) / 2 = 1.5, so 1920 x 1080.
    if (area.empty() || !fits(size)) {
        // In steps of half, so that the art's pixels are whole ones.
        const double scale = std::floor(2 * share * std::min(room.width / least.x, room.height / least.y)) / 2;
        size = least * std::max(1.0, scale);
        // Not even the least size fits: maximise, and cut the size to the room.
        place.maximised |= !fits(size);
        size = {std::min(size.x, room.width), std::min(size.y, room.height)};
    }
    // A window that kept its size and lies wholly inside the room stays where it is.
    if (size != area.size() || room.intersection(area) != area) {
        const Vec2 corner = room.center() - size / 2;
        place.area = {std::floor(corner.x), std::floor(corner.y), size.x, size.y};
    }
    return place;
}

}  // namespace engine
