/*
 * Turns pointer and key events into presses, holds and drags, and measures and draws the button.
 * Pointer events set whether it is down and whether the pointer is above it; tick() counts from
 * that towards a hold. A hold or a drag clears the first of these, which is what keeps the release
 * after it from pressing. Pointer and keys both end in press(). Measuring and drawing share the
 * same widths, less the strip at the right that a derived kind claims through mark_width().
 */
#include "engine/ui/button.h"

#include "engine/ui/ui.h"

namespace engine {

struct Button::Dragging {
    Ghost make_ghost;
    std::function<void(Vec2)> on_drop;
    Vec2 start{};
    Owned<Layer> ghost{};  // while it is under way
};

// Defined here because the pointer to Dragging can only be destroyed where that type is complete.
Button::~Button() = default;

Button::Button(std::string text, std::function<void()> action, Kind kind)
    : Control(kind), on_press(std::move(action)), text_(std::move(text)) {
    set_pointer_use(PointerUse::stop);
    set_focusable(true);
    set_cursor(Cursor::hand);
}

void Button::press() {
    if (!enabled()) return;
    const Handle<Button> self(*this);  // a listener may discard it
    if (toggles_) set_on(!on_);
    // The listener is called from a copy, which lives on even if it replaces on_toggle or discards
    // the button. The state has changed by then, so it sees the new one. After it, on_press is
    // looked at only if the button is still there.
    if (const auto tell = on_toggle; tell && toggles_) tell(on_);
    if (const auto tell = self ? on_press : nullptr) tell();
}

void Button::set_text(std::string text) {
    if (text == text_) return;
    text_ = std::move(text);
    remeasure();
    dress();
}

void Button::set_icon(std::optional<Icon> icon) {
    icon_ = std::move(icon);
    remeasure();
}

void Button::set_icon_above(bool above) {
    if (above == icon_above_) return;
    icon_above_ = above;
    remeasure();
}

void Button::set_on(bool on) {
    if (on == on_) return;
    on_ = on;
    redraw();
}

bool Button::pointer(const PointerEvent& event) {
    if (event.phase == Phase::press && event.button == 2 && on_hold) return hold(), true;
    // Only presses are sorted by button; moves and releases go on whatever button they name.
    if (event.phase == Phase::press && event.button != 1) return false;
    if (dragging_ && drag(event)) return true;
    // Taken before the update, since a release clears `down_` and could no longer tell that the
    // button was held.
    const bool was_held = held();
    over_ = Rect{0, 0, size().x, size().y}.contains(event.position);
    if (event.phase != Phase::move) down_ = event.phase == Phase::press;
    if (held() != was_held) redraw();
    if (event.phase == Phase::press && ui()) ui()->pressed.emit(*this);
    if (event.phase == Phase::press && on_hold) held_for_ = 0, animate();
    const Phase acts = at_once_ ? Phase::press : Phase::release;
    // A release counts only if the button was held until then and the pointer is still above it,
    // so sliding off and letting go does nothing. This comes last, as a listener may discard the
    // button.
    if (event.phase == acts && over_ && (was_held || at_once_)) press();
    return true;
}

bool Button::tick(double seconds) {
    if (!held()) return false;
    // With a hold time of 0.5 the cap makes it at least five ticks, however long each took.
    held_for_ += std::min(seconds, 0.1);  // a picture that came late makes no hold of a tap
    if (held_for_ < hold_time_) return true;
    hold();
    return false;
}

void Button::hold() {
    // Cleared before the listener runs, so the release that follows finds nothing held.
    down_ = false;
    redraw();
    if (const auto tell = on_hold) tell();
}

void Button::set_dragging(Ghost ghost, std::function<void(Vec2)> on_drop) {
    dragging_ = std::make_unique<Dragging>(Dragging{std::move(ghost), std::move(on_drop)});
}

bool Button::drag(const PointerEvent& event) {
    constexpr double threshold = 8;
    const Vec2 at = to_view(event.position);
    Owned<Layer>& ghost = dragging_->ghost;
    if (event.phase == Phase::press) dragging_->start = at;
    // A drag needs the button still down, so none starts after a hold. Clearing `down_` also ends
    // the count towards a hold and keeps further moves from making a second ghost.
    if (event.phase == Phase::move && down_ && (at - dragging_->start).length() > threshold) {
        down_ = false;
        redraw();
        ghost = ui()->add<Layer>(Layer::ghosts);
        ghost->insert(dragging_->make_ghost());
    }
    // Until there is a ghost, the event is handled as an ordinary press, so a small wobble still
    // counts as one.
    if (!ghost) return false;
    if (event.phase == Phase::move) {  // a finger would hide it, so it stands above that
        Control& shown = *ghost->children().front();
        const Vec2 size = shown.least_size();
        // The place is reckoned from the middle of the view: in one of 800 by 600, a pointer at
        // 500, 300 gives 100, 0. A touch raises it by the ghost's own height.
        shown.attach({0.5, 0.5}, at - ui()->view().size / 2 - Vec2{0, event.from_touch ? size.y : 0}, size);
        return true;
    }
    // The ghost is gone before on_drop hears of it. If something other than a release ends the
    // drag, nothing is dropped.
    ghost.reset();
    if (event.phase != Phase::release) return true;
    if (const auto tell = dragging_->on_drop) tell(at);
    return true;
}

bool Button::key(const KeyEvent& event) {
    if (event.key != Key::enter && event.key != Key::space) return false;
    // Repeats are swallowed, so a key kept down presses once.
    if (event.repeated) return true;
    if (ui()) ui()->pressed.emit(*this);
    press();
    return true;
}

const StyleBox& Button::ground() const {
    // The first state that holds wins. A button that is on looks pressed even when let go, unless
    // it has a mark to show that instead.
    return look(!enabled() ? &Look::disabled : sunken() ? &Look::pressed : hovered() ? &Look::hover : &Look::normal);
}

Color Button::ink() const {
    const Color ink = look(&Look::text);
    if (!enabled()) return look(&Look::text_disabled, ink);
    if (sunken()) return look(&Look::text_pressed, ink);
    if (hovered()) return look(&Look::text_hover, ink);
    return shows_focus() ? look(&Look::text_focus, ink) : ink;
}

double Button::content_width() const {
    const Lettering letters = lettering();
    double text = std::ceil(letters.width(text_));
    // Each blank is tried as the break, and the narrowest result is kept. If every letter were 1
    // wide, "Save all files" would need 8: "Save all" above "files" beats "Save" above "all files"
    // with 9.
    if (icon_above_)  // two lines are enough for the words
        for (std::size_t blank = text_.find(' '); blank != std::string::npos; blank = text_.find(' ', blank + 1))
            text = std::min(text, std::ceil(std::max(letters.width(std::string_view(text_).substr(0, blank)),
                                                     letters.width(std::string_view(text_).substr(blank + 1)))));
    if (!icon_) return text;
    return icon_above_ ? std::max(text, icon_->size.x) : text + (text > 0 ? look(&Look::gap) : 0) + icon_->size.x;
}

double Button::measure_width() const {
    // Measured with the normal look whatever the state is, so hovering or pressing doesn't change
    // the size asked for.
    const Insets& around = look(&Look::normal).margins;
    return std::ceil(content_width() + mark_width() + around.left + around.right);
}

double Button::measure_height(double width) const {
    const Insets& around = look(&Look::normal).margins;
    const double line = std::ceil(lettering().line_height()), icon = icon_ ? icon_->size.y : 0;
    const double content =
        icon_above_ ? icon + line * double(tile_lines(width - around.left - around.right - mark_width()).size())
                    : std::max(text_.empty() ? 0 : line, icon);
    return content + around.top + around.bottom;
}

std::vector<std::string> Button::tile_lines(double width) const {
    if (text_.empty()) return {};
    const Lettering letters = lettering();
    auto lines = letters.wrap(text_, width);
    // Words that need more than two lines become a single shortened one, which keeps the height
    // within two.
    if (lines.size() > 2) lines = {letters.shorten(text_, width)};
    return lines;
}

double Button::room() const {
    const Insets& around = ground().margins;
    return size().x - around.left - around.right - mark_width();
}

double Button::start_of(double width) const {
    const double free = room() - width;
    // Centred content that is too wide starts at the margin instead of left of it. With a room of
    // 100 and a width of 31, it starts 34 after the margin.
    return ground().margins.left + (text_align_ == Align::center ? std::max(0.0, std::floor(free / 2))
                                    : text_align_ == Align::end  ? free
                                                                 : 0);
}

void Button::draw(const Painter& painter) const {
    const Rect whole{0, 0, size().x, size().y};
    ground().draw(painter, whole);
    icon_above_ ? draw_tile(painter) : draw_line(painter);
    if (shows_focus()) look(&Look::focus).draw(painter, whole);
}

void Button::draw_icon(const Painter& painter, Vec2 at) const {
    icon_->draw(enabled() ? painter : painter.faded(0.5f), at);
}

void Button::draw_line(const Painter& painter) const {
    const Lettering letters = lettering();
    // The width is cut to the room, so a text too long for it starts at the margin in any
    // alignment and is shortened below.
    double left = start_of(std::min(room(), content_width())), text_room = room();
    if (icon_) {
        draw_icon(painter, {left, std::floor((size().y - icon_->size.y) / 2)});
        left += icon_->size.x + look(&Look::gap), text_room -= icon_->size.x + look(&Look::gap);
    }
    const std::string seen = letters.width(text_) <= text_room ? text_ : letters.shorten(text_, text_room);
    letters.draw(painter, seen, {left, std::floor((size().y - letters.line_height()) / 2)}, ink());
}

// The icon above the words, which go on below each other.
void Button::draw_tile(const Painter& painter) const {
    const Lettering letters = lettering();
    const std::vector<std::string> lines = tile_lines(room());
    const double picture = icon_ ? icon_->size.y : 0, words = letters.line_height() * double(lines.size());
    // Icon and words are centred as one block from top to bottom, while across each line is
    // aligned by itself.
    double top = std::floor((size().y - picture - words) / 2);
    if (icon_) draw_icon(painter, {start_of(icon_->size.x), top});
    top += picture;
    for (const std::string& line : lines) {
        letters.draw(painter, line, {start_of(letters.width(line)), top}, ink());
        top += letters.line_height();
    }
}

CheckBox::CheckBox(std::string text, bool on, std::function<void(bool)> tell)
    : Button(std::move(text), {}, Kind::toggle) {
    // The first state is set before the listener is stored, and set_on() tells nobody anyway.
    set_toggling(true);
    set_on(on);
    set_text_align(Align::start);
    on_toggle = std::move(tell);
}

// Being above 0, this also keeps the box from looking sunken while it is on.
double CheckBox::mark_width() const { return std::ceil(lettering().line_height()) + look(&Look::gap); }

void CheckBox::draw(const Painter& painter) const {
    Button::draw(painter);
    Painter pen = painter;
    const double edge = std::ceil(lettering().line_height()) - 4;
    // The box ends at the right margin, inside the strip that mark_width() kept free of text.
    const Rect box{size().x - look(&Look::normal).margins.right - edge, std::floor((size().y - edge) / 2), edge, edge};
    pen.frame(box, ink(), 2);
    if (on()) pen.rect(box.grown(-4), look(&Look::caret));
}

}  // namespace engine
