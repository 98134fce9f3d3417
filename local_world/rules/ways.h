#pragma once
// How people can have come from one point to another. The places of the game decide, so that nobody is stopped who was
// free there.
#include "game/places/places.h"
#include "local_world/crowd.h"

namespace local_world {

class Ways {
public:
    explicit Ways(const game::Places& places) : places_(places) {}

    const game::Place* place_at(const Point& feet) const;  // null: nowhere, where nobody is held
    float floor(const Point& feet) const;                  // the height of what is below them
    // The lowest that one can have come down to there from that height: beside a thing, but not into it.
    float lowest(const Point& feet, float from_height) const;
    // Whether someone who goes so far at most can have come from one point to the other: in the same place, and past
    // no more than one corner.
    bool leads(const Point& from, const Point& to, float reach) const;

private:
    bool is_free(const engine::Vec3& from, const engine::Vec3& to) const;

    const game::Places& places_;
    mutable game::HullSweep::Hulls near_;  // kept for its memory
};

}  // namespace local_world
