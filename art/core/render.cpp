#include "art/core/render.h"

namespace art {
namespace {

// Light needed for the second, third and fourth tone, by Finish.
constexpr double never = 9, always = -9;
constexpr double tone_steps[7][3] = {
    {0.05, 0.62, never}, {-0.1, 0.3, never}, {0.05, 0.55, 0.9},     // matte, soft, satin
    {0.05, 0.6, never},  {0, 0.35, 0.8},     {-0.45, 0.4, 0.86},    // silk, metal, jelly
    {always, always, never}};                                       // glow

double soft_min(double a, double b, double k) {
    const double h = k > 0 ? std::max(k - std::fabs(a - b), 0.0) / k : 0;
    return std::min(a, b) - h * h * k * 0.25;
}

// The solids that one ray can meet, in the camera's frame.
class Field {
public:
    struct Placed {
        Solid solid;
        int part;
    };

    Field(const Sculpt& sculpt, const View& view) {
        for (std::size_t i = 0; i < sculpt.parts.size(); i++)
            for (Solid s : sculpt.parts[i].solids) {
                s.frame = view.seen(s.frame);
                all_.push_back({s, static_cast<int>(i)});
            }
        near_.reserve(all_.size());
    }

    // Chooses what may lie on the ray at x, y. False: nothing does.
    bool aim(double x, double y) {
        near_.clear();
        top = -1e9, bottom = 1e9;
        for (const Placed& p : all_) {
            const double dx = p.solid.frame.at.x - x, dy = p.solid.frame.at.y - y, r = p.solid.reach + 2;
            if (dx * dx + dy * dy > r * r) continue;
            near_.push_back(&p);
            if (p.solid.op != Op::join) continue;
            top = std::max(top, p.solid.frame.at.z + r);
            bottom = std::min(bottom, p.solid.frame.at.z - r);
        }
        return top > bottom;
    }

    double distance(Vec3 p, const Placed** hit = nullptr) const {
        double best = 1e9;
        for (std::size_t i = 0; i < near_.size();) {
            const int part = near_[i]->part;
            double d = 1e9, closest = 1e9;
            const Placed* mine = nullptr;
            for (; i < near_.size() && near_[i]->part == part; i++) {
                const Solid& s = near_[i]->solid;
                if (s.op == Op::paint) continue;
                const double e = s.distance(p);
                if (s.op == Op::cut) {
                    d = -soft_min(-d, e, s.blend);
                    continue;
                }
                if (e < closest) closest = e, mine = near_[i];
                d = d > 1e8 ? e : soft_min(d, e, s.blend);
            }
            if (d < best) {
                best = d;
                if (hit) *hit = mine;
            }
        }
        return best;
    }

    Vec3 normal(Vec3 p) const {
        const double e = 0.6;
        return unit(Vec3{1, -1, -1} * distance(p + Vec3{e, -e, -e}) + Vec3{-1, -1, 1} * distance(p + Vec3{-e, -e, e}) +
                    Vec3{-1, 1, -1} * distance(p + Vec3{-e, e, -e}) + Vec3{1, 1, 1} * distance(p + Vec3{e, e, e}));
    }

    Material material(Vec3 p, const Placed& hit) const {
        Material m = hit.solid.material;
        for (const Placed* f : near_)
            if (f->part == hit.part && f->solid.op == Op::paint && f->solid.distance(p) < 0) m = f->solid.material;
        return m;
    }

    double top = 0, bottom = 0;  // where the ray may meet something

private:
    std::vector<Placed> all_;
    std::vector<const Placed*> near_;
};

int tone_at(const Material& m, double light, Vec3 normal, Vec3 to_sun) {
    const double* need = tone_steps[static_cast<int>(m.finish)];
    const int tone = (light >= need[0]) + (light >= need[1]) + (light >= need[2]);
    // A ring of gloss on hair; light that went through jelly.
    if (m.finish == Finish::silk && light > 0.84 && light < 0.93 && normal.y > to_sun.y) return 3;
    if (m.finish == Finish::jelly && normal.z < 0.6 && light < 0.2) return 2;
    return tone;
}

}  // namespace

void render(Sprite& out, const Sculpt& sculpt, const View& view, int first_part, const Shade& shade) {
    Field field(sculpt, view);
    const Vec3 head = view.seen(shade.at), sun = view.to_sun;
    for (int y = 0; y < out.height; y++)
        for (int x = 0; x < out.width; x++) {
            Vec3 p{x - out.foot_x + 0.5, out.foot_y - y - 0.5, 0};
            if (!field.aim(p.x, p.y)) continue;
            double d = 1;
            p.z = field.top;
            for (int i = 0; i < 90 && p.z > field.bottom && (d = field.distance(p)) > 0.04; i++)
                p.z -= std::max(d * 0.85, 0.05);
            if (p.z <= field.bottom || d > 0.04) continue;
            const Field::Placed* hit = nullptr;
            field.distance(p, &hit);
            const auto depth = static_cast<std::int16_t>(p.z * 16);
            if (!hit || depth <= out.at(x, y).depth) continue;

            const Part& part = sculpt.parts[static_cast<std::size_t>(hit->part)];
            Vec3 n = field.normal(p);
            if (part.puffy > 0) n = unit(mix(n, unit(p - view.seen(part.middle)), part.puffy));
            double light = dot(n, sun) - part.shade;
            light -= 0.45 * (1 - std::clamp(field.distance(p + n * 3) / 3, 0.0, 1.0));  // creases
            const double up = dot(head - p, sun);
            if (shade.radius > 0 && up > shade.radius * 0.8 && (head - p - sun * up).length() < shade.radius) light -= 0.5;
            const Material m = field.material(p, *hit);
            out.at(x, y) = {paint(m.ramp, m.low + tone_at(m, light, n, sun)),
                            static_cast<std::uint8_t>(first_part + hit->part), depth};
        }
}

}  // namespace art
