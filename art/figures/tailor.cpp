#include "art/figures/tailor.h"

namespace art {

Sculpt& Tailor::part_at(Vec3 limb) {
    const double behind = view_.seen(b.chest.at).z - view_.seen(limb).z;
    return work.part(std::clamp(behind * 0.05, 0.0, 0.3));
}

Sculpt& Tailor::shirt(Material m, double wide) {
    const Build& f = b.build;
    return part()
        .ball(b.chest, {0, 0.5, 0}, {f.shoulder * 0.92 * wide, f.chest * 0.62, 6.2 * wide}, m, 3)
        .limb(b.pelvis({0, 1, 0}), b.chest.at, 5.2 * wide, 5.2 * wide, m, 3)
        .ball(b.pelvis, {}, {f.hip + 2.6, 4, 6}, m, 3);
}

void Tailor::tube(Sculpt& out, Vec3 a, Vec3 middle, Vec3 end, double to, double r1, double r2, Material m) {
    const double k = std::min(to, 1.0), r = r1 + (r2 - r1) * k / to;
    out.limb(a, mix(a, middle, k), r1, r, m);
    if (to > 1) out.limb(middle, mix(middle, end, to - 1), r, r2, m);
}

void Tailor::sleeves(Material m, double to, double r1, double r2) {
    for (int i : {0, 1}) tube(part_at(b.hand[i]), b.shoulder[i], b.elbow[i], b.hand[i], to, r1, r2, m);
}

void Tailor::trousers(Material m, double to, double r1, double r2) {
    part().ball(b.pelvis, {0, -0.5, 0}, {b.build.hip + 3, 4.2, 5.8}, m, 2);
    for (int i : {0, 1}) tube(part_at(b.knee[i]), b.hip[i], b.knee[i], b.ankle[i], to, r1, r2, m);
}

void Tailor::boots(Material m, double high, Material cuff, double wide) {
    for (int i : {0, 1}) {
        const Vec3 top = mix(b.ankle[i], b.knee[i], high);
        part_at(b.knee[i])
            .ball(b.foot[i], {0, -0.4, 2.8}, {4.7, 3.9, 6.9}, m, 2)
            .limb(b.ankle[i], top, wide - 0.2, wide, m, 2)
            .paint()
            .box({top, along(top - b.ankle[i], b.chest.axes.z)}, {0, wide * 0.5, 0}, {9, wide * 0.5 + 0.6, 9}, 0, cuff);
    }
}

Sculpt& Tailor::skirt(Material m, double length, double wide) {
    Sculpt& out = part().cone(b.pelvis, {0, 4 - length, 0}, length, wide, 6.8, 0.88, 1.2, m, 2);
    for (int i : {0, 1}) {
        const Vec3 hem = mix(b.hip[i], b.knee[i], std::min(0.9, (length - 5.5) / 10));
        out.limb(b.hip[i], hem, 4.9, 5.2, m, 3);
    }
    return out;
}

Vec3 Tailor::on_head(double compass, double height, double far) const {
    return b.head(yaw(compass) * Vec3{0, sine(height), cosine(height)} * (b.build.head * far));
}

void Tailor::hair_cap(Material m, double thick, double line, double ear, std::initializer_list<Vec3> notches) {
    const double r = b.build.head;
    part()
        .puffy(b.head.at, 0.35)
        .ball(b.head, {0, 1, -0.6}, Vec3{1, 0.97, 0.98} * (r * thick), m)
        .cut()
        .box(b.head, {0, r * (line - 1), r * (ear + 1)}, {r * 1.5, r, r}, 2, m)
        .box(b.head, {0, -r * 1.5, 0}, {r * 2, r * 0.8, r * 2}, 0, m, 1);
    for (const Vec3 n : notches) work.limb(on_head(n.x, -15, 1.1), on_head(n.x * 0.8 + 4, n.y, 1.15), n.z, 0.5, m, 0);
    work.join();
}

void Tailor::side_locks(Material m, double compass, double height, double r1, double r2) {
    for (int i : {0, 1})
        work.limb(on_head(side[i] * (compass + 10), 12, 0.88), on_head(side[i] * compass, height, 1.06), r1, r2, m);
}

void Tailor::trail(Ramp ramp, double from, double to) {
    if (b.pose.trail != Trail::weapon || b.pose.sweep <= 0) return;
    if (b.pose.sweep < thrust)
        part().limb(b.grip({0, from, 0}), b.grip({0, to + b.pose.sweep, 0}), 3.6, 0.6, {ramp, 2, Finish::glow});
    else
        crescent(ramp, 0, b.grip({0, from, 0}), b.grip({0, to, 0}));
}

void Tailor::crescent(Ramp ramp, std::uint8_t low, Vec3 base, Vec3 tip, double share) {
    const double sweep = b.pose.sweep * share;
    if (sweep <= 0) return;
    part();
    for (double back = sweep; back > 0; back -= 3) {
        const double t = 1 - back / sweep;
        const Vec3 o = b.chest.at;
        const Vec3 to = o + turned(tip - o, b.pose.arc, -back), from = o + turned(base - o, b.pose.arc, -back);
        const auto tone = static_cast<std::uint8_t>(low + (t < 0.35 ? 0 : t < 0.7 ? 1 : 2));
        work.limb(mix(to, from, t), to, 1.3, 1.3, {ramp, tone, Finish::glow});
    }
}

}  // namespace art
