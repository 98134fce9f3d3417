#pragma once
// What moves in a picture: the boxes in which its frames differ, so that the game paints only these anew.
#include "art/core/picture.h"

namespace art::gallery {

inline constexpr int frame_count = 4;  // the first is the picture at rest

struct Loop {
    int x, y, width, height;
    int frames;  // all of them, or two where only the first two differ: a blink
};
std::vector<Loop> loops(const std::vector<Picture>& frames);

// Each loop's frames side by side, one loop below the other.
Picture loop_sheet(const std::vector<Picture>& frames, const std::vector<Loop>& loops);

}  // namespace art::gallery
