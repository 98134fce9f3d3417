#include "game/render/tower.h"

#include <algorithm>

#include "game/render/pictures.h"

namespace game {

using engine::Error;
using engine::JsonReader;
using engine::Package;
using engine::Result;
using engine::Slices;
using engine::Task;
using engine::Vec3;

namespace {

constexpr char place_file[] = "ports/exterior-facade-v1/exterior-runtime-v1.json";
constexpr char facades_file[] = "ports/exterior-architecture-v1/elevations-v2/facades-v1.json";

constexpr double front_distance = 41, side_distance = 33;  // metres from the middle to the walls
constexpr std::uint8_t shining = 254;                      // alpha of what night doesn't darken

}  // namespace

Task<Result<Tower>> Tower::load(const Package& package, Slices& slices) {
    const auto places = package.read_json(place_file), facades = package.read_json(facades_file);
    if (!places) co_return Error{places.error()};
    if (!facades) co_return Error{facades.error()};
    const JsonReader place(*places, place_file), read(*facades, facades_file);
    const std::vector<double> middle = place["outsidePlacement"].numbers(2);
    if (auto fine = place.done(); !fine) co_return Error{fine.error()};

    Tower tower;
    std::vector<Face> sides;
    for (const JsonReader& frame : read["frames"].items()) {
        const Vec3 normal = frame["normal"].vec3(), right = frame["right"].vec3();
        const double from = frame["uMin"].number(), to = frame["uMax"].number(), top = frame["top"].number(),
                     bottom = frame["bottom"].number(),
                     distance = frame["turn"].integer() % 2 == 0 ? front_distance : side_distance;
        const std::string file = frame["file"].text();
        if (auto fine = read.done(); !fine) co_return Error{fine.error()};
        const Vec3 center = Vec3{middle[0], 0, middle[1]} + normal * distance;

        auto wall =
            std::find_if(tower.walls_.begin(), tower.walls_.end(), [&](const Wall& w) { return w.file == file; });
        if (wall == tower.walls_.end()) {
            auto image = read_picture(package, file);
            if (!image) co_return Error{image.error()};
            const Vec3 before = center + normal * 4;
            wall = tower.walls_.insert(wall, {file,
                                              *std::move(image),
                                              std::make_shared<engine::Texture>(engine::Image(1, 1)),
                                              {before.x, before.z},
                                              {}});
        }
        Face side = Face::picture(wall->lit, {0, 0, 1, 1}, center + right * from + Vec3{0, top, 0}, right * (to - from),
                                  {0, bottom - top, 0});
        side.upright = true;
        sides.push_back(std::move(side));
        co_await slices.rest();
    }
    tower.sides_ = Faces(std::move(sides));
    co_return tower;
}

// Once for day and night: windows and signs shine by themselves, and a tint would darken them too.
void Tower::light(Wall& wall, const Lighting& lighting) {
    const Light lit = lighting.ground_color(wall.before);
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
    for (Wall& wall : walls_)
        if (wall.lit_for_night != lighting.night()) light(wall, lighting);
    sides_.draw(painter, screen);
}

}  // namespace game
