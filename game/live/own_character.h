#pragma once
// The player's own character: predicted here every frame, placed and corrected by the server.
#include <functional>

#include "game/avatar/avatar.h"
#include "game/live/live_policy.h"
#include "game/live/motion_log.h"
#include "game/live/player_columns.h"
#include "game/live/poses.h"
#include "game/movement/contact_solver.h"
#include "game/view/navigation.h"

namespace game {

class OwnCharacter {
public:
    OwnCharacter(const LivePolicy& policy, const ContactSolver& contact, std::shared_ptr<Wardrobe> wardrobe,
                 MotionLog& log);

    // What the server says. True where the character was put somewhere else.
    bool apply_row(const Row& row, const PlayerColumns& column);
    bool apply_corrections(const Tables& tables, std::string_view actor_id);
    void lose_world();                                   // until the next row places it again
    void stand(engine::Vec3 position, double rotation);  // where the server has no say

    // One prediction; the axis in the world, 0 to 1.
    void step(engine::Vec2 axis, double dt, const Acting& acting = {});
    void look(engine::Vec2 axis, const Turning& turning, double dt = 0);
    bool jump();  // at once, or when it lands in a moment
    void land();  // ends a jump or fall without a landing
    enum class Gesture : std::uint8_t { none, drink, pickup };
    void gesture(Gesture gesture);   // once, where it stands: a step, a jump or a blow ends it
    std::function<bool()> may_jump;  // asked when it is about to take off. Unset: it may

    Avatar& avatar() { return avatar_; }
    const Avatar& avatar() const { return avatar_; }
    bool spawned() const { return spawned_; }
    bool seen() const { return seen_; }  // has spawned once, and stays in the picture while the world is away
    engine::Vec3 position() const { return position_; }
    double rotation() const { return rotation_; }
    Facing direction() const { return direction_; }
    int revision() const { return revision_; }
    double speed() const { return speed_; }                    // metres a second, in the last step
    std::string_view animation() const { return animation_; }  // as drawn
    double animation_seconds() const { return animation_seconds_; }
    bool covered() const { return covered_; }  // else it stands in place of what it does: there are no pictures of that
    void present(const Navigation& view) {
        avatar_.present({view.facing(direction_), animation_, animation_seconds_, form_});
    }
    const Jolt& jolt() const { return jolt_; }
    std::string_view clip() const { return clip_; }  // as told to the server
    double clip_seconds() const { return clip_seconds_; }
    bool clip_paused() const { return paused_; }
    bool airborne() const { return jumping_; }

private:
    double pace(double amount);
    double rise(double dt);
    MoveResult walk(engine::Vec3 next, bool in_air, double dt);
    void pose(std::string_view gait, double dt, const Acting& acting);

    const LivePolicy& policy_;
    const ContactSolver& contact_;
    MotionLog& log_;
    Avatar avatar_;
    GaitClock gait_;
    JumpClock jump_;
    Locomotion locomotion_;

    bool spawned_ = false, seen_ = false, arrived_ = false;  // arrived: with the rows that are being read
    bool running_ = false, jumping_ = false, paused_ = false, covered_ = true;
    engine::Vec3 position_;
    double rotation_ = 0, vertical_speed_ = 0, speed_ = 0;
    double pushes_for_ = 0;  // seconds without getting on
    Facing direction_ = Facing::front;
    int revision_ = 0;
    std::int64_t newest_row_ = -1, last_correction_ = -1;  // server milliseconds
    std::string_view animation_ = "idle";
    std::string clip_ = "idle";
    double animation_seconds_ = 0, clip_seconds_ = 0;
    Gesture gesture_ = Gesture::none;
    double gesture_seconds_ = 0;
    Form form_ = Form::normal;
    Jolt jolt_;
};

}  // namespace game
