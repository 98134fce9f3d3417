#include "engine/ui/text_field.h"

#include "engine/ui/ui.h"

namespace engine {
namespace {

constexpr std::string_view mask = "•";
constexpr double beside_caret = 4;  // where the placeholder begins

// Without what a field of its kind can't hold.
std::string accepted(std::string_view typed, bool one_line) {
    std::string kept;
    for (const char byte : typed) {
        const bool control = static_cast<unsigned char>(byte) < 0x20 || byte == 0x7f;
        if (!control || (byte == '\n' && !one_line))
            kept += byte;
        else if (byte == '\n' || byte == '\t')
            kept += ' ';
    }
    return kept;
}

// What a text has in place of another's bytes `from` to `to`, in whole characters.
struct Difference {
    std::size_t from, to;
    std::string_view fresh;
};

Difference difference(std::string_view before, std::string_view after) {
    const auto inside = [](std::string_view text, std::size_t at) {
        return at < text.size() && (text[at] & 0xc0) == 0x80;
    };
    const std::size_t shorter = std::min(before.size(), after.size());
    std::size_t from = 0, behind = 0;
    while (from < shorter && before[from] == after[from]) ++from;
    while (inside(before, from) || inside(after, from)) --from;
    while (behind < shorter - from && before[before.size() - behind - 1] == after[after.size() - behind - 1]) ++behind;
    while (behind > 0 && inside(after, after.size() - behind)) --behind;
    return {from, before.size() - behind, after.substr(from, after.size() - behind - from)};
}

}  // namespace

TextField::TextField(Kind kind, bool one_line, std::string placeholder)
    : Control(kind), placeholder_(std::move(placeholder)), one_line_(one_line) {
    set_pointer_use(PointerUse::stop);
    set_focusable(true);
    set_cursor(Cursor::text);
}

void TextField::set_text(std::string text) {
    buffer_.set_text(std::move(text));
    scroll_to_caret();
    redraw();
}

template <class Change>
void TextField::edit(const Change& change) {
    const std::string before = buffer_.text();
    change(buffer_);
    scroll_to_caret();
    redraw();
    if (buffer_.text() == before) return;
    if (const auto tell = on_change) tell();
}

void TextField::select_all() {
    edit([](TextBuffer& buffer) { buffer.select(0, buffer.text().size()); });
}

void TextField::write(std::string_view text) {
    if (read_only_) return;
    edit([&](TextBuffer& buffer) { buffer.insert(accepted(text, one_line_), max_length_); });
}

bool TextField::type(const TextEvent& event) {
    if (!event.composing)
        write(event.text);
    else if (!read_only_)
        edit([&](TextBuffer& buffer) { buffer.compose(accepted(event.text, one_line_), max_length_); });
    return true;
}

// What can't stand here is left out of what is new, not of the rest. The host then hears that they differ.
bool TextField::type(const Written& written) {
    if (read_only_) return true;
    edit([&](TextBuffer& buffer) {
        const auto [from, to, fresh] = difference(buffer.text(), written.text);
        buffer.select(from, to);
        buffer.insert(accepted(fresh, one_line_), max_length_);
        if (buffer.text() == written.text) buffer.set(written);
    });
    return true;
}

bool TextField::key(const KeyEvent& event) {
    if (event.key == Key::tab || event.key == Key::escape) return false;
    if (one_line_ && (event.key == Key::up || event.key == Key::down)) return false;
    if (event.key == Key::enter) {
        if (!one_line_)
            write("\n");
        else if (const auto tell = on_submit; tell && !event.repeated)
            tell();
        return true;
    }
    if (!edit_key(event) && event.control && ui()) {
        Host& host = ui()->host();
        const std::string chosen(masked_ ? std::string_view() : buffer_.selection());
        if (event.key == Key::a) select_all();
        if ((event.key == Key::c || event.key == Key::x) && !chosen.empty()) host.set_clipboard(chosen);
        if (event.key == Key::x && !chosen.empty()) write({});
        if (event.key == Key::v) write(host.clipboard());
    }
    return true;  // letters that follow as text are the field's, not the world's
}

bool TextField::edit_key(const KeyEvent& event) {
    const std::string& text = buffer_.text();
    const std::size_t caret = buffer_.caret(), row = lines().line_of(shown(caret));
    const auto end_of_row = [&](bool start) {
        const auto& line = lines().lines()[row];
        return one_line_ ? (start ? 0 : text.size()) : start ? line.from : line.to;
    };
    const auto next_row = [&](double step) {
        const Vec2 at = lines().place_of(caret);
        return lines().position_at({at.x, at.y + (step + 0.5) * lines().lettering().line_height()});
    };
    const auto move = [&](std::size_t to) {
        edit([&](TextBuffer& buffer) { buffer.move(to, event.shift); });
        return true;
    };
    const auto erase = [&](std::size_t to) {
        if (!read_only_) edit([&](TextBuffer& buffer) { buffer.erase(to); });
        return true;
    };
    const std::size_t before = event.control ? buffer_.previous_word() : caret_before(text, caret);
    const std::size_t after = event.control ? buffer_.next_word() : caret_after(text, caret);
    switch (event.key) {
        case Key::left:
            return move(before);
        case Key::right:
            return move(after);
        case Key::home:
            return move(event.control ? 0 : end_of_row(true));
        case Key::end:
            return move(event.control ? text.size() : end_of_row(false));
        case Key::up:
            return move(next_row(-1));
        case Key::down:
            return move(next_row(1));
        case Key::backspace:
            return erase(before);
        case Key::del:
            return erase(after);
        default:
            return false;
    }
}

bool TextField::pointer(const PointerEvent& event) {
    if (event.phase == Phase::press) {
        if (event.button != 1) return true;
        selecting_ = true;
        const std::size_t at = position_at(event.position);
        edit([&](TextBuffer& buffer) {
            if (event.clicks == 1)
                buffer.move(at);
            else if (event.clicks == 2 && !masked_)
                buffer.select_word(at);
            else
                buffer.select(0, buffer.text().size());
        });
    } else if (event.phase == Phase::move && selecting_) {
        edit([&](TextBuffer& buffer) { buffer.move(position_at(event.position), true); });
    } else if (event.phase != Phase::move) {
        selecting_ = false;
    }
    return true;
}

bool TextField::wheel(const WheelEvent& event) {
    const double most = std::max(0.0, lines().height() - inside().height), before = scroll_.y;
    scroll_.y =
        one_line_ ? 0 : std::clamp(scroll_.y + event.steps.y * 3 * lines().lettering().line_height(), 0.0, most);
    redraw();
    return scroll_.y != before;
}

// Where the text is.

Rect TextField::inside() const {
    const Insets& around = look(&Look::normal).margins;
    Rect inside{around.left, around.top, size().x - around.left - around.right, size().y - around.top - around.bottom};
    const double line = lettering().line_height();
    if (one_line_) inside = {inside.x, std::floor((size().y - line) / 2), inside.width, line};
    return inside;
}

const TextLines& TextField::lines() const {
    std::string dots;
    if (masked_)
        for (std::size_t i = count_characters(buffer_.text()); i > 0; --i) dots += mask;
    lines_.set(lettering(), masked_ ? dots : buffer_.text(),
               one_line_ ? std::numeric_limits<double>::infinity() : inside().width);
    return lines_;
}

std::size_t TextField::shown(std::size_t position) const {
    return masked_ ? count_characters(std::string_view(buffer_.text()).substr(0, position)) * mask.size() : position;
}

std::size_t TextField::position_at(Vec2 point) const {
    const std::size_t found = lines().position_at(point - inside().position() + scroll_);
    if (!masked_) return found;
    std::size_t position = 0;
    for (std::size_t i = 0; i < found / mask.size(); ++i) position = after_character(buffer_.text(), position);
    return position;
}

Rect TextField::caret_area() const {
    if (one_line_) return {0, 0, size().x, size().y};
    const Vec2 at = lines().place_of(buffer_.caret()) - scroll_ + inside().position();
    return {0, at.y - 4, size().x, lines().lettering().line_height() + 8};
}

// As little as needed, and never past the end of the text.
void TextField::scroll_to_caret() {
    constexpr double caret_width = 2;
    const auto follow = [](double scroll, double from, double to, double whole, double room) {
        return std::clamp(std::min(std::max(scroll, to - room), from), 0.0, std::max(0.0, whole - room));
    };
    const Vec2 at = lines().place_of(shown(buffer_.caret())), end = lines().place_of(lines().text().size());
    const double line = lines().lettering().line_height();
    const Rect room = inside();
    scroll_.x = one_line_ ? follow(scroll_.x, at.x, at.x + caret_width, end.x + caret_width, room.width) : 0;
    scroll_.y = one_line_ ? 0 : follow(scroll_.y, at.y, at.y + line, lines().height(), room.height);
}

double TextField::measure_width() const {
    const Insets& around = look(&Look::normal).margins;
    const Lettering letters = lettering();
    const double words = std::ceil(letters.width(placeholder_)) + beside_caret;
    return std::max(4 * letters.line_height(), words) + around.left + around.right;
}

double TextField::measure_height(double) const {
    const Insets& around = look(&Look::normal).margins;
    return std::ceil(lettering().line_height() * (one_line_ ? 1 : 3)) + around.top + around.bottom;
}

void TextField::draw(const Painter& painter) const {
    const Rect whole{0, 0, size().x, size().y}, room = inside();
    look(!enabled() ? &Look::disabled : hovered() ? &Look::hover : &Look::normal).draw(painter, whole);

    const TextLines& all = lines();
    const Lettering& letters = all.lettering();
    Painter pen = painter.clipped({room.x, room.y, room.width, room.height}).moved(room.position() - scroll_);
    if (has_focus())
        all.draw_selection(pen, shown(buffer_.selection_start()), shown(buffer_.selection_end()),
                           look(&Look::selection));
    if (buffer_.text().empty())
        letters.draw(pen, letters.shorten(placeholder_, room.width - beside_caret), scroll_ + Vec2{beside_caret, 0},
                     look(&Look::placeholder));
    const Color ink = look(enabled() && !read_only_ ? &Look::text : &Look::text_disabled);
    for (std::size_t i = 0; i < all.lines().size(); ++i) {
        const double top = static_cast<double>(i) * letters.line_height();
        if (top + letters.line_height() < scroll_.y || top > scroll_.y + room.height) continue;
        const auto [from, to] = all.lines()[i];
        letters.draw(pen, std::string_view(all.text()).substr(from, to - from), {0, top}, ink);
    }
    const Written& now = buffer_.written();
    all.draw_underline(pen, shown(now.composed_from), shown(now.composed_to), ink);
    if (!has_focus()) return;
    const Vec2 caret = all.place_of(shown(buffer_.caret()));
    if (ui()->caret_shown() && !read_only_) pen.rect({caret.x, caret.y, 2, letters.line_height()}, look(&Look::caret));
    look(&Look::focus).draw(painter, whole);
}

}  // namespace engine
