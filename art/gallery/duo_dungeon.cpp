// Two back to back on a bridge over the glow.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/places.h"

namespace art::gallery {
namespace {

void fighters(Stage& s) {
    Pose thrust, swing;
    thrust.root = {0, -3, 2};
    thrust.hand = {{{-6, -4, 12}, {4, -6, 12}}};
    thrust.blade = {-0.1, 0.25, 1};
    thrust.foot = {{{-3, 0, -7}, {2, 0, 7}}};
    thrust.sway = {0, 3, -4};
    swing.root = {0, -3, 4};
    swing.lean = 12;
    swing.twist = 30;
    swing.look = 8;
    swing.hand = {{{3, -4, 14}, {8, -11, -5}}};
    swing.blade = {0.5, -0.05, 1};
    swing.foot = {{{-1, 0, 8}, {2, 0, -6}}};
    swing.sway = {-4, 6, -7};
    swing.arc = unit({0, 1, 0.1});
    swing.sweep = 130;
    person(s, Who::leaf_girl, thrust, 324, on_bridge(80, 0), {.mood = Mood::fierce, .armed = true});
    person(s, Who::blade_boy, swing, 40, on_bridge(115, 2), {.mood = Mood::fierce, .armed = true});
}

void slimes(Stage& s) {
    const auto angry = [&](Ramp ramp, double facing, Vec3 at, Squash squash = Squash::rest, double size = 1.1) {
        slime(s, ramp, facing, at, {.squash = squash, .size = size, .mood = Mood::fierce});
    };
    angry(neon, 70, on_bridge(12, -10), Squash::stretched);
    angry(violet, 60, on_bridge(29, 22));
    slime(s, sakura, 300, on_bridge(173, 0, 6), {Squash::hit, 1.1, Mood::hurt, {}});
    angry(gold, 300, on_bridge(262, -14), Squash::pressed);
    angry(neon, 300, on_bridge(352, 14), Squash::aloft);
    angry(sakura, 310, on_bridge(474, 4), Squash::pressed);  // a tower of three leads the crowd
    angry(neon, 310, on_bridge(477, 4, 17));
    slime(s, gold, 310, on_bridge(474, 4, 34), {.size = 1.1, .mood = Mood::joy});
    angry(violet, 315, on_bridge(548, -6), Squash::rest, 1.9);
    angry(gold, 310, on_bridge(516, 24), Squash::stretched, 1);
    angry(sakura, 310, on_bridge(598, 20), Squash::pressed);
    angry(neon, 310, on_bridge(622, -16));
    for (int i : {0, 1}) {  // two more take a hot bath
        const Vec3 bath = s.spot(88 + i * 44, 318 + i * 10, lake_level - 5);
        const SlimeLook look{i ? Squash::pressed : Squash::rest, 1.1, i ? Mood::joy : Mood::asleep, {}};
        slime(s, ember, i ? 320 : 30, bath, look).least = {1, 0.9, 0.85};
    }
}

}  // namespace

Picture duo_dungeon(const View& view, int frame) {
    Stage s(view, 102, frame);
    s.rig.shade = {0.50, 0.42, 0.72};
    s.rig.to_key = unit({0, -0.42, 0.90});  // from below and before
    s.rig.key = {0.30, 0.10, -0.04};
    vault(s, {[](Canvas& far) {
              far.sky(far.height,
                      {paint(violet, 0), paint(violet, 0), paint(sakura, 0), paint(ember, 1), paint(ember, 2)});
          }});
    bridge(s);
    fighters(s);
    slimes(s);
    s.develop();
    embers(s);
    return s.picture();
}

}  // namespace art::gallery
