// On wings and on the cycle: a few poses, and every clip shows one of them.
#include "art/figures/motion.h"

namespace art {
namespace {

// The full list of clips with the lengths they have on foot, so that both show the same moment of an action.
std::vector<Clip> all_from(const std::vector<Pose>& rest, const std::vector<Pose>& moving) {
    std::vector<Clip> out;
    for (const auto& list : {gaits(Hold::free), fist_fight(), jumps(Hold::free), feats(Hold::free)})
        for (Clip clip : list) {
            const std::vector<Pose>& poses = clip.name == "walk" || clip.name == "run" ? moving : rest;
            clip.frames.clear();
            const std::size_t count = clip.loop ? poses.size() : 1;
            for (std::size_t i = 0; i < count; i++)
                clip.frames.push_back({clip.duration * static_cast<double>(i) / static_cast<double>(count), poses[i]});
            out.push_back(clip);
        }
    return out;
}

}  // namespace

std::vector<Clip> flying() {
    std::vector<Pose> hover, glide;
    constexpr double beat[4] = {30, 8, -22, 4};
    for (int f = 0; f < 4; f++) {
        Pose p;
        p.root = {0, 9 + (f == 2 ? 2.0 : f == 0 ? -1.0 : 0.0), 0};
        p.hand = {{{-10, -10, 2}, {10, -10, 2}}};
        p.foot = {{{1.5, p.root.y - 1, -1}, {-1.5, p.root.y - 3, -3}}};
        p.toe = {46, 52};
        p.flap = beat[f];
        p.sway = {0, 2, -2};
        hover.push_back(p);

        p.lean = 38;
        p.nod = -4;
        p.root.z = -2;
        p.hand = {{{-9, -11, -6}, {9, -11, -6}}};
        p.foot = {{{1.5, p.root.y + 5, -15}, {-1.5, p.root.y + 3, -17}}};
        p.toe = {75, 80};
        p.sway = {0, 8, -10};
        glide.push_back(p);
    }
    return all_from(hover, glide);
}

std::vector<Clip> riding() {
    std::vector<Pose> rest, moving;
    for (int f = 0; f < 2; f++) {
        Pose p;
        p.root = {0, 5.0 + f, -5};
        p.lean = 16;
        p.hand = {{{-3, -9, 12}, {3, -9, 12}}};
        p.foot = {{{-4, 8.0 + f, 5}, {4, 8.0 + f, 5}}};
        p.sway = {0, 1, -2};
        rest.push_back(p);

        p.lean = 34;
        p.nod = -8;
        p.hand = {{{-3, -7, 14}, {3, -7, 14}}};
        p.sway = {0, 7, -10};
        moving.push_back(p);
    }
    return all_from(rest, moving);
}

}  // namespace art
