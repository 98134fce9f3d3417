/*
 * Turns the places of one pointer into stamps on the draft. A stroke lasts from a press that
 * succeeds until finish_stroke, which frees the hand for the next.
 */
#include "game/masters/brush_hand.h"

#include <algorithm>
#include <cmath>

namespace game {

bool BrushHand::press(int finger, engine::Vec2 ground) {
    if (finger_ || !draft_.begin_stroke()) return false;
    finger_ = finger;
    move(ground);
    return true;
}

void BrushHand::move(engine::Vec2 ground) {
    constexpr double far = 1000;  // nobody paints that fast
    // Rounds down on both sides of zero: -0.3 belongs to cell -1.
    const auto number = [&](double at) { return static_cast<int>(std::floor(std::clamp(at, -far, far))); };
    const Cell cell{number(ground.x), number(ground.y)};
    if (last_ == cell) return;
    const Cell from = last_.value_or(cell);
    // The longer side sets the steps, so neighbouring stamps touch: 4 across and 2 down take 4.
    const int dx = cell.x - from.x, dz = cell.z - from.z, steps = std::max(std::abs(dx), std::abs(dz));
    for (int i = 0; i <= steps; ++i) {
        const double way = double(i) / std::max(1, steps);
        draft_.stamp(static_cast<int>(std::lround(from.x + dx * way)), static_cast<int>(std::lround(from.z + dz * way)),
                     brush);
    }
    last_ = cell;
}

bool BrushHand::finish_stroke() {
    finger_.reset();
    last_.reset();
    return draft_.end_stroke();
}

}  // namespace game
