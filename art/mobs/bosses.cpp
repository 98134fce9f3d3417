// The two large ones. Their faces are painted onto the jelly, so they bend with it.
#include "art/mobs/mobs.h"

namespace art::mobs {
namespace {

constexpr double sides[2] = {-1, 1};
const Material dark{night, 0}, white{cloth, 4, Finish::glow}, tongue{ember, 3, Finish::glow};

// Where a face is painted: compass and height in degrees from the middle of a ball of jelly.
struct Head {
    Frame middle;
    Vec3 radii;
    Material jelly;
    double size;  // of the eyes
    double turn = 0, rise = 0;

    Frame on(double compass, double height) const {
        const Vec3 way = yaw(compass + turn) * Vec3{0, sine(height + rise), cosine(height + rise)};
        return {middle({way.x * radii.x, way.y * radii.y, way.z * radii.z}), middle.axes * yaw(compass + turn)};
    }
};

void paint_eye(Sculpt& s, const Head& h, double way, double height, const Pose& p, Ramp iris) {
    const Frame eye = h.on(way * 21, height);
    if (eye.axes.z.z < 0.1) return;  // on the far side
    const double k = h.size, deep = 16 * k;
    const auto brow = [&](double slant, double low) {
        const Frame lid{eye({0, low * k, 0}), eye.axes * roll(way * slant)};
        s.box(lid, {0, 4 * k, 0}, {11 * k, 4 * k, deep}, 0, h.jelly)
            .box(lid, {0, 0.5 * k, 0}, {10 * k, 1.8 * k, deep}, 0, dark);
    };
    switch (p.eyes) {
        case Eyes::shut:
            s.ball(eye, {0, -2 * k, 0}, {8 * k, 5 * k, deep}, dark)
                .ball(eye, {0, 1 * k, 0}, {9 * k, 5 * k, deep}, h.jelly);
            break;
        case Eyes::happy:
            s.ball(eye, {0, 1 * k, 0}, {8 * k, 7 * k, deep}, dark)
                .ball(eye, {0, -2.5 * k, 0}, {6.5 * k, 7 * k, deep}, h.jelly);
            break;
        case Eyes::wide:
            s.ball(eye, {0, 1 * k, 0}, {10 * k, 13 * k, deep}, dark)
                .ball(eye, {0, 1 * k, 0}, {8 * k, 11 * k, deep}, white)
                .ball(eye, {0, 0, 0}, {3 * k, 4 * k, deep}, dark);
            break;
        case Eyes::tight:
            for (double up : {-1.0, 1.0})
                s.box({eye({0, up * 3 * k, 0}), eye.axes * roll(way * up * 28)}, {}, {7.5 * k, 1.7 * k, deep}, 0, dark);
            break;
        case Eyes::crossed:
            for (double up : {-1.0, 1.0})
                s.box({eye.at, eye.axes * roll(up * 45)}, {}, {9 * k, 1.8 * k, deep}, 0, dark);
            break;
        case Eyes::dazed:
            s.ball(eye, {}, {10 * k, 10 * k, deep}, dark)
                .ball(eye, {}, {7.6 * k, 7.6 * k, deep}, white)
                .ball(eye, {-way * 1 * k, -1 * k, 0}, {5.2 * k, 5.2 * k, deep}, dark)
                .ball(eye, {-way * 1 * k, -1 * k, 0}, {2.6 * k, 2.6 * k, deep}, white);
            break;
        default:
            s.ball(eye, {}, {7 * k, 12 * k, deep}, dark)
                .ball(eye, {-2 * k, 4 * k, 0}, {3 * k, 3.6 * k, deep}, white)
                .ball(eye, {0.5 * k, -8 * k, 0}, {4.4 * k, 4 * k, deep},
                      {iris, static_cast<std::uint8_t>(p.rage > 2 ? 3 : 0), Finish::glow});
            if (p.eyes == Eyes::fierce) brow(14 + 5 * p.rage, 9 - p.rage);
    }
}

void paint_mouth(Sculpt& s, const Head& h, double height, const Pose& p) {
    const double k = h.size, deep = 20 * k;
    const Frame m = h.on(0, height);
    switch (p.mouth) {
        case Mouth::small:
        case Mouth::full:
            s.ball(m, {}, {3.6 * k, 3 * k, deep}, dark);
            break;
        case Mouth::oh:
            s.ball(m, {0, -1 * k, 0}, {6 * k, 7.5 * k, deep}, dark)
                .ball(m, {0, -5 * k, 0}, {4 * k, 3 * k, deep}, tongue);
            break;
        case Mouth::shout:
            s.ball(m, {0, -3 * k, 0}, {13 * k, 10 * k, deep}, dark)
                .ball(m, {0, -10 * k, 0}, {8.5 * k, 5 * k, deep}, tongue)
                .box(m, {0, 5 * k, 0}, {6.5 * k, 1.8 * k, deep}, 0, white);
            break;
        case Mouth::frown:
            s.ball(m, {0, -3 * k, 0}, {8 * k, 5 * k, deep}, dark)
                .ball(m, {0, -5.5 * k, 0}, {8 * k, 5 * k, deep}, h.jelly);
            break;
        case Mouth::grin:  // clenched teeth
            s.box(m, {0, -1 * k, 0}, {11 * k, 4.2 * k, deep}, 0, dark)
                .box(m, {0, -1 * k, 0}, {9.4 * k, 2.6 * k, deep}, 0, white);
            for (int i : {-1, 0, 1}) s.box(m, {i * 5.0 * k, -1 * k, 0}, {0.7 * k, 4 * k, deep}, 0, dark);
            break;
        case Mouth::tongue:
            s.box(m, {0, 1 * k, 0}, {10 * k, 1.6 * k, deep}, 0, dark)
                .ball(m, {4 * k, -4 * k, 0}, {4 * k, 5.5 * k, deep}, tongue);
            break;
        default:
            s.ball(m, {}, {8 * k, 6 * k, deep}, dark)
                .ball(m, {0, -4 * k, 0}, {5 * k, 3 * k, deep}, tongue)
                .box(m, {0, 5 * k, 0}, {10 * k, 5 * k, deep}, 0, h.jelly);
    }
}

void body(Sculpt& s, const Frame& root, const Frame& middle, Vec3 radii, double foot, Material jelly,
          double spread = 1.1) {
    s.part()
        .ball(middle, {}, radii, jelly, 20)
        .ball(root, {0, foot, 0}, {radii.x * spread, foot, radii.z * spread}, jelly, 26);
}

// Only the upper part leans; the foot stays flat on the ground.
struct Lean {
    Frame root, middle, crest;
    Lean(const Pose& p, double facing, double ry) : root{{0, p.lift, 0}, yaw(facing)} {
        const Axes bent = root.axes * pitch(p.lean);
        middle = {root.at + bent * Vec3{0, ry * 0.85, 0}, root.axes * pitch(p.lean * 0.6)};
        crest = {middle.at + bent * Vec3{0, ry * 0.97, 0}, bent};
    }
};

constexpr double king_height = 59, king_width = 70;
constexpr Material brass{gold, 1, Finish::satin}, mantle{ember, 0, Finish::soft}, hem{gold, 1, Finish::soft},
    ermine{cloth, 2, Finish::soft};

// Its middle is at the frame's place.
void add_crown(Sculpt& s, const Frame& f) {
    // a ring, a little flat, so that it gets wide enough
    const auto on = [&](double compass, double radius, double high) {
        const Vec3 way = yaw(compass) * Vec3{0, 0, radius};
        return f({way.x, high, way.z * 0.8});
    };
    s.part()
        .cone(f, {0, -5, 0}, 11, 19, 21, 0.8, 1, brass)
        .cut()
        .cone(f, {0, -1, 0}, 18, 15.5, 18.5, 0.8, 0, brass)
        .join();
    for (int i = 0; i < 6; i++) s.limb(on(i * 60, 19.4, 3), on(i * 60, 22.6, 14), 5, 1.8, brass, 2);
    for (int i = 0; i < 6; i++) s.part().ball({on(i * 60, 22.8, 15.6), {}}, {}, {3.1, 3.1, 3.1}, {cloth, 2});
    s.part().ball(f, {0, 2, 0}, {16, 10, 13}, {ember, 0, Finish::satin});
    s.part();
    for (int i = 0; i < 6; i++)
        s.ball({on(i * 60 + 30, 21.2, 1), {}}, {}, {2.9, 3.3, 2.9}, {i % 2 ? ember : neon, 2, Finish::satin});
    s.part().ball({on(0, 21.4, 2), {}}, {}, {3.8, 4.4, 3.8}, {ember, 1, Finish::satin});
}

// A red mantle down his back, with folds and a golden hem. A jewel closes its collar of ermine under his chin.
void add_mantle(Sculpt& s, const Frame& root, const Frame& middle, Vec3 radii, double foot) {
    // The collar falls from his neck to his chest, along a plane through his middle.
    constexpr double falls = 0.5;
    const Vec3 front = unit({0, -falls, 1}), up = unit({0, 1 / radii.y, falls / radii.z});
    const auto around = [&](double turn, double out) {
        const Vec3 way = (Vec3{1, 0, 0} * sine(turn) + front * cosine(turn)) * out;
        return middle({way.x * radii.x, way.y * radii.y, way.z * radii.z});
    };
    const Axes tipped = middle.axes * Axes{{1, 0, 0}, up, cross({1, 0, 0}, up)};
    const double open = radii.x * 0.5;  // in front, where his belly shows

    s.part()
        .ball(middle, {}, radii * 1.045, mantle, 20)
        .cone(root, {0, 0, 0}, foot * 2.2, radii.x * 1.14, radii.x * 1.03, radii.z / radii.x, 4, mantle, 16);
    for (int i = 0; i < 10; i++) {
        const double turn = 45 + i * 30;
        s.limb(root({sine(turn) * radii.x * 1.1, 5, cosine(turn) * radii.z * 1.1}), around(turn, 0.95), 7, 3, mantle,
               6);
    }
    s.cut()
        .box({middle.at, tipped}, {0, 200, 0}, {300, 200, 300}, 0, mantle)
        .cone(root, {0, -4, radii.z * 1.1}, radii.y * 1.5, open, 4, 1.6, 0, mantle)
        .paint()
        .cone(root, {0, -4, radii.z * 1.1}, radii.y * 1.5, open + 7, 11, 1.6, 0, hem)
        .box(root, {0, 0, 0}, {300, 8, 300}, 0, hem);
    const Frame back{root({0, radii.y * 0.6, -radii.z * 1.08}), root.axes};  // the sign of his banners
    s.box(back, {0, -9, 0}, {15, 2.5, 40}, 0, hem);
    for (int i : {-1, 0, 1}) s.cone(back, {i * 11.0, -5, 0}, i ? 14 : 18, 5.5, 0.9, 9, 0, hem);
    s.join();

    const auto collar = [&](double turn, double over) {
        return Frame{around(turn, 1.04 + 0.1 * std::max(0.0, cosine(turn)) + over), {}};
    };
    s.part();
    for (int i = 0; i < 45; i++) s.ball(collar(i * 8, 0), {}, {8.5, i % 3 ? 8.5 : 7, 8.5}, ermine, 6);
    s.paint();
    for (int i = 0; i < 14; i++)
        s.ball(collar(i * 26 + 13, 0.1), {0, i % 2 ? 2.0 : -2.0, 0}, {2.8, 4.6, 2.8}, {night, 1});
    s.join();
    const Frame clasp{around(0, 1.13), middle.axes};
    s.part().ball(clasp, {0, 0, 3}, {10, 10, 7}, brass).paint().ball(clasp, {0, 0, 10}, {6, 6.4, 8}, {neon, 2}).join();
}

// What is left of him: a puddle, his mantle, and the crown that comes down last. He bursts into a crown of jelly, as
// high as he is proud.
void add_remains(Sculpt& s, const Pose& p, double wide, Material jelly) {
    const Frame ground;
    add_puddle(s, ground, wide, jelly);
    if (p.pride > 0) {
        const double far = wide * (1.12 - 0.15 * p.pride), high = 70 * p.pride;
        s.part()
            .cone(ground, {0, 0, 0}, high * 0.5, far * 0.9, far, 1, 2, jelly)
            .cut()
            .cone(ground, {0, 3, 0}, high, far * 0.9 - 8, far * 1.02, 1, 0, jelly)
            .join();
        for (int i = 0; i < 9; i++) {
            const auto at = [&](double out, double up) { return yaw(i * 40 + 20) * Vec3{0, up, far * out}; };
            s.limb(at(0.95, high * 0.3), at(1.12, high * (0.9 + 0.2 * (i % 2))), 8, 3, jelly, 4);
            s.part().ball({at(1.2, high * (1.15 + 0.25 * (i % 2))), {}}, {}, {6, 6, 6}, jelly);
        }
    } else {
        s.part().ball(ground, {0, 5, 0}, {wide * 0.6, 10, wide * 0.56}, mantle);
        for (int i = 0; i < 9; i++)
            s.limb({0, 8, 0}, yaw(i * 40 + 12) * Vec3{0, 5, wide * (i % 2 ? 0.53 : 0.6)}, 8, 9, mantle, 9);
        s.paint().box(ground, {0, 0, 0}, {300, 8, 300}, 0, hem).join();
        s.part();
        for (int i = 0; i < 20; i++) {
            const Vec3 out = yaw(i * 18) * Vec3{0, 0, 27};
            s.ball(ground, {out.x, 15, out.z * 0.8}, {6.5, 6, 6.5}, ermine, 4);
        }
        s.paint();
        for (int i = 0; i < 7; i++) s.ball({yaw(i * 51) * Vec3{0, 17, 26}, {}}, {}, {2, 5, 3}, {night, 1});
        s.join();
    }
    add_crown(s, {{2, 24 + p.hat, 4}, roll(p.lean) * pitch(p.lean * 0.3)});
}

}  // namespace

int crown_height(const Pose& p, double facing, const View& view) {
    if (melted(p)) return 0;  // it is in the picture
    return whole(view.seen(Lean(p, facing, king_height * p.high).crest.at).y + p.hat) + 10;
}

Sprite draw_king(const Pose& p, double facing, const View& view) {
    const Material jelly{violet, static_cast<std::uint8_t>(p.glow > 1 ? 2 : 1), Finish::jelly};
    const double rx = king_width * p.wide, ry = king_height * p.high, rz = rx * p.deep, foot = 18 * p.high;
    const auto [root, middle, crest] = Lean(p, facing, ry);
    const Head head{middle, {rx, ry, rz}, jelly, 1.4, face_turn(facing), face_rise(p) + 9};
    Sculpt s;
    if (melted(p)) {
        add_remains(s, p, rx, jelly);
    } else {
        body(s, root, middle, {rx, ry, rz}, foot, jelly, 0.96);
        s.ball(root, {0, foot * 0.55, rz * 0.3}, {rx * 0.66, foot * 0.55, rz * 0.8}, jelly, 9);  // his belly
        if (p.pride > 0)  // cheeks full of something
            for (double way : sides)
                s.ball(head.on(way * 50, -12), {}, {21 * p.pride, 19 * p.pride, 18 * p.pride}, jelly, 11);
        s.paint();
        for (double way : sides) {
            const double blush = 8.5 + 3 * std::max(0, p.rage - 1) + 6 * p.pride;
            s.ball(head.on(way * 42, -8), {}, {blush, 4.5 + blush * 0.12, 40}, {sakura, 2});
            paint_eye(s, head, way, 8, p, p.rage > 2 ? ember : violet);
        }
        paint_mouth(s, head, -10, p);
        if (p.rage > 1)  // his blood is up
            s.ball(crest, {}, {rx * (0.16 + 0.22 * p.rage), ry * (0.04 + 0.14 * p.rage), rz * (0.16 + 0.22 * p.rage)},
                   {sakura, 0, Finish::jelly});
        for (int i : {0, 1})  // the sun on him, from wherever one looks
            s.ball({middle({}), {}}, {(-0.56 + 0.17 * i) * rx, (0.62 + 0.07 * i) * ry, 0.5 * rz},
                   {9.0 - 5 * i, 6.0 - 3 * i, 14}, white);
        s.join();
        add_mantle(s, root, middle, {rx, ry, rz}, foot);
        if (p.air == Air::spit) {
            const Frame lips = head.on(0, -10);
            s.part().limb(lips({0, 5, 33}), lips({0, 3, 47}), 11, 18, jelly);
            for (double way : sides) s.part().ball(lips, {way * 21, 17 + way * 5, 22}, {6, 6, 6}, jelly);
        }
    }
    add_air(s, p, crest.at, rx, {violet, 1, Finish::jelly});
    Sprite out(368, 288, 184, 208);
    render(out, s, view);
    calm(out);
    draw_air(out, p, crest.at, rx, violet, gold, view);
    return inked(out);
}

Sprite crown(const View& view) {
    Sculpt s;
    add_crown(s, {});
    Sprite out(53, 41, 26, 26);
    render(out, s, view);
    calm(out);
    out = inked(out);
    out.foot_y = 20;  // its middle
    return out;
}

Sprite crowned(const Mob& mob, const Pose& pose, int facing, const View& view) {
    Sprite s = draw(mob, pose, facing, view);
    const int up = mob.build == Build::king ? crown_height(pose, facing * 45.0, view) : 0;
    if (!up) return s;
    const Sprite c = crown(view);
    for (int y = 0; y < c.height; y++)
        for (int x = 0; x < c.width; x++)
            if (c.at(x, y).solid()) s.set(s.foot_x + x - c.foot_x, s.foot_y - up + y - c.foot_y, c.at(x, y));
    return s;
}

// A heavy slime under a yellow helmet, with a belt, a lamp and a wrench.
Sprite draw_foreman(const Pose& p, double facing, const View& view) {
    const Material jam{ember, static_cast<std::uint8_t>(p.glow > 1 ? 2 : 1), Finish::jelly},
        shell{gold, 2, Finish::satin}, leather{earth, 0}, steel{stone, 2, Finish::metal};
    const double rx = 73 * p.wide, ry = 58 * p.high, rz = rx * p.deep;
    const bool gone = melted(p);
    const auto [root, middle, crest] = Lean(p, facing, ry);
    const Frame top{gone ? root({0, 5, 0}) : crest({0, p.hat - ry * 0.22, 0}), (gone ? root : crest).axes * pitch(-6)};
    const Head head{middle, {rx, ry, rz}, jam, 1.25, face_turn(facing), face_rise(p) * 0.5};
    Sculpt s;
    if (gone)
        add_puddle(s, root, rx * 1.1, jam);
    else
        body(s, root, middle, {rx, ry, rz}, 20 * p.high, jam);
    s.paint();
    if (!gone) {
        s.box(root, {0, ry * 0.36 - 6, 0}, {270, 12, 270}, 0, leather)
            .box(root, {0, ry * 0.36, rz * 0.9}, {12, 9.5, 80}, 0, brass)
            .box(root, {0, ry * 0.36, rz * 0.9}, {7, 4.5, 80}, 0, leather);
        for (double way : sides) {
            s.ball(head.on(way * 42, 0), {}, {8, 4.7, 21}, {ember, 4});
            paint_eye(s, head, way, 12, p, ember);
            if (p.eyes == Eyes::open) {
                const Frame brow{head.on(way * 20, 12)({0, 17, 0}), head.on(way * 20, 12).axes * roll(way * 16)};
                s.box(brow, {}, {12, 3.5, 21}, 0, {ember, 0});
            }
        }
        paint_mouth(s, head, -3, p);
    }
    // the helmet: a dome with a brim all around, longer in front, two grooves and a lamp
    s.part().ball(top, {0, 8, 0}, {47, 38, 47}, shell).cut().box(top, {0, -46, 0}, {108, 46, 108}, 0, shell).join();
    s.cone(top, {0, -1, 0}, 7, 57, 54, 1, 2, shell).ball(top, {0, 2, 30}, {40, 3.8, 36}, shell, 3);
    s.paint();
    for (const int x : {-1, 1}) s.box(top, {x * 11.0, 27, 0}, {1.6, 40, 81}, 0, {gold, 1});
    s.join();
    s.part()
        .cone({top({0, 23, 36}), top.axes * pitch(78)}, {}, 11, 11, 12, 1, 1, {stone, 1})
        .ball(top, {0, 25, 48}, {8.8, 8.8, 3.4},
              {p.glow ? ember : neon, static_cast<std::uint8_t>(p.glow ? 0 : 2), Finish::glow});
    // The wrench leans back; with pride it is raised, and past 1 it comes down before him.
    const double raised = std::min(p.pride, 1.0), swung = std::max(0.0, p.pride - 1);
    const Vec3 grip = gone ? root({-30, 5, -30})
                           : middle({-rx * 0.88, ry * (0.35 + 0.15 * raised - 0.3 * swung),
                                     rz * (-0.35 + 0.35 * raised + 0.3 * swung)});
    const Frame arm{grip, root.axes * pitch(gone ? 0 : -26 + 18 * raised + 100 * swung) *
                              roll(gone ? 80 : 14 - 22 * raised + 40 * swung)};
    s.part().limb(arm({0, -12, 0}), arm({0, 62, 0}), 7, 6.4, steel);
    s.part()
        .ball(arm, {0, 72, 0}, {17, 17, 9}, steel)
        .cut()
        .box({arm({0, 84, 0}), arm.axes * roll(30)}, {}, {7, 15, 16}, 0, steel)
        .join();
    if (!gone) s.part().ball(arm, {}, {12, 11, 12}, jam, 3);
    add_air(s, p, top({0, gone ? 4.0 : 44.0, 0}), rx * 0.9, {ember, 1, Finish::jelly});
    Sprite out(368, 288, 184, 208);
    render(out, s, view);
    calm(out);
    draw_air(out, p, top({0, gone ? 4.0 : 44.0, 0}), rx * 0.8, ember, gold, view);
    return inked(out);
}

}  // namespace art::mobs
