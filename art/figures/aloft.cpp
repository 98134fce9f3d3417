// On wings and on the cycle there are three ways to be: waiting, going, and going fast. Every clip shows one of them.
#include "art/figures/keys.h"

namespace art {
namespace {

using Poses = std::vector<Pose>;

// The full list of clips with the lengths they have on foot, so that both show the same moment of an action.
std::vector<Clip> all_from(const Poses& idle, const Poses& forward, const Poses& lean) {
    std::vector<Clip> out;
    for (const auto& list : {gaits(Hold::free), fist_fight(), jumps(Hold::free), feats(Hold::free, {}), {prowl({})}})
        for (Clip c : list) {
            const Poses& poses = c.name == "walk" || c.name == "prowl" ? forward : c.name == "run" ? lean : idle;
            c.frames.clear();
            const std::size_t count = c.loop ? poses.size() : 1;
            for (std::size_t i = 0; i < count; i++)
                c.frames.push_back({c.duration * static_cast<double>(i) / static_cast<double>(count), poses[i]});
            out.push_back(c);
        }
    return out;
}

}  // namespace

// The wings press down, and the body rises a moment later.
std::vector<Clip> flying() {
    constexpr double beat[4] = {42, 14, -30, -6}, lift[4] = {-1, 0, 2, 1};
    Poses idle, forward, lean;
    for (int f = 0; f < 4; f++) {
        const double y = 10 + lift[f], late = lift[(f + 3) % 4];
        auto add = [&](Poses& to, const Key& k, Vec3 sway) {
            Pose p = k;
            p.flap = beat[f] * (1 - p.tumble / 100) - p.tumble * 0.5;  // the head is in their way when one lies flat
            p.sway = sway, p.toe = {{48, 54}};
            to.push_back(p);
        };
        add(idle,
            Key{{0, y, 0},
                {2, 0, 0},
                {-10, -9 - late, 3},
                {10, -9 - late, 3},
                {0, -1, 0},
                {1.5, y - 1 + late, -2},
                {-1, y + 3 + late, -6}},
            {0, 2 - late, -2});
        add(forward,
            Key{{0, y, -1},
                {10, 0, 0},
                {-10, -10, -3 - late},
                {9, -8, 5},
                {0, -1, 0},
                {1.5, y - 1, -2},
                {-1, y + 4, -6 - late}}
                .tumbled(26)
                .looks({-22, 0, 0}),
            {0, 5 - late, -7});
        add(lean,
            Key{{0, y, -2},
                {8, 0, 0},
                {-9, -13, -4},
                {9, -13, -4},
                {0, -1, 0},
                {1.5, y - 1, -1 - late},
                {-1, y + 1, -4 + late}}
                .tumbled(48)
                .looks({-40, 0, 0}),
            {0, 8 - late, -11});
    }
    return all_from(idle, forward, lean);
}

std::vector<Clip> riding() {
    Poses idle, forward, lean;
    for (int f = 0; f < 4; f++) {
        auto add = [&](Poses& to, const Key& k, Vec3 sway, double turned) {
            Pose p = k;
            p.toe = {{0, 0}}, p.sway = sway, p.wheel = f * turned;
            to.push_back(p);
        };
        const double up = f % 2, y = 5 + up;
        add(idle, Key{{0, y, -5}, {0, 4, 0}, {-3, -9, 12}, {7, -13, 5}, {0, -1, 0}, {-4, y + 3, 5}, {5, y + 3, 4}},
            {0, 1, -2}, 0);
        add(forward, Key{{0, y, -5}, {22, 0, 0}, {-3, -8, 13}, {3, -8, 13}, {0, -1, 0}, {-4, y + 3, 4}, {4, y + 3, 4}},
            {0, 5 + up, -8}, 22.5);
        add(lean,
            Key{{0, y + 1, -8}, {46, 0, 0}, {-3, -5, 15}, {3, -5, 15}, {0, -1, 0}, {-4, y + 4, -1}, {4, y + 4, -1}}
                .looks({-10, 0, 0}),
            {0, 8 + up, -11}, 67.5);
    }
    return all_from(idle, forward, lean);
}

}  // namespace art
