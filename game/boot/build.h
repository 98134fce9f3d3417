#pragma once
// A build of the game: the newest one here, or an earlier one of data/builds.json. They differ in the way in, in
// what their connection knows of the world, and some in what a fight looks like.
#include "engine/files/files.h"

namespace game {

struct Build {
    std::string policy = "ports/atlas-residency-v1/startup-policy-v1.json";
    std::string art = "ports/login-art-regeneration-v2/";  // behind the start screen
    std::vector<std::string> without;                      // see ConnectionData::leave_out
    bool loads_at_start = true;                            // the world; else when the player wants to enter
    bool entry_overlay = true;
    bool floating_terminal = false, slender_terminal = false;  // see SignInPolicy
    int afterimages = 0;       // which of the first ten ways to draw the light behind a strike; 0: the one of today
    bool looks_first = false;  // the character, where the player pushes, before it does anything

    Build behind_welcome() const;  // the same from the welcome screen, which has pictures and a sign-in of its own

    // Empty: the newest. A name that none has fails with those that there are.
    static engine::Result<Build> choose(const engine::Package& package, std::string_view name);
};

}  // namespace game
