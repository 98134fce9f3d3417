#include "game/render/shade.h"

#include "game/view/draw_order.h"

namespace game {

void draw_shade(const engine::Painter& painter, const ScreenMapping& screen, engine::Vec2 ground, double height) {
    constexpr double across = 0.36, along = 0.3;  // metres
    constexpr engine::Color dark = engine::Color::rgb(0x101a30, 0.38f);
    const HorizonCamera& camera = screen.navigation().camera();
    const double meter = screen.sprite_scale(ground) * camera.bake.pixels_per_meter,
                 squeezed = std::sin(camera.bake.pitch) * screen.navigation().scale_at(ground);
    if (meter <= 0) return;
    painter.at(height > 0 ? screen.navigation().standing_order(ground, height) - 1 : order::on_ground)
        .transformed(engine::Transform::translation(screen.screen_pixel(ground, height)) *
                     engine::Transform{.xx = across * meter, .yy = along * meter * squeezed})
        .circle({}, 1, dark, 16);
}

}  // namespace game
