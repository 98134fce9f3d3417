#pragma once
// Trees that look different from each eighth of a circle, with a page for each: which one shows a tree, and which have
// to be held. The game's trees look alike from all sides.
#include <cmath>
#include <set>

#include "engine/files/files.h"

namespace reserve {

// Usually a tree takes the light of the ground at its foot, and its shadow was baked. To compare, a file among the
// player's own has trees lit and shaded as all other things are, pixel by pixel.
enum class TreeLight { baked, as_things };

inline TreeLight tree_light(const engine::UserFiles& files) {
    const auto said = files.read_json("tree-render-diagnostic-v1.json");
    const bool older = said && said->is_object() && engine::text_or(*said, "mode") == "legacy-lighting";
    return older ? TreeLight::as_things : TreeLight::baked;
}

class TreeViews {
public:
    static constexpr int count = 8;

    explicit TreeViews(TreeLight light = TreeLight::baked) : light_(light) {}

    static int nearest(double view_angle) {
        return static_cast<int>(engine::positive_modulo(std::round(view_angle * 4 / engine::pi), count));
    }
    // The page of a tree that stands turned by so many quarters.
    static int page(int quarters, int view) { return ((2 * quarters - view) % count + count) % count; }

    // The pages to hold: all, so that a turn never waits. With how far away each pixel is they would be too large: then
    // those that are needed, and the one of the view before, since people turn back.
    std::set<int> held(std::set<int> needed, int view) {
        if (light_ == TreeLight::baked) return {0, 1, 2, 3, 4, 5, 6, 7};
        if (view != view_) before_ = std::exchange(view_, view);
        if (held_.contains(before_)) needed.insert(before_);
        return held_ = std::move(needed);
    }
    bool wants_depth() const { return light_ == TreeLight::as_things; }  // of each page, a second one
    bool wants_baked_shadows() const { return light_ == TreeLight::baked; }

private:
    const TreeLight light_;
    int view_ = -1, before_ = -1;
    std::set<int> held_;
};

}  // namespace reserve
