#include "game/render/tower.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/image.h"

namespace game {

using engine::Error;
using engine::JsonReader;
using engine::Package;
using engine::Result;
using engine::Slices;
using engine::Task;
using engine::Vec2;

namespace {

constexpr char place_file[] = "ports/exterior-facade-v1/exterior-runtime-v1.json";
constexpr char facades_file[] = "ports/exterior-architecture-v1/elevations-v2/facades-v1.json";

constexpr double front_distance = 41, side_distance = 33;  // metres from the middle to the walls
constexpr int nearest_order = 3900, farthest_order = 101;
constexpr double strip = 2;            // metres of wall between two of which perspective doesn't show
constexpr std::uint8_t shining = 254;  // alpha of what night doesn't darken

Vec2 flat(const JsonReader& vector) {
    const std::vector<double> parts = vector.numbers(3);
    return {parts[0], parts[2]};
}

}  // namespace

Task<Result<Tower>> Tower::load(const Package& package, Slices& slices) {
    const auto places = package.read_json(place_file), facades = package.read_json(facades_file);
    if (!places) co_return Error{places.error()};
    if (!facades) co_return Error{facades.error()};
    const JsonReader place(*places, place_file), read(*facades, facades_file);
    const std::vector<double> middle = place["outsidePlacement"].numbers(2);
    if (auto fine = place.done(); !fine) co_return Error{fine.error()};

    Tower tower;
    for (const JsonReader& frame : read["frames"].items()) {
        Side side{{},
                  flat(frame["right"]),
                  flat(frame["normal"]),
                  frame["uMin"].number(),
                  frame["uMax"].number(),
                  frame["top"].number(),
                  frame["bottom"].number()};
        const double distance = frame["turn"].integer() % 2 == 0 ? front_distance : side_distance;
        side.center = Vec2{middle[0], middle[1]} + side.normal * distance;
        const std::string file = frame["file"].text();
        if (auto fine = read.done(); !fine) co_return Error{fine.error()};

        const auto known =
            std::find_if(tower.walls_.begin(), tower.walls_.end(), [&](const Wall& w) { return w.file == file; });
        side.wall = static_cast<std::size_t>(known - tower.walls_.begin());
        tower.sides_.push_back(side);
        if (known != tower.walls_.end()) continue;
        const auto bytes = package.read(file);
        if (!bytes) co_return Error{bytes.error()};
        auto image = engine::decode_image(*bytes);
        if (!image) co_return Error{file + ": " + image.error()};
        tower.walls_.push_back({file, std::move(*image), std::make_shared<engine::Texture>(engine::Image(1, 1)), {}});
        co_await slices.rest();
    }
    co_return tower;
}

// Once for day and night: windows and signs shine by themselves, and a tint would darken them too.
void Tower::light(Wall& wall, const Lighting& lighting, Vec2 before) {
    const Light lit = lighting.ground_color(before);
    engine::Image image = wall.painted;
    for (std::size_t i = 0; i < image.pixels.size(); i += 4) {
        if (image.pixels[i + 3] == shining || image.pixels[i + 3] == 0) continue;
        std::size_t channel = i;
        for (const double factor : {lit.r, lit.g, lit.b}) {
            image.pixels[channel] = static_cast<std::uint8_t>(std::min(255.0, image.pixels[channel] * factor + 0.5));
            ++channel;
        }
    }
    wall.lit->replace(std::move(image));
    wall.lit_for_night = lighting.night();
}

void Tower::draw(const engine::Painter& painter, const ScreenMapping& screen, const Lighting& lighting) {
    const Navigation& navigation = screen.navigation();
    const HorizonCamera& camera = navigation.camera();
    const Vec2 eye = navigation.focus + navigation.world_axis({0, std::cos(camera.bake.pitch) * camera.focal});
    for (const Side& side : sides_) {
        const Vec2 to_eye = eye - side.center;
        if (side.normal.x * to_eye.x + side.normal.y * to_eye.y <= 0.00001) continue;
        Wall& wall = walls_[side.wall];
        if (wall.lit_for_night != lighting.night()) light(wall, lighting, side.center + side.normal * 4);

        engine::Painter standing =
            painter.at(std::clamp(navigation.depth_order(side.center), farthest_order, nearest_order));
        // Upright: all of a vertical edge is as far away as its foot.
        const auto edge = [&](double u) { return side.center + side.right * u; };
        const double meters_up = camera.bake.pixels_per_meter * std::cos(camera.bake.pitch);
        const auto count = static_cast<int>(std::ceil((side.to - side.from) / strip));
        for (int i = 0; i < count; ++i) {
            const double a = double(i) / count, b = double(i + 1) / count;
            const Vec2 left = edge(engine::lerp(side.from, side.to, a)),
                       right = edge(engine::lerp(side.from, side.to, b));
            const double left_scale = screen.sprite_scale(left) * meters_up,
                         right_scale = screen.sprite_scale(right) * meters_up;
            if (left_scale <= 0 || right_scale <= 0) continue;
            const Vec2 from = screen.screen_pixel(left), to = screen.screen_pixel(right);
            if (to.x < screen.viewport().x || from.x > screen.viewport().right()) continue;
            const auto corner = [](double x, double y, double u, double v) {
                return engine::Vertex{float(x), float(y), float(u), float(v)};
            };
            standing.quad(wall.lit, {corner(from.x, from.y - side.top * left_scale, a, 0),
                                     corner(to.x, to.y - side.top * right_scale, b, 0),
                                     corner(to.x, to.y - side.bottom * right_scale, b, 1),
                                     corner(from.x, from.y - side.bottom * left_scale, a, 1)});
        }
    }
}

}  // namespace game
