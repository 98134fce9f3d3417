// Two back to back on a bridge over the glow.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

constexpr double lake_level = -112, bridge_z = 246, half_width = 40;

void row_of_arches(Canvas& c, int step, int offset, int wide, int top, Paint wall, Paint edge) {
    for (int y = 0; y < c.height; y++)
        for (int x = 0; x < c.width; x++) {
            const double k = ((x - offset) % step + step) % step - step / 2, dy = std::max(0, top + wide / 2 - y);
            const double out = std::sqrt(k * k + dy * dy) - wide / 2;
            if (out > 0) c.set(x, y, out > 4 ? wall : edge);
        }
}

// How high the blocks of the bridge lie; the heroes hold the top.
double crown(double x) {
    const double d = (x - 108) / 108;
    return std::max(-34.0, std::floor(26 - (x < 108 ? 20 : 9) * d * d + 0.5));
}
Vec3 on_bridge(double x, double z, double above = 0) { return {x, crown(x) + above, bridge_z + z}; }

// The front is flat art with holes: piers every 200 units, ring stones whose joints run toward the middle.
void bridge_front(Stage& s) {
    constexpr int rise = 20;
    const int top = s.base() + static_cast<int>(bridge_z + half_width) / 2 - rise;
    Canvas front(screen_width, static_cast<int>(-lake_level * s.view().cos_pitch) + rise);
    front.masonry(26, 11, 9);
    for (int y = 0; y < front.height; y++)
        for (int x = 0; x < front.width; x++) {
            const int k = (x + 192) % 200 - 100;
            const double up = (rise - y) / s.view().cos_pitch;
            const double dy = std::max(0.0, up - crown(x - k) + 112), r = std::sqrt(k * k + dy * dy);
            const double slope = dy > std::abs(k) ? k / dy : dy > 0 ? (k > 0 ? 2 : -2) - dy / k : 2 - up / 60;
            const double joint = slope * 4 + 80;
            if (up > crown(x / 24 * 24 + 12.0) - 4 || r < 78)
                front.set(x, y, clear);
            else if (r < 81)
                front.set(x, y, paint(ember, 4));  // the glow catches the edge
            else if (r < 92)
                front.set(x, y,
                          paint(stone, joint - std::floor(joint) < 0.14 ? 0
                                       : static_cast<int>(joint) % 2    ? 3
                                                                        : 2));
        }
    s.wall(front, 0, top, bridge_z + half_width + 1);
}

void bridge(Stage& s) {
    for (int i = -1; i < 27; i++) {
        const double x = i * 24.0 + 12, height = crown(x);
        Thing& t = s.add({x, 0, bridge_z});
        slab(t(), {-12.2, height - 26, -half_width}, {12.2, height, half_width}, {stone, 1})
            .paint()
            .box(here, {0, height, i % 3 * 20.0 - 20}, {20, 1.5, 0.8}, 0, {stone, 0});
        slab(t(), {-12.2, height - 6, half_width - 6}, {12.2, height + 5 + i % 2, half_width + 3}, {stone, 2}, 1);
    }
    bridge_front(s);
}

void cavern(Stage& s) {
    const int shore = s.base() - static_cast<int>(lake_level * s.view().cos_pitch);  // where the lake meets the vault
    Canvas far(screen_width, shore), vaults(screen_width, shore + 16), lake(screen_width, screen_height - shore);
    far.sky(shore, {paint(violet, 0), paint(violet, 0), paint(sakura, 0), paint(ember, 1), paint(ember, 2)});
    row_of_arches(far, 106, 20, 70, 26, paint(night, 2), paint(violet, 1));
    row_of_arches(vaults, 212, 104, 164, 18, paint(night, 1), paint(ember, 0));
    for (int y = 0; y < lake.height; y++)
        for (int x = 0; x < lake.width; x++) {  // calm shapes with bright hearts
            const double n = noise(x * 0.012, y * 0.055, 3) * 0.8 + noise(x * 0.045, y * 0.16, 4) * 0.2;
            lake.set(x, y, n > 0.69 ? paint(gold, n > 0.76 ? 3 : 2) : paint(ember, n > 0.52 ? 3 : 2));
        }
    s.wall(far, 0, 0, 0, true);
    s.wall(vaults, 0, 0, 40, true);
    s.floor(lake, 0, shore, lake_level, true);
    for (int i = 0; i < 8; i++)
        s.rig.lamps.push_back({{i * 92.0, lake_level - 6, bridge_z + 70}, {0.60, 0.20, 0}, 120});
}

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

void embers(Stage& s) {  // they rise, few get far
    s.specks(200, {0, lake_level, 0}, {640, 190, 420}, [&](int i, Vec3 p, int x, int y) {
        if (p.y - lake_level > 300 * chance(i, 4)) return;
        const Light c = shown_as(i % 3 ? paint(ember, 2 + i % 3) : paint(gold, 3));
        s.over(x, y, c);
        if (i % 3) return;
        s.over(x, y - 1, c);
        for (auto [dx, dy] : {std::pair{-1, 0}, {1, 0}, {0, 1}}) s.over(x + dx, y + dy, c, 0.35);
    });
}

}  // namespace

Picture duo_dungeon(const View& view, int frame) {
    Stage s(view, 102, frame);
    s.rig.shade = {0.50, 0.42, 0.72};
    s.rig.to_key = unit({0, -0.42, 0.90});  // from below and before
    s.rig.key = {0.30, 0.10, -0.04};
    cavern(s);
    bridge(s);
    fighters(s);
    slimes(s);
    s.develop();
    embers(s);
    return s.picture();
}

}  // namespace art::gallery
