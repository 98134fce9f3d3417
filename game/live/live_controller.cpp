/*
 * Joins the tables, the player's input and the two kinds of characters. A snapshot goes through
 * read(), which brings clothes and solid bodies up to date before the own row, the corrections and
 * the peers are handled. In a frame move() comes first and predicts the own character in equal
 * steps, then sends its pose; update() dresses it and moves the peers. What the own character is
 * to wear waits in awaited_ until its avatar accepts it.
 */
#include "game/live/live_controller.h"

#include <cmath>

namespace game {

using engine::Vec2;
using engine::Vec3;

namespace {

// Counted in predicted time and checked once a frame: with frames of 0.016 s a pose goes out after
// four of them, at 0.064 s.
constexpr double send_seconds = 0.05;

}  // namespace

// The own character and the peers are built from members, not from the parameters that were moved
// away, so policy_, contact_, wardrobe_ and log_ have to stay declared before them.
LiveController::LiveController(WorldConnection& connection, std::shared_ptr<Wardrobe> wardrobe, LivePolicy policy,
                               ContactSolver contact, const engine::Clock& clock)
    : connection_(connection),
      wardrobe_(std::move(wardrobe)),
      policy_(std::move(policy)),
      contact_(std::move(contact)),
      log_(clock, policy_.log_size),
      own_(policy_, contact_, wardrobe_, log_),
      peers_(wardrobe_, policy_, clock),
      clock_(clock) {}

void LiveController::lose_world() {
    own_.lose_world();
    peers_.rest();
}

// A jump ends here, but the position stays as it was until a row or a correction brings another.
void LiveController::go_to(const Place& place) {
    contact_.go_to(place);
    own_.land();
    peers_.clear();
}

void LiveController::read(const Tables& tables) {
    const std::string& self = connection_.actor_id();
    // First, because the own look below and the choice of peers both take their clothes from it.
    outfits_.read(tables);
    contact_.apply_snapshot(tables, self, present);

    const Table& players = tables["world_players"];
    const PlayerColumns column(players);
    bool moved = false;
    if (const Row* row = players.find(column.actor, self)) {
        moved = own_.apply_row(*row, column);
        if (!own_.avatar().look() && !awaited_) {  // the inventory may be long in coming
            const Outfit& worn = outfits_.of(self);
            awaited_ = wardrobe_->resolver()
                           .resolve_peer(worn.armor_mask, outfits_.weapon(self), worn.formal_kinds, worn.mount)
                           .loadout;
            put_on();
        }
    }
    // Others are measured from where the character stood, unless the server has put it elsewhere.
    const Vec3 center = own_.position();
    // After apply_row(), which tells it whether the character has just arrived and how new its row
    // is.
    moved |= own_.apply_corrections(tables, self);
    if (moved) connection_.reset_movement_gate();
    peers_.choose(tables, self, center, outfits_, present);
}

void LiveController::wear(const Inventory& inventory) {
    const ResolvedLoadout worn = wardrobe_->resolver().resolve_saved(inventory);
    // Also set for gear that is supported, so that an earlier warning goes. Unsupported gear
    // leaves what is worn or awaited as it is.
    visual_warning_ = worn.reason;
    if (!worn.supported) return;
    awaited_ = worn.loadout;
    put_on();
}

// Needs a value in awaited_. If the avatar refuses, the value stays and update() tries again in
// the next frame.
void LiveController::put_on() {
    if (own_.avatar().dress(*awaited_, clock_.seconds()))
        awaited_.reset();
    else
        visual_warning_ = own_.avatar().error();
}

std::optional<Vec3> LiveController::feet_of(std::string_view actor_id) const {
    if (actor_id == connection_.actor_id()) return own_.position();
    const Peer* const peer = peers_.find(actor_id);
    return peer ? std::optional(peer->position) : std::nullopt;
}

void LiveController::move(Vec2 axis, double dt) {
    // The steps go on without input, so gravity can finish a jump; the pose isn't sent and
    // since_sent_ stands still.
    const bool away = !connection_.world_ready() || !own_.spawned();
    if (away) axis = {};  // it comes down from a jump, and stands
    if (policy_.looks_first && axis.length() <= policy_.facing.deadzone) axis = {};
    const LivePolicy::Steps steps = policy_.steps(dt);
    // Time beyond the catch-up limit is dropped, not made up later: with a limit of 0.1 s, a frame
    // of 0.25 s notes 0.15.
    if (const double lost = dt - steps.count * steps.seconds; steps.count > 0 && lost > 0.001)
        log_.note(MotionLog::Kind::frame_stall, lost);
    const Acting now = acting ? acting(connection_.actor_id()) : Acting();
    for (int i = 0; i < steps.count; ++i) own_.step(axis, steps.seconds, now);
    if (away) return;

    since_sent_ += steps.count * steps.seconds;
    if (since_sent_ < send_seconds) return;
    since_sent_ = 0;
    connection_.movement_pose(current_pose());
}

void LiveController::update(const Moment& now) {
    if (awaited_) {
        visual_warning_.clear();
        put_on();
    }
    if (!own_.covered()) visual_warning_ = "Airborne/action sprite coverage pending";
    if (own_.spawned()) own_.avatar().prepare_deeds();  // before, its clothes may not be known
    own_.avatar().prepare_form();
    peers_.update(now.dt, now.view(), acting);
}

void LiveController::look(Vec2 axis) {
    if (!policy_.looks_first || axis.length() <= policy_.facing.deadzone) return;
    if (!connection_.world_ready() || !own_.spawned()) return;
    own_.look(axis, acting ? acting(connection_.actor_id()).turning : Turning());
}

// The jump comes last in the chain, so nothing is buffered while the world isn't ready.
bool LiveController::press(Action action) { return connection_.world_ready() && action == Action::jump && own_.jump(); }

MovementPose LiveController::current_pose() const {
    return {.position = own_.position(),
            .rotation_y = own_.rotation(),
            .speed = own_.speed(),
            .clip = own_.clip(),
            .revision = own_.revision(),
            .clip_time = own_.clip_seconds(),
            .paused = own_.clip_paused()};
}

// Doesn't wait for send_seconds, and leaves the count towards the next regular pose alone.
void LiveController::publish_now() { connection_.force_movement_pose(current_pose()); }

}  // namespace game
