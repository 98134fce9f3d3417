#include "game/sluice/sluice_walls.h"

#include "engine/canvas/shipped_pictures.h"
#include "game/view/draw_order.h"

namespace game {

using engine::JsonReader;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr char walls_file[] = "ports/slime-dungeon-v1/walls-v1.json";

}  // namespace

engine::Result<SluiceWalls> SluiceWalls::load(const engine::Package& package) {
    const auto document = package.read_json(walls_file);
    if (!document) return engine::Error{document.error()};
    const JsonReader json(*document, walls_file);
    const auto texture = engine::read_texture(package, json["texture"].text());
    if (!texture) return engine::Error{texture.error()};
    SluiceWalls read;
    for (const JsonReader& face : json["faces"].items()) {
        const JsonReader corners = face["corners"];
        const Vec3 corner = corners[0].vec3(), right = corners[1].vec3() - corner, down = corners[3].vec3() - corner,
                   middle = corner + (right + down) * 0.5;
        read.walls_.push_back(
            {Face::picture(*texture, face["source"].rect(), corner, right, down), {middle.x, middle.z}});
        read.walls_.back().face.order = order::on_ground;  // behind all that stands between them
    }
    return json.done(std::move(read));
}

void SluiceWalls::draw(const engine::Painter& painter, const ScreenMapping& screen, const Lighting& lighting,
                       const Gloom& gloom) const {
    const FaceView camera(screen);
    for (const Wall& wall : walls_) {
        const engine::Color light = lighting.prop_light(wall.middle) * gloom.at(screen.navigation(), wall.middle);
        if (light.a > 0) camera.draw(painter.tinted(light), wall.face);
    }
}

}  // namespace game
