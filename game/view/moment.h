#pragma once
// One frame, for all who live in the world. Never kept.
#include "game/view/place.h"
#include "game/view/screen_mapping.h"

namespace game {

struct Moment {
    double dt, seconds;  // since the last frame, and since the start
    double world_ms;     // by the world's clock, as all times in its tables
    const ScreenMapping& screen;
    const Place& place;
    engine::Vec2 self;  // where the own character stands in the place
    double height;      // of its feet above the floor
    bool occupied;      // a window or a menu has the player's attention

    const Navigation& view() const { return screen.navigation(); }
    engine::Vec2 pixel(engine::Vec3 world) const {
        return screen.screen_pixel(place.local(world), place.height(world));
    }
};

}  // namespace game
