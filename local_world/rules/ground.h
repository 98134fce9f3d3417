#pragma once
// Where slimes may stand, and which ground an attack covers. Heights don't matter here: all of it lies in one plane.
#include "game/places/solids.h"
#include "local_world/rows.h"

namespace local_world {

constexpr float degree = 0.017453293f;
constexpr float facing_offset = 135 * degree;  // from a person's rotation to the yaw they look along; mobs have none

// Along the ground.
inline float distance_between(const Point& a, const Point& b) {
    const float x = a.x - b.x, z = a.z - b.z;
    return std::sqrt(x * x + z * z);
}
inline bool within(float metres, const Point& a, const Point& b) {
    const float x = a.x - b.x, z = a.z - b.z;
    return x * x + z * z < metres * metres;
}
float yaw_between(const Point& from, const Point& to);  // 0 looks along +z, as mobs and attacks do
Point ahead(const Point& from, float yaw, float metres);
float turned(float yaw);  // the same direction within half a turn either way
// Of the meadow, where fights.json counts from a point of its own.
Point meadow_place(const engine::JsonReader& fights, engine::Vec2 at);

// The ground that one attack covers: a sector, a whole ring, or a lane straight ahead.
struct Patch {
    Point from;
    float yaw = 0, reach = 0;
    float angle = 360;  // degrees
    float lane = 0;     // half the width of a lane; 0 for a sector

    bool covers(const Point& place, float body = 0) const;  // body: a radius that the reach may touch
};

// A slime moves in hops: it crouches, flies and lands.
struct Hop {
    Point from, to;
    std::int64_t leaves_at = 0, lands_at = 0;

    Hop(const Point& start, const Point& end, std::int64_t now);  // an ordinary one
    Hop(const Point& start, const Point& end, std::int64_t leaves, std::int64_t lands);
    Point at(std::int64_t now) const;
};

// Flat land with walls: the meadow, or a place of its own.
class Ground {
public:
    explicit Ground(const engine::Rect& bounds);  // x and z in the world
    explicit Ground(const game::Place& place);    // with all that stands there
    void add(game::Hull wall) { walls_.push_back(std::move(wall)); }
    void wall_off(float z) { top_ = z; }  // everything beyond it, towards smaller z

    bool holds(const Point& place) const;  // walls and all
    bool is_free(const Point& place, float body) const;
    bool is_wall(const Point& place, float body) const;  // that is higher than the place

private:
    float left_ = 0, top_ = 0, right_ = 0, bottom_ = 0;
    std::vector<game::Hull> walls_;
};

}  // namespace local_world
