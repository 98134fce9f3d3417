/*
 * Packs the arguments of players' calls into bytes. Fields follow each other without names, so
 * their order and widths are the format: a change here needs the same change where the world reads
 * them.
 */
#include "local_world/player/arguments.h"

#include <cmath>

namespace local_world {
namespace {

// floor() puts x = -1 into cell -1; a plain cast would put it into 0. Only the low 16 bits stay:
// the cell at the origin is 200,020,000, sent as 4128, and its neighbour in x is 4129.
std::uint16_t cell_of(const Point& place) {
    const auto x = static_cast<std::int64_t>(std::floor(place.x / 64));
    const auto z = static_cast<std::int64_t>(std::floor(place.z / 64));
    return static_cast<std::uint16_t>((z + 10'000) * 20'001 + x + 10'000);
}

}  // namespace

Bytes text_argument(std::string_view text) {
    WireWriter arguments;
    arguments.text(text);
    return arguments.take();
}

Bytes movement(std::uint32_t number, const Point& place, std::uint32_t revision) {
    WireWriter frame;
    frame.u32(number);
    frame.u32(0);
    frame.f32(place.x);
    frame.f32(place.y);
    frame.f32(place.z);
    frame.f32(0);
    frame.u8(128);  // 2.5 m/s
    frame.u8(1);    // "walk"
    frame.u16(0);
    frame.u16(0);
    frame.u32(revision);
    frame.u16(cell_of(place));
    // The finished frame goes in as a single bytes argument, hence the second writer.
    WireWriter arguments;
    arguments.bytes(frame.written());
    return arguments.take();
}

Bytes combat_action(std::string_view verb, float yaw) {
    WireWriter arguments;
    arguments.text(verb);
    arguments.text("");  // the target, which the world finds by itself
    // The direction as x and z: yaw 0 gives (0, 1).
    arguments.f64(std::sin(yaw));
    arguments.f64(std::cos(yaw));
    arguments.u32(0);
    return arguments.take();
}

Bytes social_action(std::string_view action, std::string_view target) {
    WireWriter arguments;
    for (const std::string_view text : {action, target, std::string_view()}) arguments.text(text);
    arguments.u32(0);
    return arguments.take();
}

}  // namespace local_world
