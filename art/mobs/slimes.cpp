// The four small slimes. Their bodies are 27 pixels wide, so faces and signs are set pixel by pixel.
#include "art/mobs/mobs.h"

namespace art::mobs {
namespace {

constexpr double sides[2] = {-1, 1};
using Rows = std::vector<const char*>;

// k line, w white, i iris, r tongue, b cheek. Drawn for the eye on the left; the other one is its mirror.
struct Look {
    int up;  // rows above the usual top of an eye
    Rows front, aside;
};
const Look looks[] = {
    {0, {"kkk", "kwk", "kki", "kii"}, {"kk", "wk", "ki", "ii"}},                              // open
    {-2, {"kkk"}, {"kk"}},                                                                    // shut
    {-1, {" kk ", "k  k"}, {"kk", "k "}},                                                     // happy
    {1, {" kkk ", "kwwwk", "kwkwk", "kwwwk", " kkk "}, {"kkk", "kwk", "kkk", "kwk", "kkk"}},  // wide
    {1, {"kk   ", "kkkk ", " kwkk", " kki ", " kii "}, {"k  ", "kkk", " wk", " ki", " ii"}},  // fierce
    {0, {"kk  ", "  kk", "kk  "}, {"k ", " k", "k "}},                                        // tight
    {0, {" kkk ", "kwwwk", "kkwwk", " kkk "}, {"kkk", "kwk", "kkk"}},                         // dazed
    {0, {"k  k", " kk ", " kk ", "k  k"}, {"k k", " k ", "k k"}}};                            // crossed
const Rows mouths[] = {{"m  m", " mm "},
                       {"mm"},
                       {"mmmmmm", "mwmwwm", " mmmm "},
                       {"mm", "mm"},
                       {" mmmmmm ", "mwwwwwwm", " mrrrrm ", "  mmmm  "},
                       {" mm ", "m  m"},
                       {"mmmmm", "  rr ", "  rr "},
                       {"mm"}};

struct Face {
    Sprite& sprite;
    Ramp ramp;

