#pragma once
// Which of his pictures the King shows: what he threatens, what he has just done, whether he sits there dazed.
#include "game/king/king_state.h"
#include "game/mobs/mob.h"

namespace game {

class KingPose {
public:
    void update(double dt, double world_ms, const KingState::Boss& boss, const Mob& mob);

    std::string_view clip() const { return clip_; }  // empty: as for any other enemy
    double seconds() const { return seconds_; }      // in that clip

private:
    void show(std::string_view clip);
    bool show_since(double moment, double world_ms, std::string_view clip, double lasts_ms);

    std::string_view clip_;
    double seconds_ = 0, left_ = 0;  // the latter until something else may show
    std::optional<KingCast> cast_;
    int rage_ = 0;  // that he has shown
};

}  // namespace game
