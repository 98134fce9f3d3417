#include "game/racing/pedals.h"

namespace game {

using engine::Key;
using engine::Phase;

namespace {

constexpr std::pair<Key, Pedal> keys[] = {
    {Key::a, Pedal::left},      {Key::d, Pedal::right},     {Key::w, Pedal::throttle},
    {Key::s, Pedal::brake},     {Key::space, Pedal::drift}, {Key::left, Pedal::left},
    {Key::right, Pedal::right}, {Key::up, Pedal::throttle}, {Key::down, Pedal::brake},
};

}  // namespace

std::optional<Pedal> Pedals::of(Key key) {
    for (const auto& [each, pedal] : keys)
        if (each == key) return pedal;
    return {};
}

Key Pedals::key_of(Pedal wanted) {
    for (const auto& [key, pedal] : keys)
        if (pedal == wanted) return key;
    return Key::none;
}

void Pedals::input(const engine::InputEvent& event, const Touched& touched) {
    if (const auto* key = std::get_if<engine::KeyEvent>(&event)) {
        const Source source{Hand::key, static_cast<int>(key->key)};
        if (!key->pressed)
            held_.erase(source);
        else if (const auto pedal = of(key->key); pedal && !key->repeated)
            held_[source] = *pedal;
    } else if (const auto* touch = std::get_if<engine::TouchEvent>(&event)) {
        point({Hand::finger, touch->index}, touch->phase, touch->position, touched);
    } else if (const auto* pointer = std::get_if<engine::PointerEvent>(&event); pointer && !pointer->from_touch) {
        point({Hand::mouse, 0}, pointer->phase, pointer->position, touched);
    }
}

// A thumb may slide from one pedal to the next; beside them it keeps what it has.
void Pedals::point(Source source, Phase phase, engine::Vec2 at, const Touched& touched) {
    if (phase == Phase::release || phase == Phase::cancel) {
        held_.erase(source);
    } else if (phase == Phase::press || held_.contains(source)) {
        if (const auto pedal = touched(at)) held_[source] = *pedal;
    }
}

CarControls Pedals::controls() const {
    CarControls controls;
    for (const auto& [source, pedal] : held_) switch (pedal) {
            case Pedal::left:
                controls.steer -= 1;
                break;
            case Pedal::right:
                controls.steer += 1;
                break;
            case Pedal::throttle:
                controls.throttle = 1;
                break;
            case Pedal::brake:
                controls.brake = 1;
                break;
            case Pedal::drift:
                controls.handbrake = 1;
                break;
        }
    controls.steer = std::clamp(controls.steer, -1.0, 1.0);
    return controls;
}

}  // namespace game
