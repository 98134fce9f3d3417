// How keys reach the controls, and how they lead from one to the next.
#include "engine/ui/ui.h"

namespace engine {

Control* Ui::focus() const {
    Control* control = focus_.get();
    if (!control || !control->shown()) return nullptr;
    const Layer* last = barrier();
    for (std::size_t i = root_.children().size(); i-- > 0;) {
        if (control->within(layer(i))) return control;
        if (&layer(i) == last) break;  // it has the focus again when that goes
    }
    return nullptr;
}

void Ui::notice(const InputEvent& event) {
    const auto* key = std::get_if<KeyEvent>(&event);
    const auto* pointer = std::get_if<PointerEvent>(&event);
    if (pointer && pointer->phase == Phase::press) by_keys_ = false;
    if (pointer || std::holds_alternative<TouchEvent>(event)) fingers_ = !pointer;
    if (!key || !key->pressed || key->repeated) return;
    constexpr double pause = 0.5;  // seconds; who strikes on and on presses faster
    if (since_key_ >= pause) hasty_ = false;
    since_key_ = 0;
    by_keys_ = true;
    hide_tooltip();
}

void Ui::offer_focus(Control* control) {
    set_focus(control);
    offered_ = focus_;
    hasty_ = true;
    show_focus(by_keys_);
}

void Ui::set_focus(Control* control) {
    offered_ = {};
    if (control && !control->shown()) control = nullptr;
    if (control == focus_.get()) return;
    const Handle<Control> before = std::exchange(focus_, Handle<Control>(control));
    blink_ = 0;
    follow_focus_ = true;
    if (before) before->state_changed();
    if (control) control->state_changed();
}

void Ui::tell_host() {
    settle();
    Control* field = focus();
    const TextKind kind = field ? field->text_kind() : TextKind::none;
    if (kind == TextKind::none) {
        if (field && field == typed_.get()) return;  // it is busy, and keeps the keyboard
        if (std::exchange(typing_, false)) host_.end_typing();
        typed_ = {};
        return;
    }
    // Browsers let a keyboard appear when the finger is lifted.
    const auto holds = [field](const Pointer& pointer) { return pointer.holder.get() == field; };
    if (field != typed_.get() && std::any_of(pointers_.begin(), pointers_.end(), holds)) return;
    const bool opens = std::exchange(tapped_, false) || field != typed_.get();
    typed_ = *field;
    typing_ = true;
    const double scale = view_.physical_per_logical;
    const Rect at = field->global_rect();
    host_.type_into(kind, {at.x * scale, at.y * scale, at.width * scale, at.height * scale}, *field->written(), opens);
}

bool Ui::key(const KeyEvent& event) {
    if (!event.pressed) return false;  // the world must learn of each release
    blink_ = 0;
    Control* focused = focus();
    const bool presses = event.key == Key::enter || event.key == Key::space;
    if (presses && hasty_ && offers_focus() && focused->text_kind() == TextKind::none) return true;
    for (Control* at = focused; at; at = at->parent())
        if (at->key(event)) return true;

    Layer* last = barrier();
    Window* window = top_window();
    if (event.key == Key::escape && window && (!last || last == window)) {
        if (!event.repeated) window->request_close();
        return true;
    }
    if (last && !focused && last->key(event)) return true;
    if (focused || last) {
        if (event.key == Key::tab) return step_focus(event.shift);
        const Vec2 direction = event.key == Key::left    ? Vec2{-1, 0}
                               : event.key == Key::right ? Vec2{1, 0}
                               : event.key == Key::up    ? Vec2{0, -1}
                               : event.key == Key::down  ? Vec2{0, 1}
                                                         : Vec2{};
        if (direction != Vec2{} && move_focus(direction)) return true;
    }
    return last;
}

std::vector<Control*> Ui::stops() const {
    std::vector<Control*> found;
    Control* scope = barrier();
    if (const Control* at = focus(); !scope && at) {
        while (at->parent() != &root_) at = at->parent();
        scope = const_cast<Control*>(at);
    }
    if (scope)
        scope->each([&found](Control& control) {
            if (control.focusable() && control.enabled() && control.shown()) found.push_back(&control);
        });
    return found;
}

void Ui::show_focus(bool shown) {
    if (std::exchange(focus_shown_, shown) == shown) return;
    if (Control* focused = focus()) focused->redraw();
}

void Ui::lead_focus(Control& control) {
    show_focus(true);
    set_focus(&control);
    pointed.emit(control);
}

bool Ui::step_focus(bool back) {
    const auto all = stops();
    if (all.empty()) return true;
    const auto at = std::find(all.begin(), all.end(), focus());
    const std::size_t count = all.size(), place = static_cast<std::size_t>(at - all.begin());
    lead_focus(*(at == all.end() ? (back ? all.back() : all.front()) : all[(place + (back ? count - 1 : 1)) % count]));
    return true;
}

// The nearest in that direction; a step aside counts double.
bool Ui::move_focus(Vec2 direction) {
    const Control* from = focus();
    if (!from) return step_focus(false);
    Control* best = nullptr;
    double best_way = std::numeric_limits<double>::infinity();
    for (Control* to : stops()) {
        const Vec2 way = to->global_rect().center() - from->global_rect().center();
        const double ahead = way.x * direction.x + way.y * direction.y;
        const double aside = std::abs(way.x * direction.y) + std::abs(way.y * direction.x);
        if (to == from || ahead <= aside / 4 || ahead + 2 * aside >= best_way) continue;
        best = to;
        best_way = ahead + 2 * aside;
    }
    if (best) lead_focus(*best);
    return best;
}

}  // namespace engine
