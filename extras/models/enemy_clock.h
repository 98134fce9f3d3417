#pragma once
// What an enemy's figure does at a moment, told from the state that the server sends: its clip and the place in it, how
// it leans, what its attack covers on the ground, and the pause that makes a hit felt.
#include "extras/models/motion.h"

namespace models {

// A number as servers write it: null counts as 0, what is none as the default.
double number(const engine::Json& object, std::string_view key, double otherwise);

class EnemyClock {
public:
    struct Telegraph {
        bool visible = true;
        double opacity = 1, radius = 1;
        std::uint32_t color = 0xffffff;
        double theta_start = 0, theta_length = 2 * engine::pi;
    };
    struct Shown {
        std::string clip;
        double time = 0, delta = 0;  // seconds
        bool restart = false, freeze = false, visible = false;
        engine::Vec3 position, rotation;  // metres; radians around each axis
        Telegraph telegraph;
    };
    struct Freeze {
        double until = 0;  // milliseconds of the server, like all times here
        std::optional<engine::Vec3> pose;
    };
    // A hit that this game has seen, before the server tells what it did.
    struct Hit {
        double at = 0, freeze_until = 0, until = 0;
    };

    explicit EnemyClock(const Motion& motion) : motion_(motion) {}

    Shown step(const engine::Json& enemy, double now);

    const engine::Vec3& position() const { return position_; }
    Hit hit;
    Freeze frozen;

private:
    struct Reaction;
    void follow(const Reaction& reaction, engine::Vec3 target);
    void choose(const Reaction& reaction, const engine::Json& action, double now, Shown& shown);
    double pose_time(const Reaction& reaction, const engine::Json& action, double now) const;
    void warn(const engine::Json& enemy, const engine::Json& action, double now, Shown& shown);

    const Motion& motion_;
    std::string clip_, reaction_key_;
    double pose_time_ = 0;
    std::optional<double> last_pose_time_, motion_key_;
    bool stepped_ = false;
    std::optional<engine::Vec3> reaction_pose_;
    engine::Vec3 position_;
    Telegraph telegraph_;
};

}  // namespace models
