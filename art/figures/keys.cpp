#include "art/figures/keys.h"

namespace art {
namespace {

double stepped(double v, double step) { return whole(v / step) * step; }

// Few ways to hold a head, so that frames share the pictures of all that is worn on it.
void settle_head(Pose& p) {
    p.nod = -12 + stepped(p.nod + 12, 14), p.look = stepped(p.look, 16), p.tip = stepped(p.tip, 12);
}

}  // namespace

Key::operator Pose() const {
    Pose p;
    p.root = hips;
    p.lean = chest.x, p.twist = chest.y, p.tilt = chest.z;
    p.nod = -12 + chest.x * 0.2 + head.x, p.look = chest.y * 0.2 + head.y, p.tip = chest.z * 0.3 + head.z;
    p.hand = {{right, left}};
    const Axes torso = yaw(chest.y) * roll(-chest.z) * pitch(chest.x);
    p.blade = torso.into(blade), p.second = torso.into(other);
    p.foot = {{foot0, foot1}};
    for (std::size_t i : {0u, 1u}) p.toe[i] = std::min(50.0, p.foot[i].y * 9);  // a lifted heel points the toes down
    if (kick != 0) p.toe[0] = kick;
    p.spin = spin, p.tumble = tumble, p.stretch = reach;
    p.mood = mood, p.both = both, p.flask = flask;
    settle_head(p);
    return p;
}

Pose between(const Pose& a, const Pose& b, double t) {
    Pose p = t < 0.5 ? a : b;
    p.root = mix(a.root, b.root, t);
    p.spin = mix(a.spin, b.spin, t), p.tumble = mix(a.tumble, b.tumble, t);
    p.lean = mix(a.lean, b.lean, t), p.twist = mix(a.twist, b.twist, t), p.tilt = mix(a.tilt, b.tilt, t);
    p.nod = mix(a.nod, b.nod, t), p.look = mix(a.look, b.look, t), p.tip = mix(a.tip, b.tip, t);
    for (std::size_t i : {0u, 1u}) {
        p.hand[i] = mix(a.hand[i], b.hand[i], t);
        p.foot[i] = mix(a.foot[i], b.foot[i], t);
        p.toe[i] = mix(a.toe[i], b.toe[i], t);
    }
    p.blade = mix(unit(a.blade), unit(b.blade), t), p.second = mix(unit(a.second), unit(b.second), t);
    p.sweep = 0, p.trail = Trail::weapon, p.stretch = 1;
    settle_head(p);
    return stepping(p, a);
}

Pose stepping(Pose to, const Pose& from) {
    for (std::size_t i : {0u, 1u}) {
        const Vec3 way = to.foot[i] - from.foot[i];
        if (way.x * way.x + way.z * way.z > 2 && to.foot[i].y < 2) to.foot[i].y = 2, to.toe[i] = 18;
    }
    return to;
}

Pose swept(Pose hit, const Pose& from, double degrees, Trail by) {
    const Skeleton a({}, from, 0, {}), b({}, hit, 0, {});
    auto end = [by](const Skeleton& s) {
        if (by == Trail::weapon) return s.grip({0, 26, 0});
        return by == Trail::right_foot ? s.ankle[0] : s.hand[by == Trail::left_hand];
    };
    hit.arc = b.chest.axes.into(unit(cross(end(a) - b.chest.at, end(b) - b.chest.at)));
    hit.sweep = degrees, hit.trail = by;
    return hit;
}

Clip clip(const char* name, const char* source, bool loop, double duration, std::vector<Still> frames) {
    for (std::size_t i = loop ? 0 : 1; i < frames.size(); i++) {
        const Pose& was = frames[(i + frames.size() - 1) % frames.size()].pose;
        Pose& is = frames[i].pose;
        const double turned = is.twist + is.spin - was.twist - was.spin;
        const Vec3 moved = is.root - was.root;
        is.sway = {stepped(std::clamp(turned * -0.07 - moved.x, -6.0, 6.0), 3),
                   stepped(std::clamp(2 - moved.y + std::fabs(turned) * 0.05, -4.0, 9.0), 3),
                   stepped(std::clamp(-2 - moved.z - is.lean * 0.1, -8.0, 6.0), 3)};
    }
    return {name, source, loop, duration, std::move(frames)};
}

Clip strike(const char* name, const char* source, Beat beat, const Pose& from, const Pose& wound, const Pose& hit,
            const Pose& through, const Pose& back) {
    Pose held = through;
    held.sweep = 0, held.arc = {}, held.trail = Trail::weapon;
    return clip(name, source, false, beat.lasts,
                {{0, from},
                 {beat.hits * 0.35, wound},
                 {beat.hits, hit},
                 {beat.hits + 0.045, through},
                 {beat.hits + 0.11, held},
                 {mix(beat.hits, beat.lasts, 0.58), stepping(back, through)}});
}

// A breath: knees and blade give a little, one after the other.
Clip guard(const Pose& ready) {
    Pose low = ready, mid = ready;
    mid.root.y -= 0.6, mid.hand[0].y -= 0.8, mid.hand[1].y -= 0.4;
    low.root.y -= 1.2, low.hand[0].y -= 1.2, low.hand[1].y -= 1;
    return clip("combat", "combat_guard", true, 1.0, {{0, ready}, {0.25, mid}, {0.5, low}, {0.75, mid}});
}

}  // namespace art
