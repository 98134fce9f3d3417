#pragma once
// What movement looks like: a facing that doesn't flicker, strides that follow the speed, and the phases of a jump.
#include <optional>
#include <string>

#include "engine/files/files.h"
#include "game/movement/locomotion.h"
#include "game/view/facing.h"

namespace game {

struct FacingPolicy {
    double deadzone = 0;            // shorter directions turn nobody
    double hysteresis_degrees = 0;  // by which the last facing's sector is wider
    Facing facing(engine::Vec2 direction, Facing previous) const;
};

// The time within a walk, run or idle clip.
class GaitClock {
public:
    struct Speeds {
        double walk = 1, run = 1;  // metres a second at which the clips were drawn
    };
    explicit GaitClock(Speeds speeds) : speeds_(speeds) {}

    double gait(std::string_view clip, std::string_view family, double duration, double dt, double speed, bool on_foot);
    void action() { clip_.clear(); }  // something else was shown: the next clip starts anew

private:
    Speeds speeds_;
    std::string clip_, family_;
    double seconds_ = 0, duration_ = 1;
};

class JumpClock {
public:
    struct Tuning {  // seconds: of the drawn animation, and of the time it is stretched over
        double source_start = 0, start = 1, source_landing = 0, landing = 1;
    };
    struct Pose {
        std::string_view name;
        double seconds;
    };
    JumpClock(const Locomotion::Rules& rules, const Tuning& tuning) : rules_(rules), tuning_(tuning) {}

    void begin() { set(Phase::start); }
    void landed() { set(Phase::land); }
    void reset() { set(Phase::ground); }
    void tick(double dt, bool airborne);
    std::optional<Pose> pose() const;  // nothing on the ground

private:
    enum class Phase { ground, start, loop, land };
    void set(Phase phase, double seconds = 0) { phase_ = phase, seconds_ = seconds; }

    Locomotion::Rules rules_;
    Tuning tuning_;
    Phase phase_ = Phase::ground;
    double seconds_ = 0;
};

}  // namespace game
