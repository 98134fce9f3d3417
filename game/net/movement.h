#pragma once
// The own character's movement on its way to the world: which poses are worth a frame, and the frame itself.
#include <array>
#include <limits>
#include <map>
#include <optional>
#include <string>

#include "engine/base/geometry.h"
#include "engine/files/files.h"

namespace game {

struct MovementPose {
    engine::Vec3 position;  // metres, y up
    double rotation_y = 0;  // radians
    double speed = 0;       // metres a second
    std::string_view clip;
    int revision = 0;      // the own row's motionRevision that the game last took over
    double clip_time = 0;  // seconds
    bool paused = false;   // the clip is held
};

using MovementFrame = std::array<std::uint8_t, 36>;

class MovementEncoder {
public:
    explicit MovementEncoder(std::vector<std::string> animations) : animations_(std::move(animations)) {}

    // Nothing for a clip that the protocol doesn't list.
    std::optional<MovementFrame> encode(const MovementPose& pose, std::uint32_t sequence,
                                        std::uint32_t client_time) const;
    static std::uint16_t cell(double x, double z);  // a hash of the 64 m cell that holds the point

private:
    std::vector<std::string> animations_;
};

struct TrafficPolicy {
    double min_interval_ms = 0, idle_heartbeat_ms = 0;
    std::map<std::string, bool, std::less<>> actions;  // clips that play once

    static engine::Result<TrafficPolicy> load(const engine::Package& package);
};

// Lets a changed pose through, but never too soon after the last one; an unchanged one now and then.
class TrafficGate {
public:
    explicit TrafficGate(TrafficPolicy policy) : policy_(std::move(policy)) {}

    bool accept(const MovementPose& pose, std::int64_t now_ms);
    void reset();

private:
    struct Key {
        engine::Vec3 position;
        double rotation_y = 0, speed = 0;
        std::string clip;
        bool paused = false;
        int revision = 0;
        bool same(const MovementPose& pose) const;
    };

    TrafficPolicy policy_;
    double last_sent_ = -std::numeric_limits<double>::infinity();
    bool has_key_ = false;
    Key last_key_;
    double last_time_ = 0;
};

}  // namespace game
