#pragma once
// One frame, for all who live in the world. Never kept.
#include "game/places/place.h"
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
    // Where a person who stands there is seen, without what they hold.
    engine::Rect person(engine::Vec3 world) const {
        const engine::Vec2 foot = pixel(world);
        const double scale = screen.sprite_scale(place.local(world)), wide = 26 * scale, high = 62 * scale;
        return {foot.x - wide / 2, foot.y - high, wide, high};
    }
    engine::Vec3 feet() const { return place.global(self, height); }  // of the own character, in the world
    // The draw order of a person who stands there, or is above it: before whatever carries them.
    int person_order(engine::Vec3 world) const;
};

}  // namespace game
