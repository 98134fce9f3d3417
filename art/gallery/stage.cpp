#include "art/gallery/stage.h"

#include <atomic>
#include <thread>

namespace art::gallery {
namespace {

void in_parallel(int count, const std::function<void(int)>& work) {
    std::vector<std::thread> crew;
    std::atomic<int> next{0};
    for (unsigned t = 0; t < std::max(1u, std::thread::hardware_concurrency()); t++)
        crew.emplace_back([&] {
            for (int i; (i = next++) < count;) work(i);
        });
    for (std::thread& t : crew) t.join();
}

}  // namespace

Thing& Thing::puff(Vec3 place, Vec3 size, Material material) {
    const Vec3 middle = axes * place;
    const int seed = static_cast<int>(clouds.size());
    clouds.push_back({middle, size, material});
    for (int i = 0; i < 5; i++) {
        const double turn = i * 72 + 50 * chance(seed, i, 2);
        const Vec3 rim{cosine(turn) * 0.85 * size.x, (sine(turn) * 0.75 - 0.12) * size.y,
                       0.35 * chance(seed, i, 3) * size.z};
        clouds.push_back({middle + rim, size * (0.30 + 0.22 * chance(seed, i, 1)), material});
    }
    return *this;
}

// ---------------------------------------------------------------- places
Vec3 Stage::screen(Vec3 p) const {
    const Vec3 c = view_.seen(p);
    return {c.x, base_ - c.y, c.z};
}
Vec3 Stage::world(double x, double row, double nearness) const { return view_.unseen({x, base_ - row, nearness}); }
Vec3 Stage::spot(double x, double row, double y) const {
    return {x, y, (row - base_ + y * view_.cos_pitch) / view_.sin_pitch};
}
int Stage::wall_rows() const { return base_ + static_cast<int>(std::max(wall_z(0), wall_z(screen_width)) / 2); }
Frame Stage::at_wall(double x, double y, double out) const {
    const Frame wall{{x, y, wall_z(x)}, corner ? yaw(x < *corner ? 45 : -45) : Axes{}};
    return {wall({0, 0, out}), wall.axes};
}
bool Stage::lies(int x, int row, double level) const {
    return holds(x, row) && std::fabs(shown(x, row).y - level) < 0.6;
}

// ---------------------------------------------------------------- building
// Moved to a whole pixel, or equal things would come out unequal.
Thing& Stage::add(Vec3 at) {
    const Vec3 s = screen(at);
    const Vec3 to_pixel = view_.unseen({whole(s.x) - s.x, s.y - whole(s.y), 0});
    actors_.emplace_back().thing.at = at + to_pixel;
    return actors_.back().thing;
}
Thing& Stage::add_turned(const Frame& at) {
    Thing& t = add(at.at);
    t.axes = at.axes;
    return t;
}
void Stage::back_wall(Canvas art) {
    const int top = base_ - art.height;
    planes_.push_back({std::move(art), 0, top, true, 0, false, true});
}
void Stage::wall(Canvas art, int left, int top, double z, bool glows) {
    planes_.push_back({std::move(art), left, top, true, z, glows});
}
void Stage::floor(Canvas art, int left, int top, double y, bool glows) {
    planes_.push_back({std::move(art), left, top, false, y, glows});
}

// ---------------------------------------------------------------- developing
void Stage::put(int x, int y, double nearness, Light c) {
    if (!holds(x, y) || nearness <= depth_.at(x, y)) return;
    depth_.at(x, y) = nearness;
    out_.at(x, y) = c;
}

void Stage::develop_plane_row(const Plane& plane, int y) {
    for (int x = std::max(0, plane.left); x < std::min(screen_width, plane.left + plane.art.width); x++) {
        const double z = plane.back ? wall_z(x + 0.5) : plane.level;
        const Paint p = plane.art.get(x - plane.left, y - plane.top - (plane.back ? static_cast<int>(z / 2) : 0));
        if (p == clear) continue;
        const double row = y + 0.5, height = (base_ - row + z * view_.sin_pitch) / view_.cos_pitch;
        const Vec3 at = plane.upright ? Vec3{x + 0.5, height, z} : spot(x + 0.5, row, plane.level);
        if (corner && !plane.upright && at.z + 1 < wall_z(at.x)) continue;  // behind the wall
        const double aslant = plane.back && corner ? (x < *corner ? 1 : -1) : 0;
        Lit lit{0, {1, 1, 1}};
        if (!plane.glows) {
            const double u = at.x * 0.06, v = (plane.upright ? at.y : at.z) * 0.06;
            const Vec3 uneven = at + Vec3{noise(u, v, 71) - 0.5, 0, noise(u, v, 72) - 0.5} * 22;  // rims of lamp light
            lit = light(at, plane.upright ? unit({aslant, 0, 1}) : Vec3{0, 1, 0}, uneven);
        }
        put(x, y, screen(at).z, shown_as(paint(ramp_of(p), tone_of(p) + lit.lift)) * lit.tint);
    }
}

void Stage::develop() {
    for (std::size_t i = 0; i < actors_.size(); i++) settle(actors_[i], static_cast<int>(i));
    in_parallel(static_cast<int>(actors_.size()), [&](int i) { bake(actors_[static_cast<std::size_t>(i)]); });
    in_parallel(screen_height, [&](int y) {
        for (const Plane& plane : planes_) develop_plane_row(plane, y);
    });
    for (const Actor& a : actors_) {
        const Vec3 home = screen(a.thing.at);
        for (int y = 0; y < a.sprite.height; y++)
            for (int x = 0; x < a.sprite.width; x++) {
                const Pixel pixel = a.sprite.at(x, y);
                if (pixel.solid())
                    put(whole(home.x) + x - a.sprite.foot_x, whole(home.y) + y - a.sprite.foot_y,
                        home.z + pixel.depth / 16.0, shown_as(pixel.paint) * a.tints.at(x, y));
            }
    }
}

Picture Stage::picture() const {
    const auto byte = [](double v) { return static_cast<std::uint32_t>(std::clamp(v, 0.0, 1.0) * 255 + 0.5); };
    Picture out(screen_width, screen_height);
    for (std::size_t i = 0; i < out.cells.size(); i++) {
        const Light c = out_.cells[i];
        out.cells[i] = opaque(byte(c.r) << 16 | byte(c.g) << 8 | byte(c.b));
    }
    return out;
}

}  // namespace art::gallery
