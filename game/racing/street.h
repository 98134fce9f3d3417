#pragma once
// The ground of the race and the houses beside it. Patterns follow the numbers of the course's nodes: the same for
// everybody, and never stored.
#include "art/core/palette.h"
#include "game/racing/chase_camera.h"
#include "game/racing/race_scenery.h"

namespace game {

// All that changes with the hour. Pairs alternate along the road.
struct StreetColors {
    std::array<engine::Color, 6> sky;  // from the top to the horizon
    engine::Color people;              // multiplied with the riders
    engine::Color water, glint;
    std::array<engine::Color, 2> lawn, paving, verge, kerb, road;
    engine::Color dash, edge, pool;

    static const StreetColors& at(Hour hour);
};

class Street {
public:
    Street(const Course& course, const RaceScenery& scenery);

    // Of the way from one node to the next. Several may be drawn with equal order: the ground first, then the road.
    void draw_ground(ChasePen& pen, int node, const StreetColors& colors) const;
    void draw_road(ChasePen& pen, int node, const StreetColors& colors) const;
    void draw_marks(ChasePen& pen, int node, const StreetColors& colors) const;
    void draw_house(ChasePen& pen, const RaceScenery::House& house, Hour hour) const;
    void draw_gate(ChasePen& pen, Hour hour) const;
    // From there one looks over land to the road at that node, not over the lake.
    bool faces(int node, engine::Vec2 viewer) const;

private:
    char bank(int node, double side) const;  // side: −1 or 1, to the right
    double land_beside(int node) const;      // how far it goes: nobody gets farther, or another road is nearer there
    double bend(int node) const;             // the sine of how far the road turns soon, + to the right
    void strip(ChasePen& pen, int node, double from, double to, engine::Color color) const;

    const Course& course_;
    const RaceScenery& scenery_;
    std::vector<engine::Vec2> sides_;  // to the right, where the strips of two ways meet without a gap
    std::vector<double> land_;         // metres of it beside each node
};

inline engine::Color tone(art::Ramp ramp, int tone, float alpha = 1) {
    return engine::Color::rgb(art::hex_of(art::paint(ramp, tone)), alpha);
}

// The same for the same numbers, between 0 and 1.
double chance(int a, int b = 0, int c = 0);

}  // namespace game
