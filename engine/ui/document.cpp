#include "engine/ui/document.h"

#include "engine/ui/ui.h"

namespace engine {

Document::Document(std::vector<TextRun> runs) : Control(Kind::document) {
    set_pointer_use(PointerUse::pass);
    set_focusable(true);
    set_cursor(Cursor::text);
    set_runs(std::move(runs));
}

void Document::set_runs(std::vector<TextRun> runs) {
    runs_ = std::move(runs);
    std::string all;
    for (const TextRun& run : runs_) all += run.text;
    buffer_.set_text(std::move(all));
    remeasure();
}

const TextLines& Document::lines(double width) const {
    lines_.set(lettering(), buffer_.text(), width);
    return lines_;
}

bool Document::pointer(const PointerEvent& event) {
    if (event.from_touch) return false;  // fingers scroll
    if (event.phase == Phase::move && !selecting_) return false;
    if (event.phase == Phase::press) {
        selecting_ = event.button == 1;
        buffer_.move(lines(size().x).position_at(event.position));
        if (event.clicks == 2) buffer_.select_word(buffer_.caret());
    } else if (event.phase == Phase::move) {
        buffer_.move(lines(size().x).position_at(event.position), true);
    } else {
        selecting_ = false;
    }
    redraw();
    return selecting_;
}

bool Document::key(const KeyEvent& event) {
    if (!event.control || (event.key != Key::a && event.key != Key::c)) return false;
    if (event.key == Key::a) buffer_.select(0, buffer_.text().size());
    if (event.key == Key::c && !buffer_.selection().empty())
        ui()->host().set_clipboard(std::string(buffer_.selection()));
    redraw();
    return true;
}

void Document::draw(const Painter& painter) const {
    const TextLines& all = lines(size().x);
    const Lettering& letters = all.lettering();
    if (has_focus())
        all.draw_selection(painter, buffer_.selection_start(), buffer_.selection_end(), look(&Look::selection));
    std::size_t start = 0;  // of the run
    for (const TextRun& run : runs_) {
        const std::size_t end = start + run.text.size();
        for (std::size_t i = all.line_of(start); i < all.lines().size() && all.lines()[i].from < end; ++i) {
            const std::size_t from = std::max(start, all.lines()[i].from), to = std::min(end, all.lines()[i].to);
            if (from >= to) continue;
            const std::string_view piece = std::string_view(buffer_.text()).substr(from, to - from);
            const Vec2 at{all.place_of(from).x, static_cast<double>(i) * letters.line_height()};
            const Color ink = run.color.value_or(look(&Look::text));
            letters.draw(painter, piece, at, ink);
            if (run.bold) letters.draw(painter, piece, at + Vec2{1, 0}, ink);
        }
        start = end;
    }
}

}  // namespace engine
