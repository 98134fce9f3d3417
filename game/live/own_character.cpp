/*
 * Predicts the player's own character between the server's words. Rows and corrections set its
 * place; step() then turns input into speed and facing, adds the rise of a jump or flight, lets
 * the contact solver decide how far it gets, and picks the picture and the clip from the outcome.
 * Rows have to be applied before corrections, which compare their times with the newest row.
 * spawned_ says that the server has placed the character in this world, seen_ that it ever did.
 */
#include "game/live/own_character.h"

#include <cmath>

namespace game {

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr double drift = 0.5;                          // metres from the server's place that are nobody's business
constexpr double flight_factor = 4, flight_climb = 3;  // metres a second up to where wings carry
constexpr double cycle_slow = 2.6, cycle_fast = 5.2;   // metres a second
constexpr double patience = 0.5, gets_on_by = 0.3;     // seconds; a share of the way that it wants
constexpr double cycle_deadzone = 0.12, turn_deadzone = 0.05;

}  // namespace

OwnCharacter::OwnCharacter(const LivePolicy& policy, const ContactSolver& contact, std::shared_ptr<Wardrobe> wardrobe,
                           MotionLog& log)
    : policy_(policy),
      contact_(contact),
      log_(log),
      avatar_(std::move(wardrobe)),
      gait_(policy.gait),
      jump_(policy.locomotion, policy.jump),
      locomotion_(policy.locomotion) {}

bool OwnCharacter::apply_row(const Row& row, const PlayerColumns& column) {
    const Vec3 place_of_row = column.position(row);
    // A broken row is dropped whole, before it can touch the revision or the newest time.
    if (!is_finite(place_of_row) || !std::isfinite(row.number(column.rotation))) return false;
    const auto revision = static_cast<int>(row.integer(column.revision));
    // A row with the same revision doesn't pull the character back: the prediction runs ahead of
    // it, and just the row's time is kept.
    const bool moved = !spawned_ || revision > revision_;
    newest_row_ = std::max(newest_row_, row.integer(column.updated_at));
    revision_ = revision;
    if (!moved) return false;
    if (spawned_) log_.note(MotionLog::Kind::revision, (place_of_row - position_).length());
    // Tells apply_corrections() that the corrections already lying in the table are older than
    // this arrival.
    arrived_ = !spawned_;
    stand(place_of_row, row.number(column.rotation));
    return true;
}

void OwnCharacter::stand(Vec3 position, double rotation) {
    position_ = position;
    rotation_ = rotation;
    direction_ = world_facing(direction_of(rotation_));
    // A later placement by revision leaves a jump running; the first one in a world starts on the
    // ground.
    if (!spawned_) land();
    spawned_ = seen_ = true;
}

bool OwnCharacter::apply_corrections(const Tables& tables, std::string_view actor_id) {
    const Table& corrections = tables["world_correction"];
    const Column actor = corrections.column("actorId"), x = corrections.column("x"), y = corrections.column("y"),
                 z = corrections.column("z"), reason = corrections.column("reason"),
                 updated = corrections.column("updatedAt");
    const bool arrived = std::exchange(arrived_, false) || !spawned_;
    const Vec3 before = position_;
    bool moved = false;
    std::string reasons;
    for (const Row& row : corrections) {
        const std::int64_t time = row.integer(updated);
        // Takes a correction once: the table still holds it in later snapshots, but its time is no
        // longer above last_correction_.
        if (row.text(actor) != actor_id || time <= last_correction_) continue;
        last_correction_ = time;
        const std::string_view why = row.text(reason);
        // Just logged, with the milliseconds by which the row is newer; 0 if it was dropped
        // because of the arrival.
        if (arrived || time <= newest_row_) {  // an own row says better
            log_.note(MotionLog::Kind::stale_correction,
                      static_cast<double>(std::max(newest_row_ - time, std::int64_t{0})), std::string(why));
            continue;
        }
        reasons.append(reasons.empty() ? "" : ", ").append(why);
        const Vec3 wanted{row.number(x), row.number(y), row.number(z)};
        // These two reasons are a notice without a move. They still appear in the log's text if
        // another correction moves the character.
        if (why == "timing" || why == "pace" || !is_finite(wanted)) continue;
        // A small difference under "state" is left to the prediction; other reasons move the
        // character however short the way.
        if (why == "state" && (wanted - position_).length() <= drift) continue;
        position_ = wanted;
        moved = true;
    }
    // One event for the whole batch, measured from the place before it to the last place taken.
    if (moved) log_.note(MotionLog::Kind::correction, (position_ - before).length(), std::move(reasons));
    return moved;
}

