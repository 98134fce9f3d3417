#pragma once
// How the player steers: by the keys that are bound to it, or by a stick on the screen under a finger or the mouse.
#include "game/controls/key_bindings.h"
#include "game/ui/design_theme.h"
#include "game/ui/hud_space.h"

namespace game {

class MovementControls {
public:
    // `runs`: whether the keys make one run. It outlives these controls, which switch it.
    MovementControls(const DesignTheme& theme, const KeyBindings& keys, const engine::HeldKeys& held, bool& runs)
        : theme_(theme), keys_(keys), held_(held), runs_(runs) {}

    void lay_out(const HudSpace& space) { space_ = space; }
    // True: the stick took it. Where the player isn't free, nobody can seize it, but who holds it can let go.
    bool input(const engine::InputEvent& event, bool free = true);
    void release();                        // fingers and mouse hold nothing any more
    void toggle_run() { runs_ = !runs_; }  // who pushes the stick all the way runs in any case
    void walk() { runs_ = false; }

    engine::Vec2 axis() const;  // right and towards the viewer, at most 1 long
    void draw(engine::Painter painter) const;

private:
    bool touch(const engine::TouchEvent& event, bool free);
    bool point(const engine::PointerEvent& event, bool free);
    engine::Vec2 push_at(engine::Vec2 position) const;  // 1 long where the stick ends
    void pull(engine::Vec2 position);

    const DesignTheme& theme_;
    const KeyBindings& keys_;
    const engine::HeldKeys& held_;
    bool& runs_;
    HudSpace space_;
    engine::Vec2 stick_;
    std::optional<int> finger_;  // a finger wins over the mouse
    bool mouse_ = false;
};

}  // namespace game
