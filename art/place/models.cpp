#include "art/place/models.h"

#include "art/place/marks.h"

namespace art::place {

Model::Model(int quarter_turns, const View& view) : root_{{}, yaw(90 * quarter_turns)}, scale_(view.pixels_per_metre) {
    part();
}

Model& Model::part() {
    solids.part();
    return *this;
}
Model& Model::box(Vec3 at, Vec3 half, Material m, double round, double tilt) {
    const Frame f{root_(at * scale_), root_.axes * pitch(tilt)};
    solids.box(f, {}, half * scale_, round * scale_, m);
    return *this;
}
Model& Model::ball(Vec3 at, Vec3 radii, Material m) {
    solids.ball(root_, at * scale_, radii * scale_, m, 0);
    return *this;
}
Model& Model::limb(Vec3 from, Vec3 to, double r1, double r2, Material m, double blend) {
    solids.limb(root_(from * scale_), root_(to * scale_), r1 * scale_, r2 * scale_, m, blend * scale_);
    return *this;
}

namespace {

// Takes away everything beyond the plane through `at` that faces along `normal`.
void cut_beyond(Sculpt& solids, const Frame& root, Vec3 at, Vec3 normal) {
    constexpr double far = 400;
    const Axes axes = root.axes * along(normal, std::fabs(normal.x) > 0.9 ? Vec3{0, 0, 1} : Vec3{1, 0, 0});
    solids.cut().box({root(at + normal * far), axes}, {}, {far, far, far}, 0, {}).join();
}

}  // namespace

Model& Model::roof(Vec3 at, double half_x, double half_z, double height, Material m) {
    part().box(at + Vec3{0, height / 2, 0}, {half_x, height / 2, half_z}, m, 0);
    for (const int side : {-1, 1}) {
        cut_beyond(solids, root_, (at + Vec3{side * half_x, 0, 0}) * scale_, unit({side * height, half_x, 0}));
        cut_beyond(solids, root_, (at + Vec3{0, 0, side * half_z}) * scale_, unit({0, half_z, side * height}));
    }
    return part();
}

Model& Model::boulder(Vec3 at, double radius, int seed, Material m) {
    part().box(at + Vec3{0, radius * 0.35 - at.y / 2, 0}, {radius, radius * 0.35 + at.y / 2, radius}, m, 0);
    for (int i = 0; i < 16; i++) {
        const Vec3 n = unit({chance(i, seed, 1) * 2 - 1, chance(i, seed, 2) * 1.5 - 0.5, chance(i, seed, 3) * 2 - 1});
        const double distance = radius * (0.80 + 0.2 * chance(i, seed, 4)) * (1 - 0.35 * std::fabs(n.y));
        cut_beyond(solids, root_, (at + n * distance) * scale_, n);
    }
    return part();
}

Model& Model::seams(Vec3 at, Vec3 half, int count, Material m) {
    solids.paint();
    for (int i = 1; i < count; i++) {
        const double y = at.y - half.y + 2 * half.y * i / count;
        box({at.x, y, at.z}, {half.x + 0.1, 0.011, half.z + 0.1}, m, 0);
    }
    solids.join();
    return *this;
}

Model& Model::streak(Vec3 from, Vec3 to, double radius, Material m) {
    solids.paint();
    limb(from, to, radius, radius, m);
    solids.join();
    return *this;
}

Model& Model::puff(Ramp ramp, Vec3 at, Vec3 size) {
    const Vec3 along_axes = root_.axes * size;  // quarter turns only swap the radii
    foliage.puff(ramp, root_(at * scale_),
                 Vec3{std::fabs(along_axes.x), std::fabs(along_axes.y), std::fabs(along_axes.z)} * scale_);
    return *this;
}

namespace {

struct Box {
    int x0 = 0, y0 = 0, x1 = 1, y1 = 1;  // around the foot point
    void include(Vec3 seen, double reach) {
        x0 = std::min(x0, static_cast<int>(seen.x - reach) - 3),
        x1 = std::max(x1, static_cast<int>(seen.x + reach) + 3);
        y0 = std::min(y0, static_cast<int>(-seen.y - reach) - 3),
        y1 = std::max(y1, static_cast<int>(-seen.y + reach) + 3);
    }
};

Sprite trimmed(const Sprite& s) {
    int x0 = s.width, y0 = s.height, x1 = 0, y1 = 0;
    for (int y = 0; y < s.height; y++)
        for (int x = 0; x < s.width; x++)
            if (s.at(x, y).solid())
                x0 = std::min(x0, x), x1 = std::max(x1, x + 1), y0 = std::min(y0, y), y1 = std::max(y1, y + 1);
    Sprite out(std::max(0, x1 - x0), std::max(0, y1 - y0), s.foot_x - x0, s.foot_y - y0);
    for (int y = 0; y < out.height; y++)
        for (int x = 0; x < out.width; x++) out.at(x, y) = s.at(x + x0, y + y0);
    return out;
}

}  // namespace

Sprite bake(const Model& model, const View& view) {
    Box box;
    for (const Part& part : model.solids.parts)
        for (const Solid& s : part.solids)
            if (s.op == Op::join) box.include(view.seen(s.frame.at), s.reach);
    for (const Clump& c : model.foliage.clumps) box.include(view.seen(c.at), std::max({c.size.x, c.size.y, c.size.z}));
    Sprite s(box.x1 - box.x0, box.y1 - box.y0, -box.x0, -box.y0);
    render(s, model.solids, view);
    render_leaves(s, model.foliage, view);
    calm(s);
    return trimmed(inked_plant(s));
}

Picture coloured(const Sprite& sprite, const Model& model) {
    Picture out = art::coloured(sprite);
    for (std::size_t i = 0; i < out.cells.size(); i++) {
        const Pixel p = sprite.cells[i];
        if (!p.solid() || p.part >= model.solids.parts.size()) continue;
        const auto& solids = model.solids.parts[p.part].solids;
        const bool glows = std::any_of(solids.begin(), solids.end(), [&](const Solid& s) {
            return s.material.finish == Finish::glow && p.paint == paint(s.material.ramp, s.material.low + 2);
        });
        if (glows) out.cells[i] = marked(hex_of(p.paint), Mark::glow);
    }
    return out;
}

}  // namespace art::place
