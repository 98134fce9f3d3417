#include "art/figures/rules.h"

#include <fmt/format.h>

namespace art {
namespace {

constexpr const char* wanted[] = {"idle",    "walk",    "run",     "combat",     "pulse",     "strike1",
                                  "strike2", "strike3", "strike4", "jump_start", "jump_loop", "jump_land",
                                  "bankai",  "heavy",   "shot",    "kick",       "roll",      "hurt",
                                  "fall",    "getup",   "drink",   "pickup",     "prowl"};

// Where the right or left foot is in a frame, seen along the way the figure goes.
double ankle_ahead(const Still& still, int foot, const View& view) {
    return Skeleton({}, still.pose, 0, view).ankle[static_cast<std::size_t>(foot)].z;
}

void check_feet(const Clip& clip, int step, const View& view, std::vector<std::string>& broken) {
    for (std::size_t f = 0; f < clip.frames.size(); f++)
        for (int foot : {0, 1}) {
            const Still &now = clip.frames[f], &next = clip.frames[(f + 1) % clip.frames.size()];
            auto stands = [&](const Still& s) { return s.pose.foot[static_cast<std::size_t>(foot)].y <= 0.5; };
            if (!stands(now) || !stands(next)) continue;
            const double moved = ankle_ahead(now, foot, view) - ankle_ahead(next, foot, view);
            if (std::fabs(moved - step) > 0.25)
                broken.push_back(fmt::format("{}: after frame {} a standing foot moves {:.2f} pixels, not {}",
                                             clip.name, f, moved, step));
        }
}

// Away from the gaits, a foot that stands in two frames stands where it stood, and the leg reaches it.
void check_stand(const Clip& clip, const View& view, std::vector<std::string>& broken) {
    for (std::size_t f = 0; f < clip.frames.size(); f++)
        for (std::size_t foot : {0u, 1u}) {
            const Pose& now = clip.frames[f].pose;
            if (now.foot[foot].y > 0.5 || now.tumble != 0) continue;
            const Skeleton s({}, now, 0, view);
            const Vec3 meant = yaw(now.spin) * (Vec3{side[foot] * (s.build.hip + 1.6), 4, 0} + now.foot[foot]);
            if ((s.ankle[foot] - meant).length() > 1.5)
                broken.push_back(fmt::format("{}: in frame {} a leg is too short for its foot", clip.name, f));
            if (f + 1 == clip.frames.size()) continue;
            const Pose& next = clip.frames[f + 1].pose;
            const Vec3 moved = next.foot[foot] - now.foot[foot];
            if (next.foot[foot].y <= 0.5 && next.tumble == 0 && next.spin == now.spin &&
                moved.x * moved.x + moved.z * moved.z > 2.5)
                broken.push_back(fmt::format("{}: a foot slips after frame {}", clip.name, f));
        }
}

// What the hand holds goes past the head, not through it.
void check_blade(const Clip& clip, const View& view, std::vector<std::string>& broken) {
    for (std::size_t f = 0; f < clip.frames.size(); f++) {
        const Skeleton s({}, clip.frames[f].pose, 0, view);
        for (double along = 4; along < 30; along += 2)
            if ((s.grip({0, along, 0}) - s.head.at).length() < s.build.head + 0.5) {
                broken.push_back(fmt::format("{}: in frame {} the weapon goes through the head", clip.name, f));
                break;
            }
    }
}

}  // namespace

std::vector<std::string> broken_rules(const Stance& stance, const View& view) {
    std::vector<std::string> broken;
    for (const char* name : wanted)
        if (std::none_of(stance.clips.begin(), stance.clips.end(), [&](const Clip& c) { return c.name == name; }))
            broken.push_back(fmt::format("there is no {}", name));
    for (const Clip& clip : stance.clips) {
        if (clip.frames.empty() || clip.frames.front().seconds != 0)
            broken.push_back(clip.name + ": no frame at its start");
        for (std::size_t i = 1; i < clip.frames.size(); i++)
            if (clip.frames[i].seconds <= clip.frames[i - 1].seconds || clip.frames[i].seconds >= clip.duration)
                broken.push_back(fmt::format("{}: frame {} is out of time", clip.name, i));
        if (stance.name == "flight" || stance.name == "cycle") continue;
        if (stance.name != "hands") check_blade(clip, view, broken);
        if (clip.name == "walk" || clip.name == "prowl")
            check_feet(clip, walk_step, view, broken);
        else if (clip.name == "run")
            check_feet(clip, run_step, view, broken);
        else
            check_stand(clip, view, broken);
    }
    for (std::string& what : broken) what = stance.name + "/" + what;
    return broken;
}

}  // namespace art
