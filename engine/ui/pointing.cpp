// How the mouse and fingers reach the controls.
#include "engine/ui/scroll_area.h"
#include "engine/ui/ui.h"

namespace engine {
namespace {

constexpr int mouse = -1;  // as a pointer's id; fingers have their own from 0

template <class Event>
Event inside(const Control& control, Event event) {
    event.position = control.to_local(event.position);
    return event;
}

}  // namespace

// The topmost visible modal layer, or null. Later children of the root lie on top, so the search
// runs backwards.
Layer* Ui::barrier() const {
    for (std::size_t i = root_.children().size(); i-- > 0;)
        if (layer(i).visible() && layer(i).modal()) return &layer(i);
    return nullptr;
}

Control* Ui::under(Vec2 point) const {
    const Layer* last = barrier();
    for (std::size_t i = root_.children().size(); i-- > 0;) {
        if (Control* found = layer(i).hit(point)) return found;
        // The modal layer has been asked itself; what lies beneath it is out of reach.
        if (&layer(i) == last) break;
    }
    return nullptr;
}

bool Ui::input(const InputEvent& event) {
    settle();
    if (const auto* pressed_key = std::get_if<KeyEvent>(&event)) return key(*pressed_key);
    if (const auto* typed = std::get_if<TextEvent>(&event)) return focus() && focus()->type(*typed);
    // Taken only while the focus is still on the control in typed_, or it would end up in the text
    // of another one.
    if (const auto* written = std::get_if<Written>(&event))
        return focus() && focus() == typed_.get() && focus()->type(*written);
    if (const auto* wheel = std::get_if<WheelEvent>(&event)) return roll(*wheel);
    if (const auto* touch = std::get_if<TouchEvent>(&event)) {
        mouse_.reset();
        hover(nullptr);
        // The answer is kept for a PointerEvent from the same touch, which gets it without being
        // handled a second time.
        finger_used_ =
            point(touch->index, {touch->phase, touch->phase == Phase::move ? 0 : 1, touch->position, 1, true});
        return finger_used_;
    }
    const auto& moved = std::get<PointerEvent>(event);
    if (moved.from_touch) return finger_used_;  // its TouchEvent has done it
    mouse_ = moved.position;
    still_ = 0;
    used_ |= moved.phase == Phase::press;
    tooltip_.reset();
    return point(mouse, moved);
}

// Follows a pointer from its press to its release or cancel. In between, its events go to the
// holder that press() found, wherever the pointer is, and the result says whether the interface
// has used them.
bool Ui::point(int id, const PointerEvent& event) {
    const auto known = std::find_if(pointers_.begin(), pointers_.end(), [id](const Pointer& p) { return p.id == id; });
    if (event.phase == Phase::press) {
        if (known != pointers_.end()) return known->used;  // another button of the mouse
        pointers_.push_back(press(id, event));
        return pointers_.back().used;
    }
    // Nothing is pressed: the mouse hovers, and a finger without a known press is ignored.
    if (known == pointers_.end()) {
        if (id != mouse) return false;
        Control* above = under(event.position);
        hover(above);
        if (above) above->pointer(inside(*above, event));
        return above;
    }
    if (event.phase == Phase::move) {
        drag(*known, event);
        return known->used;
    }
    // Copied and taken out of the list before the holder hears of it, since its reaction may run
    // code that changes pointers_ and makes the iterator invalid.
    const Pointer ended = *known;
    pointers_.erase(known);
    tapped_ |= ended.holder && ended.holder.get() == typed_.get();
    if (ended.holder && ended.holder->shown()) ended.holder->pointer(inside(*ended.holder, event));
    return ended.used;
}

// From the innermost control outwards, until one uses it or lets nothing pass. What lies below has its turn last.
Ui::Pointer Ui::press(int id, const PointerEvent& event) {
    show_focus(false);
    const Layer* last = barrier();
    // Asked before any control, and only while no modal layer is in the way. If on_press_outside
    // returns true the pointer counts as used but has no holder, so its later moves and its
    // release reach nobody.
    if (const Window* window = top_window(); window && !last && !window->rect().contains(event.position))
        if (const auto tell = window->on_press_outside; tell && tell(event.position))
            return {id, event.position, true, {}};
    for (std::size_t i = root_.children().size(); i-- > 0;) {
        const bool ends = &layer(i) == last;
        for (Control* control = layer(i).hit(event.position); control; control = control->parent()) {
            // Made before the offer, so that it is empty afterwards if the press has freed the
            // control.
            const Handle<Control> holder(control);
            const auto holds = [control](const Pointer& p) { return p.holder.get() == control; };
            if (std::ranges::any_of(pointers_, holds))
                return {id, event.position, true, {}};  // it has one finger's ear
            if (offer(*control, event)) return {id, event.position, true, holder};
        }
        // A layer above the barrier lets pass what none of its controls took. The barrier swallows
        // it, within its rectangle or not.
        if (!ends) continue;
        if (auto* window = dynamic_cast<Window*>(&layer(i)); window && !window->rect().contains(event.position))
            pressed_outside.emit(*window);
        return {id, event.position, true, {}};
    }
    set_focus(nullptr);  // the player turns to the world
    return {id, event.position, false, {}};
}

bool Ui::offer(Control& control, const PointerEvent& event) {
    if (control.pointer_use() == PointerUse::ignore) return false;
    if (control.focusable() && control.enabled()) {
        set_focus(&control);
        follow_focus_ = control.text_kind() != TextKind::none;  // nothing else moves away under the pointer
    }
    const Handle<Control> asked(control);
    // A disabled control isn't told, yet with PointerUse::stop it still keeps the press from what
    // lies around and behind it.
    const bool used = control.enabled() && control.pointer(inside(control, event));
    // A control freed by its own press counts as having used it; otherwise press() would ask a
    // dead object for its parent.
    return used || !asked || control.pointer_use() == PointerUse::stop;
}

// Passes a move to the holder, unless a scroll area around it takes the finger over. That needs a
// way longer than the dead zone and room to scroll in that direction: with a dead zone of 10, a
// finger 10 away still belongs to the holder, and one 11 away may scroll.
void Ui::drag(Pointer& pointer, const PointerEvent& event) {
    Control* holder = pointer.holder.get();
    if (!holder || !holder->shown()) return;
    const Vec2 way = event.position - pointer.start;
    if (event.from_touch && !holder->keeps_drag()) {
        for (Control* at = holder; at; at = at->parent()) {
            auto* area = dynamic_cast<ScrollArea*>(at);
            // The holder is a scroll area and has the finger already, so the ones around it don't
            // compete.
            if (area == holder) break;
            if (!area || way.length() <= area->dead_zone() || !area->can_scroll(way)) continue;
            // Ends the press for the old holder, which will get neither further moves nor the
            // release.
            holder->pointer({Phase::cancel, 0, holder->to_local(event.position), 1, true});
            pointer.holder = *area;
            // Pressed where the finger started, not where it is now, so that the move sent below
            // scrolls by the whole way, dead zone included.
            area->pointer(inside(*area, PointerEvent{Phase::press, 1, pointer.start, 1, true}));
            break;
        }
    }
    if (pointer.holder) pointer.holder->pointer(inside(*pointer.holder, event));
}

void Ui::drop_hidden() {
    // The holder is emptied before it is told, so it gets one cancel and nothing after it. The
    // pointer stays in the list until its own release.
    for (Pointer& pointer : pointers_)
        if (pointer.holder && !pointer.holder->shown())
            std::exchange(pointer.holder, {})->pointer({Phase::cancel, 0, {}, 1, pointer.id != mouse});
}

bool Ui::roll(const WheelEvent& event) {
    Control* above = under(event.position);
    for (Control* at = above; at; at = at->parent())
        if (at->wheel(inside(*at, event))) return true;
    // Over a control the wheel counts as used even if nothing could move, so a list at its end
    // doesn't let it through.
    return above;
}

void Ui::hover(Control* control) {
    if (control == hovered_.get() && (control || !tooltip_)) return;  // what it tells about may have been freed
    const Handle<Control> before = std::exchange(hovered_, Handle<Control>(control));
    used_ = false;
    tooltip_.reset();
    // hovered_ has been changed already, so both controls find the new state when they are told.
    if (before) before->state_changed();
    host_.set_cursor(control && control->enabled() ? control->cursor() : Cursor::arrow);
    if (!control) return;
    control->state_changed();
    if (control->enabled() && dynamic_cast<Button*>(control)) pointed.emit(*control);
}

}  // namespace engine
