#include "game/render/belt.h"

#include <cmath>

namespace game {

using engine::Rect;

double first_belt_column(const ScreenMapping& screen) {
    return -screen.anchor().x * screen.canvas_scale() / screen.ground_pixel() -
           screen.navigation().view_angle() / (engine::pi / 2) * quarter_texels;
}

void draw_belt(engine::Painter& painter, const engine::TextureRef& texture, const Rect& source, double first, double y,
               double scale, double width, engine::Color color) {
    const double period = source.width * scale;
    for (double x = -std::round(engine::positive_modulo(first, source.width) * scale); x < width; x += period)
        if (x + period > 0) painter.region(texture, source, {x, y, period, source.height * scale}, color);
}

}  // namespace game
