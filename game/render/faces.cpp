#include "game/render/faces.h"

#include <algorithm>
#include <cmath>

#include "game/render/see_through.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Painter;
using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr double nearest_seen = 0.1;              // metres from the eye: a wall beside it reaches out of the picture
constexpr double fades_from = 3, fades_to = 0.8;  // metres from the eye: what stands in a room and comes too near
constexpr double beyond_focus = 0.5;              // metres towards the viewer from which a wall is in the way
constexpr double smallest = 0.5;                  // pixels: twice the area of what can be seen

// A corner as the camera has it: to the right of the focus, up, and towards the viewer.
struct Seen {
    Vec3 at;
    Vec2 uv;
    double depth = 0;
};

// With memory of its own, so that a moving view asks for none.
class SeenPolygon {
public:
    void push_back(const Seen& corner) { corners_[count_++] = corner; }
    std::size_t size() const { return count_; }
    const Seen& operator[](std::size_t i) const { return corners_[i]; }
    const Seen* begin() const { return corners_.data(); }
    const Seen* end() const { return corners_.data() + count_; }

private:
    std::array<Seen, Face::most_corners + 1> corners_;  // a cut adds one at most
    std::size_t count_ = 0;
};

Seen between(const Seen& a, const Seen& b, double part) {
    return {a.at + (b.at - a.at) * part, a.uv + (b.uv - a.uv) * part, engine::lerp(a.depth, b.depth, part)};
}

// Keeps the part of a polygon where `inside` isn't negative.
template <class Polygon, class Inside>
void clip(Polygon& corners, const Inside& inside) {
    if (std::none_of(corners.begin(), corners.end(), [&](const auto& corner) { return inside(corner) < 0; })) return;
    Polygon kept;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const auto &before = corners[(i + corners.size() - 1) % corners.size()], &corner = corners[i];
        const double from = inside(before), to = inside(corner);
        if ((from >= 0) != (to >= 0)) kept.push_back(between(before, corner, from / (from - to)));
        if (to >= 0) kept.push_back(corner);
    }
    corners = std::move(kept);
}

}  // namespace

Face::Corner between(const Face::Corner& a, const Face::Corner& b, double part) {
    return {a.at + (b.at - a.at) * part, a.uv + (b.uv - a.uv) * part};
}

Face Face::picture(engine::TextureRef texture, const Rect& source, Vec3 corner, Vec3 right, Vec3 down) {
    const Vec2 size(texture->width(), texture->height());
    const double u = source.x / size.x, v = source.y / size.y, u2 = source.right() / size.x,
                 v2 = source.bottom() / size.y;
    return {
        .texture = std::move(texture),
        .corners = {
            {corner, {u, v}}, {corner + right, {u2, v}}, {corner + right + down, {u2, v2}}, {corner + down, {u, v2}}}};
}

void Face::cut_above(double height) {
    clip(corners, [&](const Corner& corner) { return height - corner.at.y; });
}
void Face::cut_below(double height) {
    clip(corners, [&](const Corner& corner) { return corner.at.y - height; });
}

Vec3 turned(Vec3 at, double angle) {
    const double c = std::cos(angle), s = std::sin(angle);
    return {c * at.x + s * at.z, at.y, c * at.z - s * at.x};
}

// ---- The camera

FaceView::FaceView(const ScreenMapping& screen) : screen_(screen) {
    const Navigation& navigation = screen.navigation();
    const HorizonCamera& camera = navigation.camera();
    cosine_ = std::cos(navigation.view_angle()), sine_ = std::sin(navigation.view_angle());
    down_ = std::sin(camera.bake.pitch), along_ = std::cos(camera.bake.pitch);
    focal_ = camera.focal;
    lens_ = camera.bake.pixels_per_meter * focal_ * ScreenMapping::art_pixel * screen.zoom() * screen.canvas_scale();
    anchor_ = screen.anchor() * screen.canvas_scale();
}

