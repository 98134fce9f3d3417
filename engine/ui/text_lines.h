#pragma once
// A text broken into lines: where each character stands. Positions are bytes of the text.
#include "engine/ui/lettering.h"

namespace engine {

class TextLines {
public:
    struct Line {
        std::size_t from, to;  // without the blank or line break that follows
    };

    // Breaks again only when something changed. An infinite width keeps each paragraph on one line.
    void set(const Lettering& lettering, std::string_view text, double width);

    const std::vector<Line>& lines() const { return lines_; }
    const std::string& text() const { return text_; }
    const Lettering& lettering() const { return lettering_; }
    double height() const { return lettering_.line_height() * static_cast<double>(lines_.size()); }

    std::size_t line_of(std::size_t position) const;
    Vec2 place_of(std::size_t position) const;  // upper left corner
    std::size_t position_at(Vec2 point) const;
    void draw_selection(const Painter& painter, std::size_t from, std::size_t to, Color color) const;
    void draw_underline(const Painter& painter, std::size_t from, std::size_t to, Color color) const;

private:
    void draw_bars(Painter pen, std::size_t from, std::size_t to, Color color, double top, double height) const;
    void break_paragraph(std::size_t from, std::size_t to);
    double width_of(std::size_t from, std::size_t to) const;
    Lettering lettering_;
    std::string text_;
    double width_ = 0;
    std::uint64_t measured_ = 0;  // with the fonts of this revision
    std::vector<Line> lines_;
};

}  // namespace engine
