#include "game/world/movement_controls.h"

namespace game {

using engine::Key;
using engine::Phase;
using engine::Vec2;

namespace {

constexpr Vec2 center{104, 610};
constexpr double grip = 90, reach = 68;  // logical pixels: where a press takes the stick, and its full deflection
constexpr double walking = 0.6;

}  // namespace

void MovementControls::release() {
    stick_ = {};
    finger_.reset();
    mouse_ = false;
}

bool MovementControls::on_stick(Vec2 position) const { return (position / scale_ - center).length() < grip; }

void MovementControls::pull(Vec2 position) {
    stick_ = (position / scale_ - center) / reach;
    if (stick_.length() > 1) stick_ = stick_ / stick_.length();
}

bool MovementControls::input(const engine::InputEvent& event) {
    if (const auto* finger = std::get_if<engine::TouchEvent>(&event)) return touch(*finger);
    if (const auto* pointer = std::get_if<engine::PointerEvent>(&event)) return point(*pointer);
    return false;
}

bool MovementControls::touch(const engine::TouchEvent& event) {
    if (event.phase == Phase::press && !finger_ && on_stick(event.position)) {
        release();
        finger_ = event.index;
    }
    if (finger_ != event.index) return false;
    if (event.phase == Phase::release || event.phase == Phase::cancel)
        release();
    else
        pull(event.position);
    return true;
}

bool MovementControls::point(const engine::PointerEvent& event) {
    if (event.from_touch) return finger_.has_value();
    if (finger_) return false;
    if (event.phase == Phase::press && event.button == 1 && on_stick(event.position)) {
        mouse_ = true;
        pull(event.position);
        return true;
    }
    if (!mouse_) return false;
    if (event.phase == Phase::release)
        release();
    else
        pull(event.position);
    return false;
}

Vec2 MovementControls::axis() const {
    const auto held = [&](Key a, Key b) { return keys_.has(a) || keys_.has(b) ? 1.0 : 0.0; };
    const Vec2 keys{held(Key::d, Key::right) - held(Key::a, Key::left),
                    held(Key::s, Key::down) - held(Key::w, Key::up)};
    if (keys == Vec2()) return stick_;
    const bool running = keys_.has(Key::left_shift) || keys_.has(Key::right_shift);
    return keys / keys.length() * (running ? 1 : walking);
}

void MovementControls::draw(engine::Painter painter) const {
    constexpr double knob = 26;
    painter = painter.transformed(engine::Transform::scaling(scale_));
    const engine::Color ground = engine::Color::rgb(0x16203a, 0.55f), line = engine::Color::rgb(0x6be3d4, 0.8f);
    painter.circle(center, reach, ground, 48);
    painter.arc(center, reach, 0, 2 * engine::pi, line, 2, 48);
    painter.circle(center + stick_ * (reach - knob), knob, engine::Color::rgb(0x1fb0b8, 0.9f));
}

}  // namespace game
