#include "game/king/king_pose.h"

namespace game {
namespace {

constexpr double blow_seconds = 0.34, notice_seconds = 1, roar_seconds = 0.56;
constexpr double hit_ms = 350, chase_ms = 1060, hop_ms = 18'900;

struct Act {
    std::string_view skill, wind_up, blow;
};
constexpr Act acts[] = {
    {"gel_spit", "wind_up_spit", "spit"}, {"crown_crush", "wind_up_crush", "crush"}, {"royal_feast", "feast", ""}};

const Act& act_of(const KingCast& cast) {
    const auto found = std::ranges::find(acts, cast.skill, &Act::skill);
    return found == std::end(acts) ? acts[0] : *found;
}

constexpr std::string_view phases[] = {"idle", "awake", "angry", "furious"},
                           moods[] = {"idle", "idle_1", "idle_2", "idle_3"};

int rage_in(const KingState::Boss& boss) {
    const auto found = std::ranges::find(phases, boss.phase);
    return found == std::end(phases) ? 1 : static_cast<int>(found - std::begin(phases));
}

}  // namespace

void KingPose::show(std::string_view clip) {
    if (clip != clip_) seconds_ = 0;
    clip_ = clip;
}

// Whether that clip, which began at a moment of the world, still runs.
bool KingPose::show_since(double moment, double world_ms, std::string_view clip, double lasts_ms) {
    const double since = world_ms - moment;
    if (since >= lasts_ms) return false;
    clip_ = clip;
    seconds_ = std::max(0.0, since / 1000);
    return true;
}

void KingPose::update(double dt, double world_ms, const KingState::Boss& boss, const Mob& mob) {
    seconds_ += dt;
    left_ -= dt;
    const std::optional<KingCast> before = std::exchange(cast_, boss.cast);
    if (mob.comes_or_goes()) {
        rage_ = 0;
        left_ = 0;
        return show("");
    }
    if (cast_) {
        left_ = 0;
        if (before != cast_) seconds_ = 0;  // also when it is the same once more
        return show(act_of(*cast_).wind_up);
    }
    if (before && !act_of(*before).blow.empty()) {
        left_ = blow_seconds;
        return show(act_of(*before).blow);
    }
    if (left_ > 0) return;
    if (boss.fights() && world_ms < boss.vulnerable_until) return show("rest");
    if (show_since(boss.called_at, world_ms, "notice", 1000 * notice_seconds)) return;

    const int shown = std::exchange(rage_, rage_in(boss));
    if (rage_ > shown) {
        left_ = shown == 0 ? notice_seconds : roar_seconds;
        return show(shown == 0 ? "notice" : "roar");
    }
    const MobRow& row = mob.row();
    if (show_since(static_cast<double>(row.hit_at), world_ms, "hit", hit_ms)) return;
    const bool fights = boss.fights();
    if (show_since(static_cast<double>(row.hop_at), world_ms, fights ? "chase" : "hop", fights ? chase_ms : hop_ms))
        return;
    show(moods[rage_]);
}

}  // namespace game
