#include "art/gallery/props.h"

namespace art::gallery {

Sculpt& slab(Sculpt& s, Vec3 from, Vec3 to, Material m, double round) {
    return s.box(here, (from + to) * 0.5, (to - from) * 0.5, round, m);
}
Sculpt& pot(Sculpt& s, Vec3 foot, double height, double r1, double r2, Material m, double round) {
    return s.cone({foot, {}}, {}, height, r1, r2, 1, round, m);
}
void four_legs(Sculpt& s, double x, double z, double height, double radius, Material m) {
    for (double i : {-x, x})
        for (double j : {-z, z}) s.part().limb({i, 0, j}, {i, height, j}, radius, radius, m);
}

void pancakes(Sculpt& s, const Frame& at, int count, double radius) {
    for (int i = 0; i < count; i++) {
        const Vec3 off{i % 2 * 1.6 - 0.8, i * 2.8, i % 3 - 1.0};
        s.part()
            .cone(at, off, 3, radius - 0.6, radius, 1, 1.2, {gold, 1})
            .paint()
            .box(at, off + Vec3{0, 0.2, 0}, {radius + 2, 0.8, radius + 2}, 0, oak);
    }
    const double top = count * 2.8;
    const Material syrup{earth, 1, Finish::satin};  // it runs down one side
    s.paint()
        .ball(at, {0, top, 0}, {radius * 0.5, 1.4, radius * 0.45}, syrup)
        .limb(at({radius * 0.3, top, radius * 0.5}), at({radius * 0.5, top - 5, radius}), 1.5, 1.3, syrup);
    s.part().box(at, {0, top + 1, 0}, {2.2, 1.3, 2}, 0.5, {gold, 2});
}
void plate(Sculpt& s, Vec3 at, double radius) {
    pot(s.part(), at, 1.6, radius - 3, radius, china, 0.6)
        .paint()
        .ball({at, {}}, {0, 1.6, 0}, {radius - 2.5, 0.9, radius - 2.5}, {cloth, 1});
}
void mug(Sculpt& s, Vec3 at, Ramp ramp) {
    s.part().limb(at + Vec3{3.5, 2, 0}, at + Vec3{3.5, 4, 0}, 1.2, 1.2, {ramp, 1});
    pot(s.part(), at, 6, 2.8, 3.2, {ramp, 1}).paint().ball({at, {}}, {0, 6, 0}, {2.3, 0.8, 2.3}, dark_oak);
}
void jar(Sculpt& s, Vec3 at, Material m, double height) {
    pot(s.part(), at, height, 3.6, 3.6, m, 1.2);
    pot(s.part(), at + Vec3{0, height - 0.6, 0}, 2.4, 3, 3, oak);
}
void stool(Sculpt& s) {
    four_legs(s, 5, 4, 14, 1.5, dark_oak);
    pot(s.part(), {0, 14, 0}, 3, 8, 8, oak, 1.2);
}

void sleeping_cat(Thing& t, int frame) {
    const Material fur{gold, 1};
    t().ball(here, {0, 7, 0}, {14, 7.6, 9}, fur).paint();
    for (double x : {1, 6, 11}) t.layers[0].box(here, {x, 11, 0}, {1.1, 5, 12}, 0, {gold, 0});
    t().ball(here, {-12, 7.5, 4}, {6.8, 6, 6.2}, fur);
    for (double way : {-1, 1}) t.layers[0].limb({-12 + way * 4, 11, 4}, {-12 + way * 5, 16.5, 4}, 2.4, 0.7, fur);
    constexpr Vec3 tips[] = {{-2, 3, 10.5}, {0, 7, 12}, {4, 11, 13}, {0, 7, 12}};
    t().limb({13, 3.4, 4}, tips[frame], 2.7, 2.2, {gold, 2});
    t.stamp = [](Sprite& sprite) {  // two closed eyes
        for (int x : {-16, -11})
            for (int k = 0; k < 3; k++)
                if (const int px = sprite.foot_x + x + k, py = sprite.foot_y - 6 + (k == 1); sprite.holds(px, py))
                    sprite.at(px, py).paint = paint(earth, 0);
    };
}

void snore(Stage& stage, int x, int y) {
    for (int i = 0; i < 3; i++) {
        const int size = 4 + i * 2, left = x + i * 7, top = y - i * 11;
        for (int k = 0; k < size; k++)
            for (auto [dx, dy] : {std::pair{k, 0}, {k, size - 1}, {size - 1 - k, k}})
                stage.over(left + dx, top + dy, shown_as(paint(cloth, 4)));
    }
}

void potted_plant(Stage& stage, Vec3 at, Ramp clay) {
    Thing& t = stage.add(at);
    pot(t(), {}, 26, 13, 17, {clay, 0}, 1).paint().box(here, {0, 24, 0}, {40, 4, 40}, 0, {clay, 1});
    t.puff({-10, 44, 0}, {18, 16, 16}, {leaf, 0})
        .puff({12, 48, 2}, {18, 16, 16}, {leaf, 0})
        .puff({0, 64, -2}, {16, 16, 14}, {leaf, 0});
}

void paper_lantern(Stage& stage, Vec3 at, Ramp paper) {
    Thing& t = stage.add(at);
    const Frame turned{{}, yaw(at.x * 11)};
    t().box(turned, {0, 0, 0}, {8.5, 1.3, 8.5}, 0.5, dark_oak);
    t().box(turned, {0, 8.5, 0}, {6.2, 7.5, 6.2}, 0.8, {paper, 3, Finish::glow}).paint();
    for (double way : {-1, 1})
        t.layers[0].box(turned, {way * 6.2, 8, way * 6.2}, {1, 9, 1}, 0, {paper, 2, Finish::glow});
    t().box(turned, {0, 16, 0}, {7, 0.9, 7}, 0.3, dark_oak);
    stage.rig.lamps.push_back(
        {at + Vec3{0, 10, 0}, blend(shown_as(paint(paper, 3)), {1, 0.62, 0.25}, 0.7) * 0.8, 130, 15});
}

}  // namespace art::gallery
