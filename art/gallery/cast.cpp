#include "art/gallery/cast.h"

namespace art::gallery {
namespace {

constexpr Light figure_light{0.74, 0.70, 0.86};  // the least a figure gets, also by night
const Material brass{gold, 1, Finish::satin};

struct Shape {
    double wide, high, lift, tilt;
};
constexpr Shape shapes[] = {
    {1, 1, 0, 0}, {1.18, 0.74, 0, 0}, {0.86, 1.22, 4, 0}, {0.95, 1.08, 13, 0}, {1.1, 0.84, 0, -14}};

// Each colour has a silhouette of its own.
void ornament(Sculpt& s, Ramp ramp, const Frame& top, Material jam) {
    for (double way : side) {
        const Frame sprout{top.at, top.axes * yaw(30) * roll(way * -55)};
        if (ramp == neon) s.part().ball(sprout, {0, 4, 0}, {2.4, 4.6, 1.6}, {leaf, 2});
        if (ramp == gold) s.part().limb(top({way * 5, -3, 0}), top({way * 8, 4, 0}), 3.6, 0.8, jam);
    }
    const Vec3 bend = top({0, 4, 0});
    if (ramp == ember) s.part().limb(top({0, -2, 0}), bend, 3.5, 2, jam).limb(bend, top({-3, 7, 0}), 2, 0.7, jam);
    for (int k = 0; k < 5 && ramp == sakura; k++) {
        const Frame petal{top({5, -1.5, 3}), top.axes * pitch(35) * yaw(k * 72.0)};
        s.part().ball(petal, {0, 0.6, 3}, {2.1, 1.3, 2.4}, {cloth, 2});
    }
}

// A big face is painted onto the surface, since stamps don't scale. The king's own has the scale 1.
void kings_face(Sculpt& s, const Frame& middle, double rx, double ry, Ramp ramp, Material jam, Mood mood, double k) {
    const auto on = [&](double compass, double height) {
        const Vec3 at = yaw(compass) * Vec3{0, sine(height) * ry, cosine(height) * rx};
        return Frame{middle(at), middle.axes * yaw(compass)};
    };
    const auto lid = [&](const Frame& eye, double bend) {  // of a closed eye
        const auto at = [&](double x) { return eye(Vec3{x, bend * (1 - x * x / 81), 0} * k); };
        for (double x = -9; x < 9; x += 4.5) s.limb(at(x), at(x + 4.5), 2.2 * k, 2.2 * k, {night, 0}, 0);
    };
    s.paint();
    for (double way : side) {
        const Frame eye = on(way * 21, 8);
        if (mood == Mood::asleep)
            lid(eye, -6);
        else if (mood == Mood::joy)
            lid(eye, 8);
        else
            s.ball(eye, {}, Vec3{7, 12, 16} * k, {night, 0})
                .ball(eye, Vec3{-2, 5, 0} * k, Vec3{3, 3.6, 16} * k, {cloth, 4, Finish::glow})
                .ball(eye, Vec3{0.5, -8, 0} * k, Vec3{4.4, 4, 16} * k, {ramp, 0, Finish::glow});
        s.ball(on(way * 40, -6), {}, Vec3{6, 3.5, 16} * k, {sakura, 2});
    }
    const Frame mouth = on(0, -10);
    if (mood == Mood::asleep) {
        s.ball(mouth, {}, Vec3{3, 2.4, 20} * k, {night, 0});
        return;
    }
    s.ball(mouth, {}, Vec3{8, 6, 20} * k, {night, 0})
        .ball(mouth, Vec3{0, -4, 0} * k, Vec3{5, 3, 20} * k, {ember, 2, Finish::glow})
        .box(mouth, Vec3{0, 5, 0} * k, Vec3{10, 5, 20} * k, 0, jam);
}

// Open eyes close for a moment; laughing ones are closed anyway.
Mood blinking(const Stage& stage, Mood mood) {
    return stage.frame() == 1 && (mood == Mood::calm || mood == Mood::shock) ? Mood::asleep : mood;
}

}  // namespace

void kings_crown(Sculpt& s, const Frame& top) {
    s.part()
        .cone(top, {0, -4, 0}, 12, 17, 20, 1, 1.5, brass)
        .cut()
        .cone(top, {0, 1, 0}, 14, 14, 18, 1, 0, brass)
        .join();
    const auto at = [&](int i) { return Frame{top.at, top.axes * yaw(i * 60.0)}; };
    for (int i = 0; i < 6; i++) s.limb(at(i)({0, 5, 18}), at(i)({0, 17, 22}), 5, 2, brass, 2);
    for (int i = 0; i < 6; i++) {
        s.part().ball(at(i), {0, 18, 22}, {3, 3, 3}, {cloth, 2});
        s.part().ball(at(i), {0, 2, 18}, {3.2, 3.2, 2}, {i % 2 ? neon : ember, 2, Finish::satin});
    }
}

Thing& person(Stage& stage, Who who, const Pose& pose, double facing, Vec3 at, const Acting& acting) {
    const Skeleton bones(build_of(who), pose, facing, stage.view());
    Hero hero{bones, stage.view()};
    dress(hero, who);
    if (!acting.armed) hero.layers[weapon] = {};
    if (acting.extra) acting.extra(hero);
    Thing& t = stage.add(at);
    t.layers = std::move(hero.layers);
    t.least = figure_light;
    const Face face{paint(night, 1), hero.iris, hero.mouth, hero.cheek};
    t.stamp = [=, head = bones.head, radius = bones.build.head, view = stage.view(),
               mood = blinking(stage, acting.mood)](Sprite& sprite) {
        stamp_mood(sprite, head, radius, face, mood, view);
    };
    return t;
}

Pose seated(Vec3 right_hand, Vec3 left_hand) {
    Pose p;
    p.root = {0, -4, 0};
    p.lean = 4;
    p.foot[0] = p.foot[1] = {0, 3, 11};
    p.hand = {{right_hand, left_hand}};
    return p;
}

Pose napping() {
    Pose p = seated({3, -9, 11}, {-3, -9, 12});
    p.root = {0, -7, 3};
    p.lean = 50;
    p.nod = -10;
    p.look = 14;
    return p;
}

Thing& slime(Stage& stage, Ramp ramp, double facing, Vec3 at, const SlimeLook& look) {
    Shape shape = shapes[static_cast<int>(look.squash)];
    constexpr double breath[] = {0, 0.04, 0.09, 0.04};
    if (look.size < 2) {
        shape.wide *= 1 + breath[stage.frame()];
        shape.high *= 1 - breath[stage.frame()];
    }
    const double size = look.size;
    const bool king = size > 2;
    const Material jam{ramp, look.low, Finish::jelly};
    const double rx = 12.5 * shape.wide * size, ry = 10.5 * shape.high * size, foot = 3.4 * size * shape.high;
    const Frame root{{0, shape.lift * (king ? 2 : 1), 0}, yaw(facing) * pitch(shape.tilt)};
    const Frame middle{root({0, ry * 0.85, 0}), root.axes}, top{root({0, ry * 1.82, 0}), root.axes};

    Thing& t = stage.add(at);
    t.least = figure_light;
    Sculpt& s = t.layers[0];
    s.part()
        .ball(middle, {}, {rx, ry, rx}, jam, 5 * size)
        .ball(root, {0, foot, 0}, {rx * 1.1, foot, rx * 1.1}, jam, 5 * size);
    if (king) kings_face(s, middle, rx, ry, ramp, jam, look.mood, size / 5.5);
    if (look.hat)
        look.hat(s, top);
    else if (king)
        kings_crown(s, top);
    else
        ornament(s, ramp, top, jam);
    if (king) return t;

    const Paint cheek = paint(ramp == ember || ramp == gold ? ember : sakura, ramp == neon ? 3 : ramp == ember ? 4 : 2);
    const Face face{paint(night, 1), paint(ramp, 0), paint(night, 1), cheek};
    const Frame front{middle.at, root.axes * pitch(-26)};
    t.stamp = [=, view = stage.view(), mood = look.mood](Sprite& sprite) {
        stamp_mood(sprite, front, rx * 0.96, face, mood, view);
    };
    return t;
}

Thing& robot(Stage& stage, Job job, double facing, Vec3 at, double arm) {
    const bool teaches = job == Job::teacher;
    const Material shell{cloth, 0, Finish::metal}, low{teaches ? violet : ember, 1, Finish::satin}, iron{stone, 0};
    const Material light{neon, 2, Finish::glow}, red{ember, 1}, dark{night, 1};
    const Frame b{{0, 24, 0}, yaw(facing) * pitch(-14)}, ground{{}, yaw(facing)};
    Thing& t = stage.add(at);
    t.least = figure_light;
    t().ball(b, {}, {17, 16, 16.5}, shell)
        .paint()
        .box(b, {0, -14, 0}, {30, 10, 30}, 0, low)
        .box(b, {0, -3.6, 0}, {30, 1.1, 30}, 0, brass)
        .ball(b, {0, 4.5, 14}, {11.5, 6.5, 9}, {night, 0, Finish::satin});
    for (double way : side) {  // ears, feet, half a bow tie
        t().ball(b, {way * 17, 2, 0}, {3, 6, 6}, {sakura, 1, Finish::satin})
            .paint()
            .ball(b, {way * 20, 2, 0}, {3, 3, 3}, light);
        t().limb(ground({way * 7, 10, 0}), ground({way * 7.5, 4, 0}), 2.4, 2.4, iron);
        t().ball(ground, {way * 8, 3, 2}, {5, 3.8, 6.5}, {night, 2});
        t().cone({b({way * 1.2, -6.4, 17}), b.axes * roll(way * 90)}, {}, 5, 1, 3.2, 0.6, 0.5, red);
    }
    const Frame fist{b({-19, -2, 8}), b.axes * pitch(arm)};
    t().limb(b({-15, -2, 0}), fist.at, 2, 2, iron);
    t().ball(fist, {}, {4.4, 4.4, 4.4}, shell);
    t().limb(b({15, -4, 0}), b({18, -9, 8}), 2, 2, iron);
    t().ball(b, {18, -9, 9}, {4.4, 4.4, 4.4}, shell);
    if (teaches) {
        const Frame cap{b({0, 17, -1}), yaw(38)};
        t().box(cap, {}, {11.5, 1.3, 11.5}, 0.6, {night, 2}).cone(b, {0, 11, -1}, 5, 9.5, 8.5, 1, 0.6, dark);
        t().limb(cap({11, 1, 11}), cap({11.5, -7, 11.5}), 1.1, 1.9, {gold, 2})
            .ball(cap, {0, 1.5, 0}, {1.6, 1.2, 1.6}, {gold, 2}, 0);
        t().limb(fist({0, -3, 0}), fist({0, 30, 0}), 1.3, 1, {earth, 2}, 0)
            .ball(fist, {0, 31, 0}, {2, 2, 2}, {ember, 2}, 0);
    } else if (job == Job::sweeper) {
        t().limb(fist({0, -10, 0}), fist({0, 34, 0}), 1.4, 1.4, {earth, 2}, 0);
        t().cone(fist, {0, -22, 0}, 13, 8.5, 3, 0.6, 1, {gold, 1}).paint().box(fist, {0, -12, 0}, {9, 1.2, 9}, 0, red);
        t().cone(b, {0, 12, 0}, 5, 11, 9, 1, 1.5, {leaf, 1}).ball(b, {0, 14, 0}, {9, 5, 9}, {leaf, 1});
    } else {
        t().cone(b, {0, 13, 0}, 5, 10, 9, 1, 1, red).paint().box(b, {0, 14, 0}, {20, 1, 20}, 0, {cloth, 2});
        t().ball(b, {0, 14, 8}, {8, 1.2, 7}, {ember, 0});
    }
    const Face face{paint(neon, 3), paint(neon, 4), paint(neon, 3), paint(sakura, 2)};
    t.stamp = [=, view = stage.view()](Sprite& sprite) {
        stamp_mood(sprite, {b({0, 6, 0}), b.axes}, 14, face, Mood::calm, view);
    };
    return t;
}

}  // namespace art::gallery
