#pragma once
// The light behind a strike as ten earlier builds drew it. They differ in six switches; all trace the reach of the blow
// itself, and know neither fists nor thrusts.
#include "game/effects/ribbon.h"

namespace reserve {

struct AfterimageVersion {
    int number = 0;
    bool sharp_ends = false;        // a band narrows to nothing at its ends; before, it keeps 30 % of its width
    bool bounds_active = false;     // blows that hit for very long leave none
    bool heeds_floor = false;       // heights count from the floor one is on, and another floor clears all
    bool clips_telegraphs = false;  // at the near plane
    bool convex = false;            // what is drawn is the hull of its corners
    bool checks_fills = false;      // no ground is filled that can't be cut into triangles

    std::optional<game::Ribbon> afterimage(const game::AttackShape& shape, const game::CombatAction& action, double now,
                                           game::AfterimagePolicy policy) const;
    // Four corners each, as Ribbon::quads.
    void quads(const game::Ribbon& ribbon, std::vector<engine::Vec3>& out, double age, int layer,
               const game::AfterimagePolicy& policy) const;
    // A polygon of the screen as it is filled; empty: not at all.
    std::vector<engine::Vec2> present(std::vector<engine::Vec2> polygon) const;
    // Whether a piece of the ground under attack is filled. `behind`: a corner of it lies behind the eye.
    bool fills(const std::vector<engine::Vec2>& piece, bool behind) const;
    std::string context(std::string_view actor_id, std::string_view origin, std::string_view place) const;
};

inline constexpr std::array<AfterimageVersion, 10> afterimage_versions = {{{1},
                                                                           {2, true},
                                                                           {3, true, true, true},
                                                                           {4, true, true, true, true},
                                                                           {5, true, true, true, true},
                                                                           {6, true, true, true, true},
                                                                           {7, true, true, true, true},
                                                                           {8, true, true, true, true},
                                                                           {9, true, true, true, true, true},
                                                                           {10, true, true, true, true, true, true}}};

}  // namespace reserve
