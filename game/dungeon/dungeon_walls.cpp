#include "game/dungeon/dungeon_walls.h"

#include <algorithm>
#include <cmath>

#include "game/render/pictures.h"

namespace game {

using engine::Color;
using engine::JsonReader;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr char walls_file[] = "ports/slime-dungeon-v1/walls-v1.json";
constexpr int wall_order = 0;        // walls that face the camera lie behind all that stands between them
constexpr double near_inset = 0.02;  // metres beyond the near plane
constexpr double strip = 1;          // metres across which perspective doesn't show

double dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
Vec3 cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
Vec2 flat(Vec3 point) { return {point.x, point.z}; }

}  // namespace

engine::Result<DungeonWalls> DungeonWalls::load(const engine::Package& package) {
    std::string page;
    auto walls = engine::read_document(package, walls_file, [&](const JsonReader& json) {
        DungeonWalls read;
        page = json["texture"].text();
        for (const JsonReader& face : json["faces"].items()) {
            const JsonReader corners = face["corners"];
            const Vec3 corner = corners[0].vec3();
            read.faces_.push_back(
                {corner, corners[1].vec3() - corner, corners[3].vec3() - corner, face["source"].rect()});
        }
        return read;
    });
    if (!walls) return walls;
    auto picture = read_picture(package, page);
    if (!picture) return engine::Error{picture.error()};
    walls->texture_ = std::make_shared<engine::Texture>(*std::move(picture));
    return walls;
}

void DungeonWalls::draw(const engine::Painter& painter, const ScreenMapping& screen, const Lighting& lighting,
                        const Gloom& gloom) const {
    const Navigation& view = screen.navigation();
    const BakeView& bake = view.camera().bake;
    const Vec2 below_eye = view.focus + view.world_axis({0, std::cos(bake.pitch) * view.camera().focal});
    const Vec3 eye{below_eye.x, std::sin(bake.pitch) * view.camera().focal, below_eye.y};
    for (const Face& face : faces_) {
        if (dot(cross(face.down, face.right), eye - face.corner) <= 0) continue;
        const Vec3 across = face.right + face.down;
        const Vec2 middle = flat(face.corner + across * 0.5);
        const Color light = lighting.prop_light(middle) * gloom.at(view, middle);
        if (light.a <= 0) continue;
        draw_face(painter.at(wall_order).tinted(light), screen, face);
    }
}

// In strips along the edge that recedes, cut off where it comes too near.
void DungeonWalls::draw_face(engine::Painter painter, const ScreenMapping& screen, const Face& face) const {
    const Navigation& view = screen.navigation();
    const double up = std::sin(view.camera().bake.pitch), near = view.camera().near + near_inset;
    const auto depth = [&](Vec3 point) { return view.depth(flat(point)) - up * point.y; };
    const double first = depth(face.corner), to_right = depth(face.corner + face.right) - first,
                 to_below = depth(face.corner + face.down) - first;
    const bool across = std::abs(to_right) > std::abs(to_below);  // the strips stand beside each other
    const double change = across ? to_right : to_below, nearest = first + std::min(0.0, across ? to_below : to_right);
    double from = 0, to = 1;
    if (nearest < near && change > 0) from = (near - nearest) / change;
    if (nearest + change < near && change < 0) to = (near - nearest) / change;
    if (from >= to || (change == 0 && nearest < near)) return;

    const Vec2 page(texture_->width(), texture_->height());
    const double length = (across ? face.right : face.down).length();
    const int strips = std::max(1, static_cast<int>(std::ceil((to - from) * length / strip)));
    const auto corner = [&](double u, double v) {
        const Vec3 point = face.corner + face.right * u + face.down * v;
        const Vec2 pixel = screen.screen_pixel(flat(point), point.y);
        return engine::Vertex{float(std::round(pixel.x)), float(std::round(pixel.y)),
                              float((face.source.x + face.source.width * u) / page.x),
                              float((face.source.y + face.source.height * v) / page.y)};
    };
    for (int i = 0; i < strips; ++i) {
        const double a = engine::lerp(from, to, double(i) / strips), b = engine::lerp(from, to, double(i + 1) / strips);
        if (across)
            painter.quad(texture_, {corner(a, 0), corner(b, 0), corner(b, 1), corner(a, 1)});
        else
            painter.quad(texture_, {corner(0, a), corner(1, a), corner(1, b), corner(0, b)});
    }
}

}  // namespace game
