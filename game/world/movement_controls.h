#pragma once
// How the player steers: arrows or WASD with Shift to run, or a stick on the screen under a finger or the mouse.
#include "engine/canvas/painter.h"
#include "engine/host/input.h"

namespace game {

class MovementControls {
public:
    explicit MovementControls(const engine::HeldKeys& keys) : keys_(keys) {}
    void set_scale(double scale) { scale_ = scale; }  // of the canvas that the stick is placed on

    bool input(const engine::InputEvent& event);  // true: the stick took it
    void release();                               // fingers and mouse hold nothing any more

    engine::Vec2 axis() const;  // right and towards the viewer, at most 1 long
    bool held() const { return finger_ || mouse_; }
    void draw(engine::Painter painter) const;

private:
    bool touch(const engine::TouchEvent& event);
    bool point(const engine::PointerEvent& event);
    bool on_stick(engine::Vec2 position) const;
    void pull(engine::Vec2 position);

    const engine::HeldKeys& keys_;
    double scale_ = 1;
    engine::Vec2 stick_;
    std::optional<int> finger_;  // a finger wins over the mouse
    bool mouse_ = false;
};

}  // namespace game
