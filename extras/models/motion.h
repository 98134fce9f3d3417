#pragma once
// Clips for skeletons: key frames for each bone, by name.
#include "engine/files/files.h"
#include "extras/space/scene.h"

namespace models {

struct Track {
    enum class Property { position, rotation, scale };
    std::string bone;
    Property property = Property::position;
    std::vector<double> times;   // seconds, ascending
    std::vector<double> values;  // for each time 3, or 4 of a rotation

    // Between keys; before the first and after the last as there. A vector has no fourth part.
    std::array<double, 4> at(double seconds) const;
};

struct Clip {
    double duration = 0, rate = 1;
    bool loop = false;
    std::optional<double> rate_per_speed;  // of one that walks
    std::vector<Track> tracks;

    double within(double seconds) const;  // around for a loop, else not beyond its ends
};

struct Motion {
    struct Blend {
        std::string action_key;  // clips with the same one replace each other at once
        bool combat = false, clamp_when_finished = false;
    };
    std::map<std::string, Clip, std::less<>> clips;
    std::map<std::string, engine::model::Pose, std::less<>> rest;  // of all bones that move
    std::map<std::string, Blend, std::less<>> blend_policy;
    struct Gait {
        double stride = 0, stance = 0, duration = 0;  // metres; the part of it with a foot down; seconds
    };
    std::map<std::string, Gait, std::less<>> gait;  // of who walks by its speed

    static engine::Result<Motion> load(const engine::Package& package, std::string_view path);
    const Clip* find(std::string_view name) const;
};

// Between two values of a track: rotations by the shorter way.
std::array<double, 4> mixed(Track::Property property, const std::array<double, 4>& a, const std::array<double, 4>& b,
                            double amount);
void set(engine::model::Pose& pose, Track::Property property, const std::array<double, 4>& value);
std::array<double, 4> get(const engine::model::Pose& pose, Track::Property property);

}  // namespace models
