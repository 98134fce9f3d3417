#pragma once
// Nobody stands in anybody else.
#include <cmath>

#include "local_world/world.h"

namespace local_world {

constexpr float elbow_room = 0.8f;  // metres from middle to middle: games keep people 0.6 apart

inline bool stands_free(const World& world, const Point& place, const std::string& actor) {
    constexpr float floor = 2;  // metres: who is on another one isn't in the way
    bool free = true;
    world.tables.players.each([&](const PlayerRow& other) {
        free &= other.actor == actor || std::abs(other.place.y - place.y) > floor ||
                std::hypot(other.place.x - place.x, other.place.z - place.z) > elbow_room;
    });
    return free;
}

}  // namespace local_world
