// What people do with empty hands: come back to life, sit, dance.
#include "art/figures/keys.h"

namespace art {
namespace {

constexpr Vec3 low{-0.6, -0.5, 0.7};

Clip steps(const char* name, const char* source, double seconds, const std::vector<Key>& keys) {
    std::vector<Still> frames;
    for (const Key& k : keys)
        frames.push_back({seconds * static_cast<double>(frames.size()) / static_cast<double>(keys.size()), k});
    return clip(name, source, true, seconds, frames);
}

}  // namespace

std::vector<Clip> pastimes() {
    std::vector<Clip> out;
    {  // Coming back to life: lifted off the ground by nothing, set down softly.
        const Vec3 open{-0.4, -0.4, 0.8};
        const Key lying{{0, -20, 7}, {0, 0, 0}, {-12, -8, -3}, {11, 2, -4}, open, {-4, -9, -1}, {4, -9, 2}};
        const Key lifted{{0, -8, 5}, {-10, 0, 0}, {-9, -9, -8}, {9, -9, -8}, open, {-2, -2, -4}, {2, -3, -6}};
        const Key hung{{0, 10, 2}, {-20, 0, 0}, {-12, -6, -6}, {12, -6, -6}, open, {0, 9, -4}, {0, 7, -7}};
        const Key bright{{0, 13, 0}, {-10, 0, 0}, {-14, 4, -1}, {14, 4, -1}, open, {1, 13, -1}, {-1, 10, -5}};
        const Key landed{{0, -9, 0}, {24, 0, 0}, {-10, -7, 0}, {10, -7, 0}, open, {0, 0, 0}, {0, 0, 0}};
        out.push_back(clip("revive", "combat_revive", false, 1.3,
                           {{0, lying.tumbled(-88).stretched(1.3).looks({26, 14, 0}).faces(blink)},
                            {0.15, lifted.tumbled(-60).faces(blink)},
                            {0.35, hung.tumbled(-24).looks({-8, 0, 0}).faces(blink)},
                            {0.6, bright},
                            {0.9, landed},
                            {1.08, idle(Hold::free).frames[0].pose}}));
    }
    {  // On a bench, 16 pixels high, and on the ground.
        const Key bench{{0, -8, -3}, {4, 0, 0}, {-4, -13, 8}, {4, -13, 8}, {-0.9, 0, 0.4}, {0, 0, 8}, {0, 0, 8}};
        Key breath = bench, swing = bench;
        breath.hips.y -= 0.5, breath.chest.x = 7;
        swing.foot0 = {0, 3, 11}, swing.foot1 = {0, 1, 6};
        out.push_back(
            clip("sit", "sit", true, 3.6,
                 {{0, bench}, {0.9, breath}, {1.8, bench.looks({0, 16, 6})}, {2.7, swing.looks({0, 10, 4})}}));
        const Key ground{{0, -20, -2},   {-14, 0, 0}, {-11, -10, -8}, {8, -10, 6},
                         {-0.9, 0, 0.4}, {-3, 0, 15}, {3, 0, 9}};
        Key look = ground;
        look.chest = {-10, 6, 3};
        out.push_back(clip("rest", "rest", true, 3.2,
                           {{0, ground.looks({8, 0, 0})},
                            {0.8, look.looks({8, 4, 0})},
                            {1.6, look.looks({4, 18, 8})},
                            {2.8, ground.looks({8, 0, 0}).faces(blink)}}));
    }
    // Two beats a second, a step on each half: every second pose is low and on the beat.
    out.push_back(steps("dance", "dance_loop", 2,
                        {
                            {{-3, -5, 0}, {8, -16, -12}, {-9, 2, 9}, {12, -10, -3}, low, {-4, 0, 0}, {0, 2, 3}},
                            {{-1, -1, 0}, {-4, 0, -4}, {-10, 11, 4}, {13, -5, 0}, low, {-4, 0, 0}, {1, 7, 3}},
                            {{3, -5, 0}, {8, 16, 12}, {-12, -10, -3}, {9, 2, 9}, low, {0, 2, 3}, {4, 0, 0}},
                            {{1, -1, 0}, {-4, 0, 4}, {-13, -5, 0}, {10, 11, 4}, low, {-1, 7, 3}, {4, 0, 0}},
                            {{0, -8, 0}, {20, -10, 0}, {-5, -8, 10}, {5, -8, 10}, low, {-5, 0, 1}, {5, 0, 1}},
                            {{0, 5, 0}, {-10, 10, 0}, {-10, 12, 2}, {10, 12, 2}, low, {-5, 5, 0}, {5, 5, 0}},
                            {{0, -7, 0}, {14, 24, 8}, {-10, -2, 2}, {9, 8, 4}, low, {-5, 0, 1}, {5, 0, 1}},
                            {{0, -2, 0}, {0, -24, -8}, {-9, 8, 4}, {10, -2, 2}, low, {-5, 0, 1}, {5, 2, 1}},
                        }));
    // Slow: the weight travels from foot to foot, the arms float after it, and then one turns.
    const Key rise{{0, 0, 0}, {-6, 0, 0}, {-10, 12, 4}, {10, 12, 4}, low, {2, 2, 0}, {-2, 2, 0}};
    out.push_back(steps("sway", "dance_slow", 4,
                        {
                            {{-4, -4, 0}, {0, -10, -12}, {-9, 13, 3}, {13, -5, 4}, low, {-3, 0, 0}, {3, 2, 1}},
                            {{0, -2, 0}, {-6, 0, 0}, {-14, 3, 3}, {14, 3, 3}, low, {-3, 0, 0}, {3, 0, 1}},
                            {{4, -4, 0}, {0, 10, 12}, {-13, -5, 4}, {9, 13, 3}, low, {-3, 2, 0}, {3, 0, 1}},
                            {{0, -8, 0}, {16, 0, 0}, {-2, -9, 11}, {2, -9, 11}, low, {-3, 0, 0}, {3, 0, 1}},
                            rise.spun(90),
                            rise.spun(180),
                            rise.spun(270),
                            {{0, -3, 0}, {4, 0, -4}, {-14, -3, 3}, {14, -1, 3}, low, {-3, 0, 0}, {3, 0, 1}},
                        }));
    return out;
}

}  // namespace art
