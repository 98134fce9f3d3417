// Night in the king's hall, still dry. He sleeps; three are nearly done.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

void carpet(Canvas& floor) {  // from the door to his bed
    for (int y = 0; y < floor.height; y++)
        for (int x = 0; x < floor.width; x++) {
            const int across = std::abs(x + 2 * y - 560);
            if (x > 170 && across < 46) floor.set(x, y, across > 38 && across < 43 ? paint(gold, 2) : paint(violet, 2));
        }
}

void torch(Stage& s, Vec3 at) {
    Thing& t = s.add(at);
    t.casts = false;
    t().limb({0, -16, 0}, {0, 2, 4}, 1.6, 2.6, dark_oak).limb({0, -8, -8}, {0, -6, 2}, 1.2, 1.2, iron);
    t().ball(here, {0, 7, 4}, {4.4, 6, 4}, {ember, 3, Finish::glow})
        .limb({0, 9, 4}, {1 - s.bob(whole(at.x)), 17, 4}, 3, 0.7, {ember, 3, Finish::glow})
        .paint()
        .ball(here, {0, 6, 7}, {2.6, 4, 4}, {gold, 3, Finish::glow});
    s.rig.lamps.push_back({at + Vec3{0, 8, 22}, {0.74, 0.38, 0.08}, 170, 19});
}

void bed(Stage& s, Vec3 king) {
    Thing& t = s.add(king);
    t().ball(here, {0, 9, 0}, {78, 12, 60}, {ember, 1, Finish::silk})
        .paint()
        .box(here, {0, 9, 0}, {100, 1.4, 100}, 0, {gold, 2});
    for (double way : side)
        t().ball(here, {way * 76, 8, 14}, {5, 5, 5}, brass)
            .limb({way * 78, 6, 16}, {way * 84, 2, 22}, 2, 3.4, {gold, 2});
    slime(s, violet, 8, king + Vec3{0, 12, 0}, {.size = 4.7, .mood = Mood::asleep, .hat = bare});
    Thing& dream = s.add(king + Vec3{13, 47, 60});
    dream().ball(here, {}, Vec3{7, 7, 6} + Vec3{1, 1, 0} * s.bob(), {neon, 2, Finish::jelly});
    dream.least = {0.9, 0.9, 1};
}

void thieves(Stage& s, Vec3 king) {
    const Vec3 foot = king + Vec3{93, 0, 8};
    Pose carry, reach, watch;
    carry.root = {0, -2, 0};
    carry.hand = {{{-4, 9, 2}, {4, 9, 2}}};
    carry.foot = {{{-3, 0, 2}, {3, 0, -3}}};
    reach.hand = {{{0, 3, 16}, {0, 3, 16}}};
    reach.lean = 16;
    reach.foot = {{{3, 0, 0}, {-3, 0, 0}}};
    reach.sway = {0, -2, -4};
    person(s, Who::old_knight, carry, 310, foot, {.mood = Mood::hurt});
    person(s, Who::blade_boy, reach, 286, foot + Vec3{0, 48, 0}, {.mood = Mood::joy});
    Thing& crown = s.add({foot.x - 43, foot.y + 98, foot.z + 4});
    kings_crown(crown.layers[0], {{}, roll(-14)});
    crown.least = {0.96, 0.90, 0.84};
    watch.hand = {{{-6, -8, 8}, {7, 5, 9}}};
    watch.foot = {{{0, 4, -3}, {0, 7, -6}}};
    person(s, Who::angel, watch, 40, king + Vec3{-46, 108, 20}, {.mood = Mood::joy});
}

void helmet(Sculpt& s, const Frame& top) {
    const Material steel{cloth, 0, Finish::metal};
    s.part()
        .ball(top, {0, -4, 0}, {10, 9, 10}, steel)
        .cut()
        .box(top, {0, -12, 0}, {20, 8, 20}, 0, steel)
        .paint()
        .box(top, {0, -3, 0}, {20, 1, 20}, 0, brass);
    s.part().limb(top({0, 5, 0}), top({3, 10, -3}), 2.4, 1, {ember, 1});
}

// What the large do, the small do, too.
void guards(Stage& s) {
    const Vec3 post = s.spot(532, 286);
    treasure_chest(s, post + Vec3{0, 0, -34});
    for (double way : side) {
        slime(s, way < 0 ? neon : ember, way * -12, post + Vec3{way * 17, 0, 6},
              {.squash = Squash::pressed, .size = 1.3, .mood = Mood::asleep, .hat = way < 0 ? helmet : bare});
        Thing& spear = s.add(post + Vec3{way * 42, 0, 0});
        spear()
            .limb({}, {-way * 9, 70, -6}, 1.3, 1.3, oak)
            .limb({-way * 9, 70, -6}, {-way * 11, 82, -7}, 4, 0.6, {cloth, 1, Finish::metal});
    }
    const Vec3 pair = post + Vec3{56, 0, 20};
    slime(s, gold, 300, pair, {.size = 0.85, .mood = Mood::hurt});
    slime(s, sakura, 300, pair + Vec3{-1, 16, 0},
          {.squash = Squash::stretched, .size = 0.85, .mood = Mood::joy, .hat = helmet});
}

}  // namespace

Picture crown_thieves(const View& view, int frame) {
    Stage s(view, 56, frame);
    s.corner = 356;
    const Vec3 king = s.spot(84, 262);
    s.rig.shade = {0.44, 0.40, 0.72};
    s.rig.to_key = unit({-0.30, 1, -0.1});
    s.rig.key = {0.10, 0.18, 0.28};
    s.rig.open = s.rig.air = [=](Vec3 p) {  // a little moon
        const double x = p.x - king.x + p.y * 0.30, z = p.z - king.z + p.y * 0.1;
        return x * x + z * z < 90 * 90;
    };
    hall(s);
    Canvas floor = tiles(s, stone);
    carpet(floor);
    s.floor(floor, 0, s.base(), 0);
    for (double x : {170, 470, 620}) torch(s, s.at_wall(x, 84, 44).at);
    bed(s, king);
    thieves(s, king);
    guards(s);

    s.develop();
    s.shafts(shown_as(paint(neon, 3)), 0.06, 200);
    s.halos(0.14);
    snore(s, 74, 156);
    return s.picture();
}

}  // namespace art::gallery
