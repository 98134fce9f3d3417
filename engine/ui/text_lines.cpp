#include "engine/ui/text_lines.h"

#include "engine/ui/text_buffer.h"

namespace engine {

void TextLines::set(const Lettering& lettering, std::string_view text, double width) {
    const bool same = lettering.font == lettering_.font && lettering.size == lettering_.size &&
                      lettering.scale == lettering_.scale && measured_ == Font::revision();
    lettering_ = lettering;
    measured_ = Font::revision();
    if (same && width == width_ && text == text_ && !lines_.empty()) return;
    text_ = text;
    width_ = width;
    lines_.clear();
    for (std::size_t from = 0; from <= text_.size();) {
        const std::size_t to = std::min(text_.find('\n', from), text_.size());
        break_paragraph(from, to);
        from = to + 1;
    }
}

void TextLines::break_paragraph(std::size_t from, std::size_t to) {
    for (const std::size_t start : lettering_.line_starts(std::string_view(text_).substr(from, to - from), width_)) {
        if (start > 0) {  // the blank before it isn't seen
            std::size_t& end = lines_.back().to = from + start;
            if (text_[end - 1] == ' ') --end;
        }
        lines_.push_back({from + start, to});
    }
}

double TextLines::width_of(std::size_t from, std::size_t to) const {
    return lettering_.width(std::string_view(text_).substr(from, to - from));
}

std::size_t TextLines::line_of(std::size_t position) const {
    std::size_t line = lines_.size() - 1;
    while (line > 0 && lines_[line].from > position) --line;
    return line;
}

Vec2 TextLines::place_of(std::size_t position) const {
    const std::size_t line = line_of(position);
    return {width_of(lines_[line].from, std::min(position, lines_[line].to)),
            static_cast<double>(line) * lettering_.line_height()};
}

std::size_t TextLines::position_at(Vec2 point) const {
    const double line = std::floor(point.y / std::max(1.0, lettering_.line_height()));
    const Line& on = lines_[static_cast<std::size_t>(std::clamp(line, 0.0, static_cast<double>(lines_.size() - 1)))];
    return on.from + lettering_.position_at(std::string_view(text_).substr(on.from, on.to - on.from), point.x);
}

void TextLines::draw_selection(const Painter& painter, std::size_t from, std::size_t to, Color color) const {
    draw_bars(painter, from, to, color, 0, lettering_.line_height());
}

void TextLines::draw_underline(const Painter& painter, std::size_t from, std::size_t to, Color color) const {
    constexpr double thickness = 2;
    draw_bars(painter, from, to, color, lettering_.line_height() - thickness, thickness);
}

void TextLines::draw_bars(Painter pen, std::size_t from, std::size_t to, Color color, double top, double height) const {
    if (from >= to) return;
    for (std::size_t i = line_of(from); i <= line_of(to); ++i) {
        const std::size_t start = std::max(from, lines_[i].from), end = std::min(to, lines_[i].to);
        if (start > end) continue;
        const double left = width_of(lines_[i].from, start), line = static_cast<double>(i) * lettering_.line_height();
        pen.rect({left, line + top, width_of(lines_[i].from, end) - left, height}, color);
    }
}

}  // namespace engine
