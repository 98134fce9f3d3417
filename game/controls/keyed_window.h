#pragma once
// The key that opened a window goes on with it: it presses what leads there, else it closes it. Unless somebody writes.
#include "engine/ui/ui.h"

namespace game {

class KeyedWindow {
public:
    void open(engine::Key key, engine::Window* window) { key_ = key, window_ = engine::Handle<engine::Window>(window); }
    bool press(const engine::KeyEvent& event, engine::Ui& ui) const {
        const engine::Control* focus = ui.focus();
        if (!event.pressed || event.repeated || event.key != key_ || !window_ || window_.get() != ui.top_window() ||
            (focus && focus->text_kind() != engine::TextKind::none))
            return false;
        if (ui.offers_focus()) return ui.input(engine::KeyEvent{.key = engine::Key::enter, .pressed = true});
        window_->request_close();
        return true;
    }

private:
    engine::Key key_ = engine::Key::none;
    engine::Handle<engine::Window> window_;
};

}  // namespace game
