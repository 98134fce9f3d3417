#pragma once
// The measures of the training room and the rules of what one practises there.
#include "engine/host/input.h"
#include "game/places/place.h"
#include "game/training/practice.h"

namespace game {

struct TrainingPolicy {
    // The ground is seen from the side: what lies deep in the room is drawn nearer than it is.
    static constexpr double depth_share = 0.3;

    engine::Vec2 start, dummy;    // along the room, and toward the viewer: metres on the ground
    engine::Rect bounds;          // of the ground
    double pixels_per_meter = 0;  // of height
    double hover_height = 0;      // metres at which wings carry in a room
    int petals = 0;               // about who has taken the other form
    Practice::Policy practice;
    struct Keys {
        Practice::Deed deed;
        std::vector<engine::Key> keys;  // the first is shown
    };
    std::vector<Keys> keys;

    static engine::Result<TrainingPolicy> load(const engine::Package& package);
};

}  // namespace game
