#include "art/figures/skeleton.h"

namespace art {
namespace {

// Elbow or knee between a and b. A goal out of reach is pulled in.
Vec3 joint(Vec3 a, Vec3& b, double upper, double lower, Vec3 pole) {
    Vec3 d = b - a;
    double l = d.length();
    const double reach = (upper + lower) * 0.995;
    if (l > reach) {
        b = a + d * (reach / l);
        d = b - a;
        l = reach;
    }
    const double t = (l * l + upper * upper - lower * lower) / (2 * l),
                 h = std::sqrt(std::max(0.0, upper * upper - t * t));
    const Vec3 u = d * (1 / l);
    return a + u * t + unit(pole - u * dot(pole, u)) * h;
}

// The head moves by whole pixels, so it never shimmers, and by coarse steps of depth, so that frames share pictures.
Vec3 settled(Vec3 p, const View& view) {
    const Vec3 c = view.seen(p);
    const double depth_step = 6;
    return view.unseen(
        {static_cast<double>(whole(c.x)), static_cast<double>(whole(c.y)), whole(c.z / depth_step) * depth_step});
}

// Whoever falls on the back turns on the way, so that one sees the face and the length of the body, not the crown.
double fallen(double facing, double tumble) {
    const double from = facing > 180 ? facing - 360 : facing, to = from >= 0 ? 50 : -50;
    return mix(from, to, std::clamp(tumble / -85, 0.0, 1.0));
}

}  // namespace

Skeleton::Skeleton(const Build& build_, const Pose& p, double facing, const View& view) : build(build_), pose(p) {
    const Build& b = build;
    const double way = (p.tumble < 0 ? fallen(facing, p.tumble) : facing) + p.spin;
    const Axes turn = yaw(way), body = turn * pitch(p.tumble);
    const Axes torso = body * yaw(p.twist) * roll(-p.tilt) * pitch(p.lean);
    ground = {{}, yaw(facing)};
    const Vec3 standing{0, b.leg + 5, 0};
    pelvis = {turn * (standing + p.root), body * yaw(p.twist * 0.3) * roll(-p.tilt * 0.4) * pitch(p.lean * 0.4)};
    const Vec3 waist = pelvis({0, b.waist, 0});
    chest = {waist + torso * Vec3{0, b.chest * 0.5, 0}, torso};
    neck = waist + torso * Vec3{0, b.chest + 1, 0};

    // Seen from the side the head turns a little to the viewer, or the face would be a sliver.
    const double to_viewer = -14 * sine(way) * (cosine(way) > -0.5);
    const Axes face = body * yaw(p.look + to_viewer) * roll(-p.tip) * pitch(p.nod);
    head = {settled(neck + face * Vec3{0, b.head * 0.92 + 1.5, 0.5} + torso * Vec3{0, 0, 1.2}, view), face};

    auto reach = [&](int i, Vec3 to) {
        hand[i] = to;
        elbow[i] =
            joint(shoulder[i], hand[i], b.arm * p.stretch, b.arm * p.stretch, torso * Vec3{side[i] * 0.8, -0.6, -0.8});
        palm[i] = {hand[i], along(hand[i] - elbow[i], torso.z)};
    };
    for (int i : {0, 1}) {
        shoulder[i] = waist + torso * Vec3{side[i] * b.shoulder, b.chest - 1.5, 0};
        reach(i, shoulder[i] + torso * p.hand[i]);
        hip[i] = pelvis({side[i] * b.hip, -1, 0});
        ankle[i] = pelvis.at + body * (Vec3{side[i] * (b.hip + 1.6), 4, 0} + p.foot[i] - standing - p.root);
        knee[i] = joint(hip[i], ankle[i], b.leg * 0.5 * p.stretch, b.leg * 0.5 * p.stretch,
                        body * Vec3{side[i] * 0.25, 0, 1});
        foot[i] = {ankle[i], body * yaw(side[i] * 12) * pitch(p.toe[i])};
    }
    grip = {hand[0], along(torso * p.blade, torso.x)};
    if (p.both) reach(1, grip({0, -5, 0}));
    second_grip = {hand[1], along(torso * p.second, torso.x)};
    pose.sway = turn * p.sway;
    pose.arc = torso * unit(p.arc);
}

}  // namespace art
