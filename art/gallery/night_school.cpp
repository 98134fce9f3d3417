// Night in the classroom. Now it belongs to others, and one has never gone home.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

// On the board: how to know a hero, and where to tickle one.
void lesson(Canvas& c, int x, int y) {
    const Paint white = paint(cloth, 4), red = paint(sakura, 3);
    blackboard(c, x, y);
    for (int i = 0; i < 60; i++) c.set(x + 46 + whole(cosine(i * 6) * 7), y + 17 + whole(sine(i * 6) * 7), white);
    c.stamp(x + 43, y + 15, {"w    w", "w    w", "      ", " wwww "}, {{'w', white}});
    for (int i = 0; i < 13; i++) {
        c.fill(x + 46, y + 25, 1, i, white);
        c.set(x + 46 + i * 2 / 3, y + 37 + i * 2 / 3, white), c.set(x + 46 - i * 2 / 3, y + 37 + i * 2 / 3, white);
        c.set(x + 46 + i * 3 / 4, y + 29 - i / 3, white), c.set(x + 46 - i * 3 / 4, y + 29 + i / 3, white);
        c.fill(x + 55 + i / 2, y + 25 - i, 2, 1, paint(neon, 3));
    }
    c.stamp(x + 50, y + 31, {"   r         ", "  r          ", " rrrrrrrrrrrr", "  r          ", "   r         "},
            {{'r', red}});
    c.stamp(x + 68, y + 29, {" rr rr ", "rrrrrrr", "rrrrrrr", " rrrrr ", "  rrr  ", "   r   "}, {{'r', red}});
    chalk_slime(c, x + 20, y + 40, 10, 13, paint(gold, 3));
    chalk_lines(c, x + 14, y + 56, 74);
}

void square_cap(Sculpt& s, const Frame& top) {
    const Frame cap{top({0, 2, 0}), top.axes * yaw(38)};
    s.part().cone(top, {0, -4, 0}, 6, 8, 7, 1, 0.6, iron);
    s.part().box(cap, {0, 1, 0}, {11, 1.3, 11}, 0.6, {night, 2});
    s.part().limb(cap({10, 2, 10}), cap({10.5, -6, 10.5}), 1.1, 1.9, {gold, 2});
}

// Three books: what slimes sit on to look over a desk.
void pile_of_books(Stage& s, Vec3 at, double width, int seed) {
    constexpr Ramp covers[] = {ember, neon, gold, sakura};
    Thing& t = s.add(at);
    for (int i = 0; i < 3; i++) {
        const Frame book{{0, 3 + i * 5.6, 0}, yaw(i * 17 + 20.0 + seed * 40)};
        t().box(book, {}, {width, 2.7, width * 0.7}, 0.5, {covers[(i + seed) % 4], 1})
            .paint()
            .box(book, {0, 0, 2}, {width - 2, 1.4, width * 0.7}, 0, linen);
    }
}

void teacher(Stage& s, Vec3 at) {
    pile_of_books(s, at, 17, 0);
    slime(s, violet, 10, at + Vec3{0, 17, 0}, {.size = 1.5, .mood = Mood::joy, .hat = square_cap});
    Thing& pointer = s.add(at + Vec3{-16, 34, 4});
    pointer().limb({4, -5, 0}, {-24, 20, -2}, 1.2, 0.9, {earth, 2}).ball(here, {-25, 21, -2}, {2, 2, 2}, {ember, 2}, 0);
}

void lamp(Stage& s, Vec3 at) {  // hangs from the ceiling
    Thing& t = s.add(at);
    t.casts = false;
    t().limb({0, 8, 0}, {0, 150, 0}, 0.8, 0.8, iron);
    t().cone(here, {}, 9, 15, 4, 1, 1, {leaf, 0});
    t().ball(here, {0, -1, 0}, {6, 5, 6}, {gold, 3, Finish::glow});
    s.rig.lamps.push_back({at + Vec3{0, -8, 12}, {0.82, 0.52, 0.14}, 200, 20});
}

// The last row chats: it always does.
void class_of_slimes(Stage& s) {
    struct Pupil {
        double x, row;
        Ramp ramp;
        double facing;
        Mood mood;
    };
    constexpr Pupil pupils[] = {{62, 254, sakura, 190, Mood::calm},
                                {112, 229, neon, 200, Mood::calm},
                                {100, 308, gold, 50, Mood::joy},
                                {150, 283, ember, 300, Mood::joy}};
    for (const Pupil& p : pupils) {
        const Frame place{s.spot(p.x, p.row), yaw(45)};
        desk(s, place);
        open_book(s, place, p.ramp == neon ? sakura : neon, 170);
        pile_of_books(s, place({0, 0, 28}), 13, static_cast<int>(p.x) % 4);
        slime(s, p.ramp, p.facing, place({0, 17, 28}), {.size = 1.15, .mood = p.mood});
    }
}

void sleeper(Stage& s) {
    const Frame place{s.spot(536, 290), yaw(-20)};
    desk(s, place);
    person(s, Who::blade_boy, napping(), -20, place({0, 0, -23}), {.mood = Mood::asleep});
    const auto blanket = [](Sculpt& h, const Frame& top) {  // somebody small has thought of it
        h.part().box(top, {0, 2, 0}, {13, 4, 9}, 2, {sakura, 1}).paint();
        for (double x : {-6, 6}) h.box(top, {x, 2, 0}, {1.4, 9, 20}, 0, linen);
    };
    slime(s, leaf, 290, place({50, 0, 4}),
          {.squash = Squash::stretched, .size = 1.1, .mood = Mood::joy, .hat = blanket});
}

}  // namespace

Picture night_school(const View& view, int frame) {
    Stage s(view, 66, frame);
    s.corner = 290;
    const Windows windows = {
        {196, 262, 58, 160, 2, 2}, {330, 420, 58, 172, 2, 2}, {436, 526, 58, 172, 2, 2}, {542, 632, 58, 172, 2, 2}};
    s.rig.shade = {0.38, 0.38, 0.68};
    s.rig.key = {0.20, 0.28, 0.32};
    s.rig.outdoors = {0.6, 0.6, 0.88};
    let_sun_through(s, windows, unit({0.7, 0.62, -0.6}));

    Canvas outside(screen_width, s.wall_rows());
    outside.sky(190, {paint(night, 1), paint(night, 2), paint(violet, 1), paint(violet, 2)});
    outside.stars(120, 100);
    outside.full_moon(482, 62);
    outside.skyline({190, 84, 5, paint(night, 2), paint(night, 3), paint(gold, 3), 0.25});
    s.wall(outside, 0, 0, -200, true);
    Canvas wall = school_wall(s, windows);
    lesson(wall, 48, s.wall_rows() - 146);
    s.back_wall(wall);
    s.floor(tiles(s), 0, s.base(), 0);
    window_sill(s);

    lamp(s, s.at_wall(158, 116, 42).at);
    teacher(s, s.at_wall(144, 0, 46).at);
    s.rig.lamps.push_back({s.spot(108, 262) + Vec3{0, 64, 10}, {0.50, 0.34, 0.16}, 150});
    class_of_slimes(s);
    sleeper(s);
    for (auto [x, row] : {std::pair{250, 250}, {330, 290}, {420, 250}}) desk(s, {s.spot(x, row), yaw(45)});

    s.develop();
    s.mirror(
        0, [](int, int) { return 0.18; }, shown_as(paint(night, 2)), 0, 9);
    s.shafts(shown_as(paint(neon, 3)), 0.07, 260);
    s.halos(0.14);
    snore(s, 552, 226);
    return s.picture();
}

}  // namespace art::gallery
