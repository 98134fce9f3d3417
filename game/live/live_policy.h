#pragma once
// The numbers behind the shared world on this side: who is drawn, how movement is predicted and smoothed.
#include "game/live/pose_clocks.h"

namespace game {

struct LivePolicy {
    double interest_meters = 0;  // how far others are drawn
    std::size_t peer_limit = 0;  // and how many

    FacingPolicy facing;
    GaitClock::Speeds gait;
    JumpClock::Tuning jump;
    // How fast the pictures of a jump run against the clip that the server knows, by that clip's name.
    std::map<std::string, double, std::less<>> jump_rates;
    Locomotion::Rules locomotion;
    double hover_height = 0;     // metres at which wings carry
    double maximum_step = 0;     // seconds that one prediction covers, unless a frame is cut into too few
    double maximum_catchup = 0;  // seconds of a frame that count at all
    int maximum_substeps = 1;
    std::size_t log_size = 0;  // events that the motion log keeps
    double peer_decay = 0;     // a second: how fast a peer closes the gap to its row
    // The own character ignores the smallest pushes, and looks where the player pushes before it does anything.
    bool looks_first = false;

    static engine::Result<LivePolicy> load(const engine::Package& package);

    // A frame in equal steps; none for a frame without time.
    struct Steps {
        int count = 0;
        double seconds = 0;
    };
    Steps steps(double dt) const;
    double peer_share(double dt) const;  // of the gap that closes in a frame
    double jump_rate(std::string_view clip) const;
};

}  // namespace game
