#pragma once
// Trees that look different from each eighth of a circle, with a page for each: which one shows a tree, and which have
// to be held. The game's trees look alike from all sides.
#include <cmath>
#include <set>

#include "engine/base/geometry.h"

namespace reserve {

class TreeViews {
public:
    static constexpr int count = 8;

    static int nearest(double view_angle) {
        return static_cast<int>(engine::positive_modulo(std::round(view_angle * 4 / engine::pi), count));
    }
    // The page of a tree that stands turned by so many quarters.
    static int page(int quarters, int view) { return ((2 * quarters - view) % count + count) % count; }

    // The pages to hold: those that are needed, and the one of the view before, since people turn back.
    std::set<int> held(std::set<int> needed, int view) {
        if (view != view_) before_ = std::exchange(view_, view);
        if (held_.contains(before_)) needed.insert(before_);
        return held_ = std::move(needed);
    }

private:
    int view_ = -1, before_ = -1;
    std::set<int> held_;
};

}  // namespace reserve
