/*
 * Keeps a number on a grid of steps and mirrors it in an editable text. Buttons, arrow keys and
 * the wheel go through move(), which snaps the number, rewrites the text and tells on_change if
 * the value differs. Typing goes through read(), which leaves the text alone, so write() tidies it
 * on submit or once the focus is gone.
 */
#include "engine/ui/number_field.h"

#include <fmt/format.h>

#include <cstdlib>

#include "engine/ui/button.h"

namespace engine {

// Shows the value again when the player turns to something else.
class NumberField::Digits final : public LineEdit {
public:
    explicit Digits(NumberField& owner) : owner_(owner) {
        set_text_kind(TextKind::number);
        on_change = [this] { owner_.read(); };
        on_submit = [this] { owner_.write(); };
    }
    bool wheel(const WheelEvent& event) override {
        // Without the focus the wheel is left to the controls around, so a list can be scrolled
        // past the field without changing it.
        if (!has_focus()) return false;
        owner_.move(owner_.value_ - event.steps.y * owner_.steps_.step);
        return true;
    }
    void state_changed() override {
        if (!has_focus()) owner_.write();
        LineEdit::state_changed();
    }

private:
    NumberField& owner_;
};

NumberField::NumberField(double from, double to, double step, double value, std::function<void(double)> tell)
    : Row(4), on_change(std::move(tell)), steps_{from, to, step} {
    add<Button>("-", [this] { move(value_ - steps_.step); }).set_accessible_name("Less");
    field_ = &add<Digits>(*this);
    field_->expand({1, 0});
    add<Button>("+", [this] { move(value_ + steps_.step); }).set_accessible_name("More");
    // Writes into field_, so the children have to exist by now.
    set_value(value);
}

void NumberField::set_value(double value) {
    value_ = steps_.nearest(value);
    write();
}

void NumberField::move(double value) {
    const double before = value_;
    set_value(value);
    if (value_ == before) return;
    if (const auto tell = on_change) tell(value_);
}

void NumberField::read() {
    const std::string typed(field_->text());
    char* end = nullptr;
    const double value = std::strtod(typed.c_str(), &end), step = steps_.nearest(value);
    // With 0 to 10 in steps of 0.5, "2.5" is taken. "2.3" would snap to 2.5, which is 0.2 away
    // where only 0.0005 is allowed, so it changes nothing; nor do "12", "3x" or an empty text.
    const bool fits = !typed.empty() && *end == 0 && std::abs(value - step) < steps_.step / 1000;
    if (!fits || step == value_) return;
    value_ = step;
    if (const auto tell = on_change) tell(value_);
}

void NumberField::write() {
    const std::string shown = fmt::format("{:.10g}", value_);
    if (field_->text() != shown) field_->set_text(shown);
}

bool NumberField::key(const KeyEvent& event) {
    if (event.key != Key::up && event.key != Key::down) return false;
    move(value_ + (event.key == Key::up ? steps_.step : -steps_.step));
    return true;
}

}  // namespace engine