void OwnCharacter::land() {
    locomotion_.clear_jump();
    jumping_ = false;
    vertical_speed_ = 0;
    jump_.reset();
}

// The next valid row counts as a first one, whatever its revision. Both times go back to -1 so
// that the next world's aren't measured against the old ones. Position and seen_ stay, so step()
// can go on.
void OwnCharacter::lose_world() {
    spawned_ = false;
    newest_row_ = last_correction_ = -1;
}

// True means that the jump is buffered; rise() may still refuse it.
bool OwnCharacter::jump() {
    if (!spawned_ || avatar_.loadout().mobility != Mobility::ground) return false;
    locomotion_.buffer_jump();  // the next step that stands takes off
    return true;
}

// As fast as the player pushes, and as what carries the character allows.
double OwnCharacter::pace(double amount) {
    // Asked for cycles too, because it keeps running_ up to date, which chooses between their two
    // speeds.
    const Locomotion::Pace pace = locomotion_.movement(amount, running_);
    running_ = pace.running;
    const Mobility mobility = avatar_.loadout().mobility;
    if (mobility == Mobility::cycle) return amount <= cycle_deadzone ? 0 : running_ ? cycle_fast : cycle_slow;
    return mobility == Mobility::flight ? pace.speed * flight_factor : pace.speed;
}

void OwnCharacter::look(Vec2 axis, const Turning& turning, double dt) {
    // A push too small to aim with keeps the present rotation as the goal. The facing is worked
    // out from the former one, so that it doesn't flicker at the border between two.
    rotation_ = turning.clamp(rotation_, axis.length() > turn_deadzone ? rotation_towards(axis) : rotation_, dt);
    direction_ = policy_.facing.facing(direction_of(rotation_), direction_);
}

void OwnCharacter::step(Vec2 axis, double dt, const Acting& acting) {
    if (!seen_) return;
    // Replaces the input before anything reads it, so speed, rotation and way all follow the dash.
    if (acting.dash) axis = *acting.dash;
    const double amount = axis.length();
    // pace() runs even while the character is held, so running_ keeps following the input.
    speed_ = pace(amount) * (acting.held ? 0 : acting.pace);
    look(axis, acting.turning, dt);

    Vec3 next = position_;
    // Divided by its length, the axis gives just the direction, as the push is already in speed_:
    // half a push along z at 2.6 m/s for 0.02 s moves 0.052 m. The check keeps a zero axis out of
    // the division.
    if (amount > 0) next += Vec3(axis.x / amount, 0, axis.y / amount) * (speed_ * dt);
    const bool flies = avatar_.loadout().mobility == Mobility::flight;
    // Climbs to the hover height but doesn't sink to it: from 1 m towards 1.2 m, a step of 0.05 s
    // reaches 1.15 m; from 2 m it stays at 2 m.
    if (flies)
        next.y = std::min(position_.y + flight_climb * dt, std::max(position_.y, policy_.hover_height));
    else
        next.y += rise(dt);

    // Held, the character stays where it is even in the air, though rise() has already changed its
    // vertical speed.
    const MoveResult moved = acting.held ? MoveResult{.position = position_} : walk(next, jumping_ || flies, dt);
    position_ = moved.position;
    if (flies) {
        // Clears a buffered jump as well, so none goes off once the wings no longer carry.
        land();
    } else if (jumping_ && moved.landed) {
        jumping_ = false;
        vertical_speed_ = 0;
        jump_.landed();
    } else if (moved.falling) {
        // Stepping off an edge is a fall without a take-off: the vertical speed is 0 on the
        // ground, and gravity sets in with the next step.
        jumping_ = true;
    }
    jump_.tick(dt, jumping_);
    pose(speed_ == 0 ? "idle" : running_ ? "run" : "walk", dt, acting);
}

