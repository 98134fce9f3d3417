/*
 * Casts one ray through each pixel centre and walks it down the distance field of the solids until
 * it touches. Field holds the solids in the camera's frame; aim() must come first for each ray,
 * because it sets the neighbours and the range that the walk, normal, crease and material then
 * rely on. The light at the hit becomes a tone, and depth decides whether the pixel is written.
 */
#include "art/core/render.h"

#include <array>

namespace art {
namespace {

// Light needed for the second, third and fourth tone, by Finish.
constexpr double never = 9, always = -9;
constexpr double tone_steps[7][3] = {
    {0.05, 0.62, never},    {-0.1, 0.3, never}, {0.05, 0.55, 0.9},   // matte, soft, satin
    {0.05, 0.6, never},     {0, 0.35, 0.8},     {-0.45, 0.4, 0.86},  // silk, metal, jelly
    {always, always, never}};                                        // glow

// The solids that one ray can meet, in the camera's frame.
class Field {
public:
    Field(const Sculpt& sculpt, const View& view) {
        for (std::size_t i = 0; i < sculpt.parts.size(); i++)
            for (Solid s : sculpt.parts[i].solids) {
                s.frame = view.seen(s.frame);
                s.middle = view.seen(s.middle);
                all_.push_back({s, static_cast<int>(i)});
            }
        near_.reserve(all_.size());
    }

    // Left, right, low and high end of everything, seen by the camera.
    std::array<double, 4> bounds() const {
        // Ends that start crossed stay crossed when nothing joins, which rendered() takes as
        // empty.
        std::array<double, 4> out{1e9, -1e9, 1e9, -1e9};
        for (const Placed& p : all_) {
            if (p.solid.op != Op::join) continue;
            const Vec3 at = p.solid.middle;
            const double r = p.solid.reach + 2;
            out = {std::min(out[0], at.x - r), std::max(out[1], at.x + r), std::min(out[2], at.y - r),
                   std::max(out[3], at.y + r)};
        }
        return out;
    }

    // Chooses what may lie on the ray at x, y. False: nothing does.
    bool aim(double x, double y) {
        near_.clear();
        top = -1e9, bottom = 1e9;
        for (const Placed& p : all_) {
            const double dx = p.solid.middle.x - x, dy = p.solid.middle.y - y, r = p.solid.reach + 2;
            // Each solid counts as a ball of radius r, and this is the square of half the chord
            // that the ray cuts from it: r = 5 and dx = 3 give 16, so half is 4.
            const double left = r * r - dx * dx - dy * dy;
            if (left < 0) continue;
            // Solids with another op are kept as neighbours too, since they take part in the
            // distance, but they do not widen the range.
            near_.push_back(&p);
            if (p.solid.op != Op::join) continue;
            const double half = std::sqrt(left);
            top = std::max(top, p.solid.middle.z + half);
            bottom = std::min(bottom, p.solid.middle.z - half);
        }
        return top > bottom;
    }

    const Neighbours& near() const { return near_; }

    double top = 0, bottom = 0;  // where the ray may meet something

private:
    // near_ points into this list, so it must not grow after the constructor.
    std::vector<Placed> all_;
    Neighbours near_;
};

}  // namespace

int tone_of(const Material& m, double light, Vec3 normal, Vec3 to_sun) {
    const double* need = tone_steps[static_cast<int>(m.finish)];
    const int tone = (light >= need[0]) + (light >= need[1]) + (light >= need[2]);
    // A ring of gloss on hair; light that went through jelly.
    if (m.finish == Finish::silk && light > 0.84 && light < 0.93 && normal.y > to_sun.y) return 3;
    if (m.finish == Finish::jelly && normal.z < 0.6 && light < 0.2) return 2;
    return tone;
}

namespace {

void render_field(Sprite& out, Field& field, const Sculpt& sculpt, const View& view, int first_part,
                  const Shade& shade) {
    const Vec3 head = view.seen(shade.at), sun = view.to_sun;
    const auto [left, right, low, high] = field.bounds();
    // Rows run downward, so the high end gives the first row.
    for (int y = std::max(0, whole(out.foot_y - high)); y < std::min(out.height, whole(out.foot_y - low)); y++)
        for (int x = std::max(0, whole(out.foot_x + left)); x < std::min(out.width, whole(out.foot_x + right)); x++) {
            Vec3 p{x - out.foot_x + 0.5, out.foot_y - y - 0.5, 0};
            if (!field.aim(p.x, p.y)) continue;
            double d = 1;
            const Placed* hit = nullptr;
            p.z = field.top;
            // Steps are 85% of the distance but at least 0.05, so a ray that grazes a surface
            // still gets on: distance 2 moves it by 1.7.
            for (int i = 0; i < 90 && p.z > field.bottom && (d = distance(field.near(), p, &hit)) > 0.04; i++)
                p.z -= std::max(d * 0.85, 0.05);
            // Either the ray left the range, or its 90 steps ran out before it touched.
            if (p.z <= field.bottom || d > 0.04) continue;
            const auto depth = static_cast<std::int16_t>(p.z * 16);
            // Only what is strictly nearer is drawn, so sculpts can be rendered one after another
            // into the same sprite.
            if (!hit || depth <= out.at(x, y).depth) continue;

            const Part& part = sculpt.parts[static_cast<std::size_t>(hit->part)];
            Vec3 n = normal(field.near(), p);
            // Bends the normal away from the part's middle, so that a puffy part is lit more like
            // one ball.
            if (part.puffy > 0) n = unit(mix(n, unit(p - view.seen(part.middle)), part.puffy));
            double light = dot(n, sun) - part.shade - crease_shade * crease(field.near(), p, n);
            // How far the head lies toward the sun; what remains across that line is the distance
            // from the shadow's axis. With radius 10, a point with up = 9 that is 6 off the axis
            // is shaded, one with up = 7 is not.
            const double up = dot(head - p, sun);
            if (shade.radius > 0 && up > shade.radius * 0.8 && (head - p - sun * up).length() < shade.radius)
                light -= 0.5;
            const Material m = material(field.near(), p, *hit);
            // paint() clamps the sum, so a high `low` stays within its ramp.
            out.at(x, y) = {paint(m.ramp, m.low + tone_of(m, light, n, sun)),
                            static_cast<std::uint8_t>(first_part + hit->part), depth};
        }
}

}  // namespace

void render(Sprite& out, const Sculpt& sculpt, const View& view, int first_part, const Shade& shade) {
    Field field(sculpt, view);
    render_field(out, field, sculpt, view, first_part, shade);
}

Sprite rendered(const Sculpt& sculpt, const View& view, const Shade& shade) {
    Field field(sculpt, view);
    const auto [left, right, low, high] = field.bounds();
    if (left > right) return {};
    // Leaves one free pixel on each side for ink: from −10 to 10 the width is 22 and the foot 11,
    // so columns 1 to 20 are drawn.
    Sprite out(whole(right) - whole(left) + 2, whole(high) - whole(low) + 2, 1 - whole(left), 1 + whole(high));
    render_field(out, field, sculpt, view, 0, shade);
    return out;
}

}  // namespace art
