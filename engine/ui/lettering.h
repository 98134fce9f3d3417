#pragma once
// A font at a size, with the rim that text over the world needs. Without a font nothing is measured or drawn.
#include "engine/canvas/painter.h"

namespace engine {

struct Lettering {
    FontRef font;
    double size = 0;
    Color outline;
    double outline_width = 0;
    double scale = 1;  // of the control in the view: letters have whole pixels there

    double width(std::string_view text) const { return font ? font->width(text, size * scale) / scale : 0; }
    double ascent() const { return font ? font->ascent(size * scale) / scale : 0; }
    double line_height() const { return font ? font->line_height(size * scale) / scale : 0; }
    std::vector<std::size_t> line_starts(std::string_view paragraph, double width) const {
        return font ? font->line_starts(paragraph, size * scale, width * scale) : std::vector<std::size_t>{0};
    }
    std::vector<std::string> wrap(std::string_view text, double width) const;
    std::string shorten(std::string_view text, double width) const;
    std::size_t position_at(std::string_view text, double x) const {
        return font ? font->position_at(text, size * scale, x * scale) : 0;
    }

    // `top` is the upper edge of the line.
    void draw(const Painter& painter, std::string_view text, Vec2 top, Color color) const;
};

}  // namespace engine