// Its end that is farther away: whoever stands before a wall is nearer than that.
Vec2 FaceView::stand(const Face& face) const {
    const auto nearness = [this](const Face::Corner& corner) { return sine_ * corner.at.x + cosine_ * corner.at.z; };
    const Vec3 farthest = std::ranges::min(face.corners, {}, nearness).at;
    return {farthest.x, farthest.z};
}

int FaceView::order(const Face& face) const {
    if (face.order) return *face.order;
    const double foot = std::ranges::min(face.corners, {}, [](const Face::Corner& c) { return c.at.y; }).at.y;
    return screen_.navigation().standing_order(stand(face), foot);
}

Vec3 FaceView::seen_from_here(Vec3 at) const {
    const Vec2 focus = screen_.navigation().focus;
    const double x = at.x - focus.x, z = at.z - focus.y;
    return {cosine_ * x - sine_ * z, at.y, sine_ * x + cosine_ * z};
}

Vec2 FaceView::pixel(Vec3 seen, double depth) const {
    return anchor_ + Vec2{seen.x, down_ * seen.z - along_ * seen.y} * (lens_ / depth);
}

FaceView::Spot FaceView::spot(Vec3 at) const {
    const Vec3 seen = seen_from_here(at);
    const double depth = focal_ - along_ * seen.z;
    if (depth < nearest_seen) return {};
    return {pixel(seen, depth), lens_ / depth / screen_.navigation().camera().bake.pixels_per_meter};
}

FaceView::Outline FaceView::outline(std::span<const Face::Corner> corners, bool upright) const {
    SeenPolygon seen;
    for (const Face::Corner& corner : corners) {
        const Vec3 at = seen_from_here(corner.at);
        seen.push_back({at, corner.uv, focal_ - along_ * at.z - (upright ? 0 : down_ * at.y)});
    }
    clip(seen, [](const Seen& corner) { return corner.depth - nearest_seen; });

    Outline found;
    Vec2 low{1e30, 1e30}, high{-1e30, -1e30};
    for (const Seen& corner : seen) {
        const Vec2 at = pixel(corner.at, corner.depth);
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
        found.corners[found.count++] = {.x = float(at.x),
                                        .y = float(at.y),
                                        .u = float(corner.uv.x),
                                        .v = float(corner.uv.y),
                                        .depth = float(corner.depth)};
    }
    found.bounds = {low.x, low.y, high.x - low.x, high.y - low.y};
    if (found.count == 0 || found.bounds.intersection(screen_.viewport()).empty()) found.count = 0;
    return found;
}

std::optional<int> FaceView::draw(const Painter& painter, const Face& face) const {
    if (face.corners.size() < 3 || (face.cut && screen_.navigation().local_ground(*face.cut).y > beyond_focus))
        return {};
    Outline seen = outline(face.corners, face.upright);
    double area = 0;  // twice; positive from the front
    for (std::size_t i = 0; i < seen.count; ++i) {
        const engine::Vertex &a = seen.corners[i], &b = seen.corners[(i + 1) % seen.count];
        area += double(a.x) * b.y - double(b.x) * a.y;
    }
    if (!(area >= smallest)) return {};
    if (!face.order && !face.upright) {
        const double thin = see_through(screen_, stand(face), seen.bounds, screen_.navigation().focus);
        for (std::size_t i = 0; i < seen.count; ++i) {
            const double left = (seen.corners[i].depth - fades_to) / (fades_from - fades_to);
            const auto alpha = static_cast<std::uint32_t>(std::clamp(left, 0.0, 1.0) * thin * 255);
            seen.corners[i].color = alpha << 24 | 0xffffff;
        }
    }
    const int where = order(face);
    Painter pen = painter.at(where);
    if (face.order) pen = pen.filtered(engine::Filter::averaged);  // floors and backdrops reach far into the distance
    pen.polygon(face.texture, std::span(seen.corners).first(seen.count));
    return where;
}

void FaceView::draw_flat(Painter painter, const engine::TextureRef& texture,
                         std::span<const Face::Corner> corners) const {
    const Outline seen = outline(corners, false);
    painter.polygon(texture, std::span(seen.corners).first(seen.count));
}

}  // namespace game
