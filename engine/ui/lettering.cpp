#include "engine/ui/lettering.h"

namespace engine {

std::vector<std::string> Lettering::wrap(std::string_view text, double width) const {
    return font ? font->wrap(text, size * scale, width * scale) : std::vector<std::string>{};
}

std::string Lettering::shorten(std::string_view text, double width) const {
    return font ? font->shorten(text, size * scale, width * scale) : std::string{};
}

void Lettering::draw(const Painter& painter, std::string_view text, Vec2 top, Color color) const {
    if (!font || text.empty()) return;
    Painter pen = painter;
    const Vec2 baseline{top.x, top.y + ascent()};
    if (outline_width > 0)
        for (int dy = -1; dy <= 1; ++dy)
            for (int dx = -1; dx <= 1; ++dx)
                if (dx != 0 || dy != 0)
                    pen.text(font, size, text, baseline + Vec2{dx * outline_width, dy * outline_width}, outline);
    pen.text(font, size, text, baseline, color);
}

}  // namespace engine
