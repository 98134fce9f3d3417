#pragma once
// What the driver holds: with keys, fingers and the mouse, each until it is let go.
#include <map>

#include "engine/host/input.h"
#include "game/track/car.h"

namespace game {

enum class Pedal : std::uint8_t { left, right, throttle, brake, drift };
inline constexpr std::size_t pedal_count = 5;

class Pedals {
public:
    // `touched`: the pedal that lies at a point of the screen, if any.
    using Touched = std::function<std::optional<Pedal>(engine::Vec2)>;
    void input(const engine::InputEvent& event, const Touched& touched);
    void release() { held_.clear(); }
    CarControls controls() const;

    static std::optional<Pedal> of(engine::Key key);
    static engine::Key key_of(Pedal pedal);  // the one that is shown

private:
    enum class Hand : std::uint8_t { key, finger, mouse };
    using Source = std::pair<Hand, int>;
    void point(Source source, engine::Phase phase, engine::Vec2 at, const Touched& touched);

    std::map<Source, Pedal> held_;
};

}  // namespace game