    Paint ink(char k) const {
        switch (k) {
            case 'w':
                return paint(cloth, 4);
            case 'i':
                return paint(ramp, 0);
            case 'r':
                return paint(ember, 3);
            case 'b':
                return ramp == sakura ? paint(ember, 3) : ramp == ember ? paint(ember, 4) : paint(sakura, 3);
            default:
                return paint(night, 1);
        }
    }
    void set(double x, int y, const Rows& rows, bool mirrored = false) {
        const int width = static_cast<int>(std::string(rows[0]).size()), left = whole(x - width / 2.0);
        for (const char* row : rows) {
            for (int i = 0; i < width && row[i]; i++) {
                const int at = left + (mirrored ? width - 1 - i : i);
                if (row[i] != ' ' && sprite.get(at, y).solid()) sprite.at(at, y).paint = ink(row[i]);
            }
            y++;
        }
    }
};

void set_face(Sprite& sprite, const Frame& head, double rx, double ry, Ramp ramp, const Pose& pose, const View& view) {
    Face face{sprite, ramp};
    const Vec3 c = view.seen(head.at);
    const auto on = [&](double compass, double height) {
        return view.seen(head.axes * (yaw(compass) * Vec3{0, sine(height), cosine(height)}));
    };
    const int row = sprite.foot_y - whole(c.y + on(0, -10).y * ry) - 2;
    const Look& look = looks[static_cast<int>(pose.eyes)];
    for (int i : {0, 1}) {
        const Vec3 eye = on(sides[i] * 26, 0);
        if (eye.z < 0.15) continue;
        const double x = sprite.foot_x + c.x + eye.x * rx * 0.98;
        face.set(x, row - look.up, eye.z > 0.62 ? look.front : look.aside, i == 1);
        const Vec3 cheek = on(sides[i] * 44, 0);
        if (cheek.z > 0.3)
            face.set(sprite.foot_x + c.x + cheek.x * rx * 0.95, row + 4,
                     pose.mouth == Mouth::full ? Rows{" bb ", "bbbb", " bb "} : Rows{"bb"});
    }
    const Vec3 lips = on(0, -30);
    const Rows& mouth = mouths[static_cast<int>(pose.mouth)];
    if (on(0, 0).z > 0.55)
        face.set(sprite.foot_x + c.x + lips.x * rx, row + 5, mouth);
    else if (lips.z > 0.3)
        face.set(sprite.foot_x + c.x + lips.x * rx, row + 5, {"mm"});
}

// Each kind has a silhouette of its own, and it speaks with it.
void adorn(Sculpt& s, const Mob& e, const Pose& p, const Frame& top, Material jelly) {
    const Material trim{e.trim, 2};
    const double up = std::max(0.0, p.pride);
    switch (e.build) {
        case Build::meadow:  // two leaves: they droop, and prick up
            for (double way : sides) {
                const Frame leaf{top({way * up, 0, 0}),
                                 top.axes * yaw(30 - 30 * up) * roll(way * (-55 + 30 * p.pride))};
                s.part().ball(leaf, {0, 4 + 2 * up, 0}, {2.4, 4.6 + 2 * up, 1.6}, trim);
            }
            break;
        case Build::blossom: {  // a flower that opens
            const double open = 1 + 0.45 * p.pride;
            const Frame bud{top({4.5 - 2.5 * up, -0.5 + up, 3}), top.axes * pitch(40)};
            for (int k = 0; k < 5; k++)
                s.part().ball({bud.at, bud.axes * yaw(k * 72)}, {0, 0.6, 3 * open}, {2.1 * open, 1.3, 2.4 * open},
                              trim);
            s.part().ball(bud, {0, 2, 0}, {1.5 * open, 1.2, 1.5 * open}, {gold, 2});
            break;
        }
        case Build::horn:  // two horns that grow and point where it will go
            for (double way : sides) {
                const Vec3 base = top({way * 5, -3, 0}),
                           bend = top({way * (7 + 2.5 * up), 1 + 1.5 * p.pride, 1.5 * up}),
                           tip = top({way * (8 + 4 * up), 4 + 9 * p.pride, 4 * up});
                s.part()
                    .limb(base, bend, 3.6, 2.6 + 0.5 * up, jelly)
                    .limb(bend, tip, 2.6 + 0.5 * up, 0.5, up > 0.3 ? trim : jelly);
            }
            break;
        default: {  // a flame that flickers and grows; without pride it is out
            if (p.pride < -0.6) {
                if (!melted(p) && p.air == Air::stars)
                    s.part()
                        .ball(top, {0, 2.5, 0}, {2, 1.8, 2}, {cloth, 0})
                        .ball(top, {1.5 - p.beat, 6.0 + p.beat, 0}, {1.7, 1.6, 1.7}, {cloth, 0});
                break;
            }
            const double k = 1 + 0.75 * p.pride, way = p.beat % 2 ? -1 : 1;
            const Material fire{e.trim, 1, Finish::soft}, core{e.trim, 3, Finish::matte};
            s.part().ball(top, {0, 2.5 * k, 0}, {3.6 * k, 3.6 * k, 3.6 * k}, fire);
            s.limb(top({0, 3 * k, 0}), top({way * -1.5 * k, 10 * k, 0}), 2.6 * k, 0.5, fire);
            s.limb(top({way * 2.2 * k, 2 * k, 0}), top({way * 4.4 * k, 6.5 * k, 0}), 1.7 * k, 0.5, fire);
            s.paint().ball(top, {way * 0.4, 2 * k, 0}, {2.1 * k, 3.6 * k, 9 * k}, core);
        }
    }
}

}  // namespace

void add_puddle(Sculpt& s, const Frame& root, double wide, Material jelly) {
    const double thick = 1.5 + wide * 0.05, round = thick * 0.45;
    s.part()
        .cone(root, {}, thick, wide * 0.92, wide * 0.86, 0.85, round, jelly)
        .cone(root, {wide * -0.72, 0, wide * 0.3}, thick * 0.8, wide * 0.4, wide * 0.34, 0.8, round, jelly, wide * 0.1)
        .cone(root, {wide * 0.66, 0, wide * -0.3}, thick * 0.8, wide * 0.42, wide * 0.36, 0.8, round, jelly,
              wide * 0.1);
    const Material shine{jelly.ramp, 4, Finish::glow};
    s.paint().ball(root, {-wide * 0.3, 0, -wide * 0.3}, {wide * 0.34, 20, wide * 0.13}, shine);
    s.ball(root, {wide * 0.2, 0, -wide * 0.42}, {wide * 0.1, 20, wide * 0.08}, shine).join();
    s.part().cone(root, {wide * 1.15, 0, wide * 0.45}, thick * 0.8, wide * 0.2, wide * 0.16, 0.9, round, jelly);
}

Sprite draw_slime(const Mob& e, const Pose& p, double facing, const View& view) {
    const Material jelly{e.jelly, static_cast<std::uint8_t>(e.low + (p.glow > 1)), Finish::jelly};
    const double rx = 12.5 * p.wide, ry = 10.5 * p.high, rz = 12.5 * p.wide * p.deep;
    const Frame root{{0, p.lift, 0}, yaw(facing)};
    const Axes bent = root.axes * pitch(p.lean);  // only the upper half leans: its foot stays on the ground
    const Frame middle{root.at + bent * Vec3{0, ry * 0.85, 0} + root.axes * Vec3{0, 0, sine(p.lean) * 5},
                       root.axes * pitch(p.lean * 0.5)};
    const Frame crest{middle.at + bent * Vec3{0, ry * 0.97, 0}, bent};
    Sculpt s;
    if (melted(p)) {
        add_puddle(s, root, rx * 1.15, jelly);
        adorn(s, e, p, {{0, 1.5, 0}, root.axes}, jelly);
    } else {
        s.part().ball(middle, {}, {rx, ry, rz}, jelly, 5);
        s.ball(root, {0, 3.4 * p.high, 0}, {rx * 1.1, 3.4 * p.high, rz * 1.1}, jelly, 5);
        if (p.glow > 0 && e.build == Build::ember)  // heat runs down from the flame
            s.paint()
                .ball(crest, {}, {rx * (0.45 + 0.2 * p.glow), ry * (0.3 + 0.2 * p.glow), rz},
                      {e.trim, 2, Finish::matte})
                .join();
        adorn(s, e, p, crest, jelly);
    }
    Sprite out(72, 72, 36, 54);
    render(out, s, view);
    calm(out);
    if (!melted(p))
        set_face(out, {middle.at, bent * yaw(face_turn(facing)) * pitch(-26 - face_rise(p) * 0.5)}, rx * 0.96, ry * 1.1,
                 e.jelly, p, view);
    const bool over_flame = e.build == Build::ember && p.air == Air::mark;
    draw_air(out, p, crest({0, over_flame ? 9.0 : 0, 0}), rx, e.jelly, e.trim, view);
    return inked(out);
}

}  // namespace art::mobs
