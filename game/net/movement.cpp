/*
 * Decides which poses of the character are sent and packs them into frames of 36 bytes.
 * TrafficGate compares a pose with the last one it let through and keeps the time of that one, so
 * accept changes state and counts a pose as sent once it returns true. MovementEncoder keeps no
 * state between calls; sequence and time come from the caller. The two don't call each other.
 */
#include "game/net/movement.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace game {

namespace {

constexpr double cell_size = 64;
constexpr double top_speed = 5, longest_clip = 6;

// Copies the bytes in the machine's own order and moves the cursor on. Nothing checks the end, so
// the puts in encode must add up to the size of MovementFrame.
template <class T>
void put(std::uint8_t*& at, T value) {
    std::memcpy(at, &value, sizeof value);
    at += sizeof value;
}

}  // namespace

// Floor keeps cells even across zero: x = -1 lies in column -1, not 0. The cast keeps the low 16
// bits, so distant cells can share a number. Point (0, 0) gives 200020000, which becomes 4128.
std::uint16_t MovementEncoder::cell(double x, double z) {
    const auto column = static_cast<std::int64_t>(std::floor(x / cell_size));
    const auto row = static_cast<std::int64_t>(std::floor(z / cell_size));
    return static_cast<std::uint16_t>((row + 10000) * 20001 + column + 10000);
}

std::optional<MovementFrame> MovementEncoder::encode(const MovementPose& pose, std::uint32_t sequence,
                                                     std::uint32_t client_time) const {
    const auto clip = std::find(animations_.begin(), animations_.end(), pose.clip);
    if (clip == animations_.end()) return {};
    const auto x = static_cast<float>(pose.position.x), y = static_cast<float>(pose.position.y),
               z = static_cast<float>(pose.position.z);
    MovementFrame frame;
    std::uint8_t* at = frame.data();
    put(at, sequence);
    put(at, client_time);
    put(at, x);
    put(at, y);
    put(at, z);
    put(at, static_cast<float>(pose.rotation_y));
    // Speed 2.5 becomes 127.5 and rounds to 128; above 5 it stays 255.
    put(at, static_cast<std::uint8_t>(std::round(std::clamp(pose.speed, 0.0, top_speed) / top_speed * 255)));
    put(at, static_cast<std::uint8_t>(clip - animations_.begin()));
    put(at, static_cast<std::uint16_t>(pose.paused));
    put(at, static_cast<std::uint16_t>(std::round(std::clamp(pose.clip_time, 0.0, longest_clip) * 1000)));
    put(at, static_cast<std::uint32_t>(pose.revision));
    put(at, cell(x, z));  // of the position as the frame carries it
    return frame;
}

engine::Result<TrafficPolicy> TrafficPolicy::load(const engine::Package& package) {
    return engine::read_document(package, "traffic-v13.json", [](const engine::JsonReader& json) {
        TrafficPolicy policy{.min_interval_ms = json["movement"]["minIntervalMs"].number(),
                             .idle_heartbeat_ms = json["movement"]["idleHeartbeatMs"].number()};
        for (const engine::JsonReader& action : json["actions"].members())
            policy.actions[action.key()] = action.boolean();
        return policy;
    });
}

bool TrafficGate::Key::same(const MovementPose& pose) const {
    return position == pose.position && rotation_y == pose.rotation_y && speed == pose.speed && clip == pose.clip &&
           paused == pose.paused && revision == pose.revision;
}

bool TrafficGate::accept(const MovementPose& pose, std::int64_t now_ms) {
    const double waited = static_cast<double>(now_ms) - last_sent_;
    if (waited < policy_.min_interval_ms) return false;
    // A clip that the policy doesn't list counts as one that repeats.
    const auto action = policy_.actions.find(pose.clip);
    const bool plays_once = action != policy_.actions.end() && action->second;
    // Clip time isn't part of the key, so a replay of the same clip shows by its time jumping
    // back. After 0.50 s, 0.10 s is a restart, while 0.45 s is within the tolerance.
    const bool restarted = plays_once && pose.clip_time + 0.08 < last_time_;
    last_time_ = pose.clip_time;
    if (has_key_ && last_key_.same(pose) && !restarted && waited < policy_.idle_heartbeat_ms) return false;

    last_sent_ = static_cast<double>(now_ms);
    has_key_ = true;
    last_key_.position = pose.position;
    last_key_.rotation_y = pose.rotation_y;
    last_key_.speed = pose.speed;
    last_key_.clip = pose.clip;
    last_key_.paused = pose.paused;
    last_key_.revision = pose.revision;
    return true;
}

// An infinite wait lets the next pose through at once.
void TrafficGate::reset() {
    last_sent_ = -std::numeric_limits<double>::infinity();
    has_key_ = false;
    last_time_ = 0;
}

}  // namespace game
