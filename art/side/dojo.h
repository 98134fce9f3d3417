#pragma once
// The training room. Its wall and what stands before it stay where they are on the screen, while the boards of the
// floor move under whoever walks.
#include "art/side/side.h"

namespace art::beside {

inline constexpr int room_width = 1024, room_height = 360;  // wide enough for any window
inline constexpr int floor_row = 213;                       // where the wall ends

// Wall and furniture; below them lies what the polished floor mirrors, see-through.
Picture paint_room(const View& view);
Picture paint_boards();  // the floor, from floor_row down; it repeats sideways
Stand paint_mat();       // lies around the dummy's foot

const place::Thing& dojo_thing(std::string_view id);

// The wooden man. wobble: pixels that its head moves aside, less and less toward the foot.
Stand dummy(const View& view, int wobble, bool hit);
struct Swing {
    double starts;  // seconds after a blow
    int wobble;
    bool hit;
};
inline constexpr Swing swings[] = {{0, 9, true}, {0.08, 6, true}, {0.16, -4, false}, {0.24, 2, false}};

}  // namespace art::beside
