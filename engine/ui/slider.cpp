/*
 * Turns positions on a line into values on a grid of steps, and back into something to draw. In
 * the slider, pointer and keys go through move(), which tells on_change only of a real change,
 * whereas set_value() and set_end() are silent. The progress bar has no input and clamps its value
 * to 0 and full_.
 */
#include "engine/ui/slider.h"

#include <fmt/format.h>

namespace engine {

// The steps count from the start of the range, and its end can be reached even off the grid. With
// 0 to 10 in steps of 4, 9 becomes 8, while 10 rounds to 12 and is cut back to 10. The step must
// not be zero.
double Steps::nearest(double value) const {
    return std::min(to, from + std::round((std::clamp(value, from, to) - from) / step) * step);
}

Slider::Slider(double from, double to, double step, double value, std::function<void(double)> tell)
    : Control(Kind::slider), on_change(std::move(tell)), steps_{from, to, step}, value_(from) {
    set_pointer_use(PointerUse::stop);
    set_focusable(true);
    set_cursor(Cursor::hand);
    set_value(value);
}

void Slider::set_value(double value) {
    value_ = steps_.nearest(value);
    redraw();
}

void Slider::set_end(double to) {
    steps_.to = to;
    // Snaps the old value again, as it may lie beyond the new end.
    set_value(value_);
}

void Slider::move(double value) {
    const double before = value_;
    set_value(value);
    if (value_ == before) return;
    if (const auto tell = on_change) tell(value_);
}

double Slider::grip() const { return look(&Look::thickness) * 2; }

bool Slider::pointer(const PointerEvent& event) {
    if (event.phase == Phase::press) held_ = event.button == 1;
    // Worked out before held_ is cleared, so that a release still sets the value at its position
    // and then calls on_release. A cancel does neither.
    const bool moves = held_ && event.phase != Phase::cancel;
    if (event.phase == Phase::release || event.phase == Phase::cancel) held_ = false;
    // The middle of the grip follows the pointer: at 110 on a width of 220 with a grip of 20, it
    // is (110 - 10) / 200, half of the range. move() clamps what lies beyond the ends.
    if (moves)
        move(steps_.from +
             (event.position.x - grip() / 2) / std::max(1.0, size().x - grip()) * (steps_.to - steps_.from));
    if (const auto tell = moves && !held_ ? on_release : nullptr) tell();
    return true;
}

bool Slider::key(const KeyEvent& event) {
    if (event.key == Key::left) return move(value_ - steps_.step), true;
    if (event.key == Key::right) return move(value_ + steps_.step), true;
    if (event.key == Key::home) return move(steps_.from), true;
    if (event.key == Key::end) return move(steps_.to), true;
    return false;
}

void Slider::draw(const Painter& painter) const {
    const double thick = look(&Look::thickness), top = std::floor((size().y - thick) / 2);
    // The lower limit keeps a range without length from dividing by zero.
    const double at =
        std::round((size().x - grip()) * (value_ - steps_.from) / std::max(1e-9, steps_.to - steps_.from));
    const bool lit = held_ || hovered() || shows_focus();
    look(&Look::track).draw(painter, {0, top, size().x, thick});
    look(&Look::fill).draw(painter, {0, top, at + grip() / 2, thick});
    look(lit ? &Look::hover : &Look::normal).draw(painter, {at, std::floor((size().y - grip()) / 2), grip(), grip()});
    if (shows_focus()) look(&Look::focus).draw(painter, {0, 0, size().x, size().y});
}

void ProgressBar::set_value(double value) {
    value = std::clamp(value, 0.0, full_);
    if (value == value_) return;
    value_ = value;
    redraw();
}

void ProgressBar::draw(const Painter& painter) const {
    const Rect whole{0, 0, size().x, size().y};
    look(&Look::track).draw(painter, whole);
    const double length = std::round(whole.width * value_ / full_);
    if (length > 0) look(&Look::fill).draw(painter, {0, 0, length, whole.height});
    if (!percent_) return;
    // Rounded down, so that 99.9 of 100 shows 99% and only a full bar says 100%.
    const std::string text = fmt::format("{:.0f}%", std::floor(100 * value_ / full_));
    const Lettering letters = lettering();
    letters.draw(
        painter, text,
        {std::floor((whole.width - letters.width(text)) / 2), std::floor((whole.height - letters.line_height()) / 2)},
        look(&Look::text));
}

}  // namespace engine
