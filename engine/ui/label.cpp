#include "engine/ui/label.h"

namespace engine {

void Label::set_text(std::string text) {
    if (text == text_) return;
    text_ = std::move(text);
    remeasure();
    dress();
}

void Label::set_text_align(Align horizontal, Align vertical) {
    across_ = horizontal;
    along_ = vertical;
    redraw();
}

std::vector<std::string> Label::lines(double width) const {
    if (text_.empty()) return {};
    return lettering().wrap(text_, wrap_ ? width : std::numeric_limits<double>::infinity());
}

double Label::measure_width() const {
    if (wrap_) return 0;
    double width = 0;
    for (const std::string& line : lines(0)) width = std::max(width, lettering().width(line));
    return std::ceil(width);
}

double Label::measure_height(double width) const {
    return std::ceil(lettering().line_height() * std::max<double>(1, double(lines(width).size())));
}

void Label::draw(const Painter& painter) const {
    const Lettering letters = lettering();
    const auto all = lines(size().x);
    const double line_height = letters.line_height(), free = size().y - line_height * double(all.size());
    double top = along_ == Align::center ? std::floor(free / 2) : along_ == Align::end ? free : 0;
    for (const std::string& line : all) {
        const double width = letters.width(line), room = size().x - width;
        const double left = across_ == Align::center ? std::floor(room / 2) : across_ == Align::end ? room : 0;
        const Color color = look(enabled() ? &Look::text : &Look::text_disabled);
        if (room >= 0)
            letters.draw(painter, line, {left, top}, color);
        else
            letters.draw(painter, letters.shorten(line, size().x), {0, top}, color);
        top += line_height;
    }
}

}  // namespace engine
