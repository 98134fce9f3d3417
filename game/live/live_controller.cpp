#include "game/live/live_controller.h"

#include <fmt/format.h>

#include <cmath>

namespace game {

using engine::Json;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr double send_seconds = 0.05, inventory_seconds = 10;
constexpr double patience_seconds = 1;  // before asking again what wasn't answered

}  // namespace

LiveController::LiveController(WorldConnection& connection, std::shared_ptr<Wardrobe> wardrobe, LivePolicy policy,
                               ContactSolver contact, const engine::Clock& clock)
    : connection_(connection),
      wardrobe_(std::move(wardrobe)),
      policy_(std::move(policy)),
      contact_(std::move(contact)),
      own_(policy_, contact_, wardrobe_),
      peers_(wardrobe_, policy_, clock) {}

void LiveController::start() {
    connections_.push_back(connection_.snapshot.connect([this](const Tables& tables) { apply(tables); }));
    connections_.push_back(
        connection_.status_changed.connect([this](const std::string& message) { on_status(message); }));
    connections_.push_back(
        connection_.command_error.connect([this](const std::string& message) { status_ = message; }));
    connections_.push_back(connection_.inventory_received.connect(
        [this](const std::shared_ptr<const Json>& reply) { receive_inventory(*reply); }));
    if (connection_.world_ready())
        apply(connection_.tables());
    else
        connection_.connect_world();
    refresh_inventory();
}

void LiveController::on_status(const std::string& message) {
    status_ = message;
    if (connection_.world_ready()) return;
    own_.lose_world();
    peers_.rest();
}

void LiveController::apply(const Tables& tables) {
    const std::string& self = connection_.actor_id();
    outfits_.apply_snapshot(tables);
    contact_.apply_snapshot(tables, self);

    const Table& players = tables["world_players"];
    const PlayerColumns column(players);
    bool moved = false;
    if (const Row* row = players.find(column.actor, self)) moved = own_.apply_row(*row, column);
    // Others are measured from where the character stood, unless the server has put it elsewhere.
    const Vec3 center = own_.position();
    moved |= own_.apply_corrections(tables, self);
    if (moved) connection_.reset_movement_gate();
    peers_.choose(tables, self, center, outfits_, contact_);
}

void LiveController::move(Vec2 axis, double dt) {
    const bool away = !connection_.world_ready() || !own_.spawned();
    if (away) axis = {};  // it comes down from a jump, and stands
    const LivePolicy::Steps steps = policy_.steps(dt);
    for (int i = 0; i < steps.count; ++i) own_.step(axis, steps.seconds);
    if (away) return;

    const double passed = steps.count * steps.seconds;
    since_sent_ += passed;
    if (since_sent_ >= send_seconds) {
        since_sent_ = 0;
        connection_.movement_pose(current_pose());
    }
    since_inventory_ += passed;
    if (since_inventory_ >= inventory_seconds) refresh_inventory();
}

void LiveController::update_peers(double dt, const Navigation& view) { peers_.update(dt, view); }

bool LiveController::press(std::string_view action) {
    if (!connection_.world_ready()) return false;
    return action == "jump" && own_.jump();
}

MovementPose LiveController::current_pose() const {
    return {.position = own_.position(),
            .rotation_y = own_.rotation(),
            .speed = own_.speed(),
            .clip = own_.clip(),
            .revision = own_.revision(),
            .clip_time = own_.clip_seconds()};
}

void LiveController::publish_now() {
    MovementPose pose = current_pose();
    pose.speed = 0;
    connection_.force_movement_pose(pose);
}

void LiveController::refresh_inventory() {
    since_inventory_ = 0;
    if (!inventory_busy_) tasks_.start(ask_inventory());
}

engine::Task<> LiveController::ask_inventory() {
    inventory_busy_ = true;
    Json question = {{"action", "list"}};
    const ApiResult reply = co_await connection_.api("/api/inventory", std::move(question));
    inventory_busy_ = false;
    if (reply) co_return;  // its content comes by inventory_received
    since_inventory_ = inventory_seconds - patience_seconds;
    if (connection_.world_ready()) status_ = reply.error;  // else the connection has more to say
}

void LiveController::receive_inventory(const Json& reply) {
    const Json* progress = engine::find(reply, "progress");
    level_ = progress ? engine::integer_or(*progress, "level", 1) : 1;
    experience_ = 0;
    for (const char* key : {"experience", "exp", "xp", "totalExp"})  // the last that is there
        if (progress) experience_ = engine::integer_or(*progress, key, experience_);
    const ResolvedLoadout worn = wardrobe_->resolver().resolve_saved(reply);
    visual_warning_ = worn.reason;
    if (worn.supported && !own_.avatar().set_loadout(worn.loadout)) visual_warning_ = own_.avatar().error();
}

std::string LiveController::summary() const {
    const double health = outfits_.health(connection_.actor_id());
    return fmt::format("{} · {} players · HP {} · Lv {} · XP {}{}{}", status_, peers_.list().size(),
                       health < 0 ? "—" : fmt::format("{:.0f}", health), level_, experience_,
                       visual_warning_.empty() ? "" : " · ", visual_warning_);
}

}  // namespace game
