// An afternoon in the classroom. Some listen.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/props.h"
#include "art/gallery/windows.h"

namespace art::gallery {
namespace {

void chalk_slime(Canvas& c, int middle, int foot, int width, int height, Paint chalk) {
    for (int i = -width; i <= width; i++) {
        const int rise = whole(height * std::sqrt(std::max(0.0, 1 - static_cast<double>(i * i) / (width * width))));
        c.set(middle + i, foot - rise, chalk);
        c.set(middle + i, foot, chalk);
        if (std::abs(i) > width - 3) c.fill(middle + i, foot - rise, 1, rise, chalk);
    }
    for (int way : {-1, 1}) c.fill(middle + way * width / 3, foot - height / 2 - 1, 1, 2 + width / 9, chalk);
    c.fill(middle - 1, foot - height / 4 - 1, 3, 1, chalk);
}

// On the board: a slime and a slime make a big slime.
void lesson(Canvas& c, int x, int y) {
    const Paint white = paint(cloth, 4);
    c.fill(x, y, 104, 84, paint(earth, 1));
    c.fill(x + 1, y + 1, 102, 81, paint(earth, 3));
    c.fill(x + 4, y + 4, 96, 75, paint(leaf, 0));
    c.fill(x + 5, y + 5, 94, 73, paint(leaf, 1));
    c.fill(x + 20, y + 82, 64, 3, paint(earth, 3));
    c.fill(x + 30, y + 81, 8, 1, white);
    c.fill(x + 44, y + 81, 5, 1, paint(sakura, 3));
    chalk_slime(c, x + 17, y + 38, 8, 10, paint(neon, 3));
    chalk_slime(c, x + 43, y + 38, 8, 10, paint(sakura, 3));
    chalk_slime(c, x + 77, y + 40, 14, 19, white);
    c.fill(x + 28, y + 32, 5, 1, white);  // +
    c.fill(x + 30, y + 30, 1, 5, white);
    c.fill(x + 55, y + 31, 5, 1, white);  // =
    c.fill(x + 55, y + 34, 5, 1, white);
    c.stamp(x + 74, y + 15, {"g  g  g", "gg g gg", "ggggggg"}, {{'g', paint(gold, 3)}});
    for (int i = 0; i < 3; i++)
        for (int k = 0; k < 70 - i * 18; k++)
            if (chance(k / 2, i, 7) > 0.25) c.set(x + 14 + k, y + 52 + i * 8, paint(leaf, 3));
}

Canvas wall_with_board(const Stage& s, const Windows& windows) {
    const int base = s.base();
    Canvas wall(screen_width, base, paint(cloth, 4));
    wall.fill(0, base - 42, wall.width, 42, paint(cloth, 3));
    wall.fill(0, base - 7, wall.width, 7, paint(violet, 2));
    for (int x = 13; x < wall.width; x += 55) wall.fill(x, base - 36, 1, 26, paint(cloth, 2));
    cut_windows(wall, windows, paint(violet, 4), paint(violet, 2), s.view());
    lesson(wall, 455, 18);
    return wall;
}

Canvas tiles(int height) {
    Canvas floor(screen_width, height, paint(cloth, 2));
    for (int y = 0; y < height; y += 16) floor.fill(0, y, floor.width, 1, paint(cloth, 1));
    for (int x = 0; x < floor.width; x += 32) floor.fill(x, 0, 1, height, paint(cloth, 1));
    return floor;
}

void desk(Stage& s, Vec3 at) {
    Thing& t = s.add(at);
    slab(t(), {-27, 21, -14}, {27, 24, 15}, {earth, 2}, 1);
    slab(t(), {-25, 14, -12}, {25, 21, 12}, oak, 0.6);
    four_legs(t.layers[0], 23, 11, 15, 1.6, {neon, 0});
}
void open_book(Stage& s, Vec3 desk_at, Ramp cover, double turn) {
    const Vec3 p{turn < 0 ? -6.0 : 8.0, 24, 4};
    Thing& t = s.add(desk_at);
    t().box({p, yaw(turn)}, {0, 0.6, 0}, {8, 0.8, 5.6}, 0.3, {cover, 1});
    for (double way : {-1, 1})
        t().box({p, yaw(turn) * roll(way * -8)}, {way * 3.7, 1.8, 0}, {3.4, 0.7, 4.8}, 0.3, linen);
}

void teachers_desk(Stage& s, Vec3 at) {  // close to the viewer: a globe, books, an apple
    Thing& t = s.add(at);
    slab(t(), {-78, 0, -16}, {78, 26, 16}, oak, 1);
    slab(t(), {-82, 26, -20}, {82, 30, 20}, {earth, 2}, 1);
    Thing& on = s.add(at + Vec3{0, 30, 0});
    const Ramp covers[4] = {ember, neon, gold, violet};
    for (int i = 0; i < 4; i++) {
        const Frame b{{-46 + i % 2 * 3.0, 2.4 + i * 4.6, 0}, yaw(i * 14 - 16.0)};
        on().box(b, {}, {15, 2.4, 10}, 0.5, {covers[i], 1}).paint().box(b, {2, 0, 2}, {15, 1.3, 10}, 0, linen);
    }
    on().ball(here, {-44, 25, 2}, {5.4, 5, 5.4}, {ember, 1, Finish::jelly})
        .limb({-44, 29, 2}, {-43, 33, 2}, 0.8, 0.8, dark_oak);
    on().ball(here, {-41, 32, 2}, {2.6, 1.2, 1.6}, {leaf, 2});
    pot(on(), {14, 0, 0}, 3, 9, 8, brass).limb({14, 2, 0}, {14, 8, 0}, 1.6, 1.6, brass);
    on().ball(here, {14, 20, 0}, {13, 13, 13}, {neon, 1, Finish::satin})
        .paint()
        .ball(here, {6, 25, 10}, {7, 6, 8}, {leaf, 2})
        .ball(here, {20, 15, 11}, {5, 6, 6}, {leaf, 2})
        .ball(here, {10, 12, 12}, {3, 3, 5}, {leaf, 2});
}

void trees_outside(Stage& s) {
    const Material blossom{sakura, 0};
    Thing& tree = s.add({60, 0, -50});
    Thing& other = s.add({590, 0, -50});
    tree.casts = other.casts = false;
    tree().limb({10, 0, 0}, {0, 120, 0}, 8, 6, dark_oak).limb({0, 110, 0}, {60, 150, 0}, 5, 3, dark_oak);
    tree.puff({-30, 150, 0}, {36, 22, 20}, blossom)
        .puff({30, 160, 6}, {36, 20, 20}, blossom)
        .puff({90, 150, 6}, {36, 22, 20}, blossom)
        .puff({140, 166, 0}, {30, 14, 20}, blossom);
    other.puff({0, 158, 0}, {36, 20, 20}, blossom).puff({50, 146, 0}, {36, 24, 20}, blossom);
}

Vec3 place(int row, int column) { return {62 + column * 128.0 + row * 4, 0, 84 + row * 116.0}; }

void pupils(Stage& s) {
    const auto sits = [&](Who who, int row, int column, Mood mood, const Pose& pose, double facing) {
        person(s, who, pose, facing, place(row, column) - Vec3{0, 0, 23}, {.mood = mood});
    };
    Pose nap = seated({3, -9, 11}, {-3, -9, 12}), ask = seated();
    nap.root = {0, -7, 3};
    nap.lean = 50;
    nap.nod = -10;
    nap.look = 14;
    ask.hand[1] = {6, 13, 3};
    sits(Who::blade_boy, 1, 0, Mood::asleep, nap, 0);
    slime(s, sakura, 340, place(1, 0) + Vec3{17, 24, 2}, {Squash::pressed, 0.8, Mood::asleep, {}});
    sits(Who::leaf_girl, 0, 0, Mood::joy, seated({-3, -5, 9}, {3, -5, 9}), 15);
    sits(Who::street_kid, 0, 1, Mood::joy, seated(), -25);
    sits(Who::old_knight, 1, 2, Mood::calm, seated(), 0);
    sits(Who::angel, 0, 4, Mood::calm, ask, -20);
    sits(Who::flyer, 1, 4, Mood::joy, seated(), -30);
    slime(s, gold, 350, place(0, 3) + Vec3{0, 14, -22}, {.size = 1.2});
}

void snore(Stage& s, int x, int y) {  // z z z
    for (int i = 0; i < 3; i++) {
        const int size = 4 + i * 2, left = x + i * 7, top = y - i * 11;
        for (int k = 0; k < size; k++)
            for (auto [dx, dy] : {std::pair{k, 0}, {k, size - 1}, {size - 1 - k, k}})
                s.over(left + dx, top + dy, shown_as(paint(cloth, 4)));
    }
}

}  // namespace

Picture classroom(const View& view, int frame) {
    Stage s(view, 164, frame);
    Windows windows = {{574, 670, 58, 180, 2, 2}};
    for (int i = -3; i < 4; i++) windows.push_back({i * 110.0 - 8, i * 110.0 + 88, 58, 180, 2, 2});
    s.rig.shade = {0.76, 0.68, 0.92};
    s.rig.key = {0.44, 0.24, -0.08};
    s.rig.outdoors = {1.08, 0.98, 0.96};
    let_sun_through(s.rig, windows, unit({-0.42, 0.38, -1}));

    Canvas outside(screen_width, s.base());
    outside.sky(s.base(), {paint(sakura, 4), paint(ember, 4), paint(ember, 4), paint(gold, 4), paint(gold, 4)});
    outside.disc(392, 60, 17, 17, paint(cloth, 4));
    outside.skyline({122, 74, 5, paint(sakura, 3), paint(ember, 4), paint(gold, 4), 0.2});
    s.wall(outside, 0, 0, -200, true);
    s.wall(wall_with_board(s, windows), 0, 0, 0);
    s.floor(tiles(screen_height - s.base()), 0, s.base(), 0);

    trees_outside(s);
    slab(s.add({0, 54, 0})(), {-10, -3, 0}, {650, 1, 9}, {violet, 2});  // the window sill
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
