// An afternoon in the classroom. Some listen.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

// On the board: a slime and a slime make a big slime.
void lesson(Canvas& c, int x, int y) {
    const Paint white = paint(cloth, 4);
    blackboard(c, x, y);
    chalk_slime(c, x + 17, y + 38, 8, 10, paint(neon, 3));
    chalk_slime(c, x + 43, y + 38, 8, 10, paint(sakura, 3));
    chalk_slime(c, x + 77, y + 40, 14, 19, white);
    c.fill(x + 28, y + 32, 5, 1, white);  // +
    c.fill(x + 30, y + 30, 1, 5, white);
    c.fill(x + 55, y + 31, 5, 1, white);  // =
    c.fill(x + 55, y + 34, 5, 1, white);
    c.stamp(x + 74, y + 15, {"g  g  g", "gg g gg", "ggggggg"}, {{'g', paint(gold, 3)}});
    chalk_lines(c, x + 14, y + 52, 70);
}

Frame place(int row, int column) { return {{62 + column * 128.0 + row * 4, 0, 84 + row * 116.0}, {}}; }

void pupils(Stage& s) {
    const auto sits = [&](Who who, int row, int column, Mood mood, const Pose& pose, double facing) {
        person(s, who, pose, facing, place(row, column)({0, 0, -23}), {.mood = mood});
    };
    Pose ask = seated();
    ask.hand[1] = {6, 13, 3};
    sits(Who::blade_boy, 1, 0, Mood::asleep, napping(), 0);
    slime(s, sakura, 340, place(1, 0)({17, 24, 2}), {Squash::pressed, 0.8, Mood::asleep, {}});
    sits(Who::leaf_girl, 0, 0, Mood::joy, seated({-3, -5, 9}, {3, -5, 9}), 15);
    sits(Who::street_kid, 0, 1, Mood::joy, seated(), -25);
    sits(Who::old_knight, 1, 2, Mood::calm, seated(), 0);
    sits(Who::angel, 0, 4, Mood::calm, ask, -20);
    sits(Who::flyer, 1, 4, Mood::joy, seated(), -30);
    slime(s, gold, 350, place(0, 3)({0, 14, -22}), {.size = 1.2});
}

}  // namespace

Picture classroom(const View& view, int frame) {
    Stage s(view, 164, frame);
    Windows windows = {{574, 670, 58, 180, 2, 2}};
    for (int i = -3; i < 4; i++) windows.push_back({i * 110.0 - 8, i * 110.0 + 88, 58, 180, 2, 2});
    s.rig.shade = {0.76, 0.68, 0.92};
    s.rig.key = {0.44, 0.24, -0.08};
    s.rig.outdoors = {1.08, 0.98, 0.96};
    let_sun_through(s, windows, unit({-0.42, 0.38, -1}));

    Canvas outside(screen_width, s.base());
    outside.sky(s.base(), {paint(sakura, 4), paint(ember, 4), paint(ember, 4), paint(gold, 4), paint(gold, 4)});
    outside.disc(392, 60, 17, 17, paint(cloth, 4));
    outside.skyline({122, 74, 5, paint(sakura, 3), paint(ember, 4), paint(gold, 4), 0.2});
    s.wall(outside, 0, 0, -200, true);
    Canvas wall = school_wall(s, windows);
    lesson(wall, 455, 18);
    s.back_wall(wall);
    s.floor(tiles(s), 0, s.base(), 0);

    cherry_trees(s);
    window_sill(s);
    for (int row = 0; row < 2; row++)
        for (int column = 0; column < 5; column++) {
            desk(s, place(row, column));
            const double turn = column % 2 ? 4 + column * 4.0 : column * 2.0 - 12;
            if (row == 0 || column > 0) open_book(s, place(row, column), (row + column) % 2 ? neon : sakura, turn);
        }
    pupils(s);
    robot(s, Job::teacher, 305, s.spot(138, 288), 30);
    teachers_desk(s, s.spot(568, 372));

    s.develop();
    s.mirror(
        0, [](int, int) { return 0.18; }, shown_as(paint(violet, 3)), 0, 9);  // a polished floor
    s.shafts(shown_as(paint(ember, 4)), 0.14, 260);
    s.draw(bubble('.'), 132, 226);
    snore(s, 82, 194);
    return s.picture();
}

}  // namespace art::gallery