// People give way to whoever pushes on for a moment: nobody can be shut in.
MoveResult OwnCharacter::walk(Vec3 next, bool in_air, double dt) {
    const double wish = planar_distance(position_, next);
    // pushes_for_ isn't touched on this way, so people keep giving way until the character no
    // longer touches them.
    if (wish > 0 && pushes_for_ >= patience && contact_.touches_people(position_))
        return contact_.move(position_, next, in_air, true);
    const MoveResult moved = contact_.move(position_, next, in_air);
    // Counts while less than 0.3 of the wanted way is made: of 0.05 m, anything under 0.015. A
    // step that wants no way sets it back to 0.
    pushes_for_ = planar_distance(position_, moved.position) < gets_on_by * wish ? pushes_for_ + dt : 0;
    return moved;
}

void OwnCharacter::gesture(Gesture gesture) {
    gesture_ = gesture;
    gesture_seconds_ = 0;
}

// Metres up in this step of a jump, which may begin with it.
double OwnCharacter::rise(double dt) {
    const std::string_view phase = jumping_ ? "air" : "ground";
    locomotion_.advance_jump_window(phase, dt);
    if (locomotion_.can_takeoff(phase)) {
        // Cleared before may_jump is asked, so a refused jump is used up and not tried again in
        // the next step.
        locomotion_.clear_jump();
        if (!may_jump || may_jump()) {
            jumping_ = true;
            vertical_speed_ = policy_.locomotion.jump_speed;
            jump_.begin();
        }
    }
    if (!jumping_) return 0;
    // Speed first, then way: with a jump speed of 5, gravity of 10 and a step of 0.02 s, the first
    // step rises 4.8 * 0.02 = 0.096 m.
    vertical_speed_ -= policy_.locomotion.gravity * dt;
    return vertical_speed_ * dt;
}

// Fills two sets of values: animation_ and its seconds for the picture drawn here, clip_ and its
// seconds for the pose that is sent. The later blocks overrule the earlier ones, so their order is
// the priority.
void OwnCharacter::pose(std::string_view gait, double dt, const Acting& acting) {
    // Guarding on the move is shown as a gait of its own, while guarding at a standstill counts as
    // an action.
    const bool prowls = acting.clip == guard_clip && (gait != "idle" || jumping_),
               acts = !acting.clip.empty() && !prowls;
    if (acts) gait_.action();
    if (prowls) gait = prowl;
    const SpriteClip* drawn = avatar_.clip(gait);
    animation_ = gait;
    animation_seconds_ = gait_.gait(gait, avatar_.look() ? avatar_.look()->family : "", drawn ? drawn->duration : 1, dt,
                                    speed_, avatar_.loadout().mobility == Mobility::ground);
    clip_ = prowls ? guard_clip : gait == "run" ? "jog" : gait;
    clip_seconds_ = animation_seconds_;
    if (acts) {
        animation_ = avatar_.look() ? animation_for(avatar_.look()->body(), acting.clip, acting.combo) : "idle";
        clip_ = acting.clip;
        animation_seconds_ = clip_seconds_ = acting.seconds;
    }
    const std::string_view gesture = gesture_ == Gesture::drink ? "drink" : "pickup";
    const SpriteClip* const does = gesture_ == Gesture::none ? nullptr : avatar_.clip(gesture);
    // A gesture needs a character that stands and does nothing else. Whatever interrupts it ends
    // it for good; it doesn't resume.
    if (acts || speed_ > 0 || jumping_ || !does || gesture_seconds_ >= does->duration) {
        gesture_ = Gesture::none;
    } else {
        gait_.action();
        animation_ = clip_ = gesture;
        animation_seconds_ = clip_seconds_ = gesture_seconds_;
        gesture_seconds_ += dt;
    }
    paused_ = acting.paused;
    form_ = acting.form;
    jolt_ = acting.jolt;
    // Changes the picture alone; the clip that is sent stays what it was.
    if (acting.transforming >= 0) {
        animation_ = "bankai";
        animation_seconds_ = acting.transforming;
    }
    if (const auto jump = jump_.pose(); jump && !acts) {
        animation_ = jump->name;
        clip_.assign(avatar_.loadout().weapon == "lightsaber" ? "saber_" : "").append(jump->name);
        animation_seconds_ = jump->seconds;
        // The sent clip may run at another speed than the pictures: at a rate of 1.5, 0.2 s into
        // the pictures is 0.3 s into the clip.
        clip_seconds_ = jump->seconds * policy_.jump_rate(clip_);
    }
    // Without a look nothing counts as lacking. If the look has no such picture, "idle" is drawn
    // while the sent clip keeps its name.
    covered_ = !avatar_.look() || avatar_.clip(animation_);
    if (!covered_) animation_ = "idle";
}

}  // namespace game
