/*
 * Moves stereo frames through a ring from a giving thread to a taking one. Each counts its frames
 * without ever wrapping, and the remainder by size_ is the place, so full and empty stay apart.
 */
#include "engine/sound/feed.h"

#include <algorithm>

namespace engine {

int Feed::give(const float* stereo, int frames) {
    frames = std::min(frames, room());
    const std::int64_t from = given_.load(std::memory_order_relaxed);
    for (int frame = 0; frame < frames; ++frame)
        std::copy_n(stereo + 2 * frame, 2, stereo_.data() + 2 * ((from + frame) % size_));
    // Stored after the copying, with release, so that the taker counts only finished frames.
    given_.store(from + frames, std::memory_order_release);
    return frames;
}

int Feed::take(float* stereo, int frames) {
    frames = std::min(frames, waiting());
    const std::int64_t from = taken_.load(std::memory_order_relaxed);
    for (int frame = 0; frame < frames; ++frame)
        std::copy_n(stereo_.data() + 2 * ((from + frame) % size_), 2, stereo + 2 * frame);
    // Only now may the giver write over these places.
    taken_.store(from + frames, std::memory_order_release);
    return frames;
}

}  // namespace engine
