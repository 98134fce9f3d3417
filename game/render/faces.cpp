#include "game/render/faces.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr double nearest_seen = 0.1;  // metres from the eye: a wall beside it reaches out of the picture
constexpr double beyond_focus = 0.5;  // metres towards the viewer from which a wall is in the way
constexpr double smallest = 0.5;      // pixels: twice the area of what can be seen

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

Face::Corner between(const Face::Corner& a, const Face::Corner& b, double part) {
    return {a.at + (b.at - a.at) * part, a.uv + (b.uv - a.uv) * part};
}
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

int standing_order(const Navigation& view, Vec2 ground, double foot) {
    constexpr int farthest = 101, nearest = 3900;
    constexpr double orders_per_meter = 16;
    return std::clamp(view.depth_order(ground) + static_cast<int>(std::round(foot * orders_per_meter)), farthest,
                      nearest);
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

// Where it stands: its middle, or of a front outdoors the end that is farther away. Nobody is behind a house and beside
// it at once.
Vec2 FaceView::stand(const Face& face) const {
    const auto ground = [](const Face::Corner& corner) { return Vec2{corner.at.x, corner.at.z}; };
    if (face.upright)
        return ground(std::ranges::min(face.corners, {}, [&](const Face::Corner& corner) {
            return screen_.navigation().local_ground(ground(corner)).y;
        }));
    Vec2 middle;
    for (const Face::Corner& corner : face.corners) middle += ground(corner) / static_cast<double>(face.corners.size());
    return middle;
}

int FaceView::order(const Face& face) const {
    if (face.order) return *face.order;
    double foot = face.corners.front().at.y;
    for (const Face::Corner& corner : face.corners) foot = std::min(foot, corner.at.y);
    return standing_order(screen_.navigation(), stand(face), foot);
}

void FaceView::draw(const engine::Painter& painter, const Face& face) const {
    if (face.corners.size() < 3 || (face.cut && screen_.navigation().local_ground(*face.cut).y > beyond_focus)) return;
    SeenPolygon seen;
    const Vec2 focus = screen_.navigation().focus;
    for (const Face::Corner& corner : face.corners) {
        const double x = corner.at.x - focus.x, z = corner.at.z - focus.y;
        const Vec3 at{cosine_ * x - sine_ * z, corner.at.y, sine_ * x + cosine_ * z};
        seen.push_back({at, corner.uv, focal_ - along_ * at.z - (face.upright ? 0 : down_ * at.y)});
    }
    clip(seen, [](const Seen& corner) { return corner.depth - nearest_seen; });
    if (seen.size() < 3) return;

    std::array<engine::Vertex, Face::most_corners + 1> corners;
    Vec2 low{1e30, 1e30}, high{-1e30, -1e30};
    double area = 0;  // twice; positive from the front
    for (std::size_t i = 0; i < seen.size(); ++i) {
        const Seen& corner = seen[i];
        const Vec2 pixel =
            anchor_ + Vec2{corner.at.x, down_ * corner.at.z - along_ * corner.at.y} * (lens_ / corner.depth);
        low = {std::min(low.x, pixel.x), std::min(low.y, pixel.y)};
        high = {std::max(high.x, pixel.x), std::max(high.y, pixel.y)};
        corners[i] = {.x = float(pixel.x),
                      .y = float(pixel.y),
                      .u = float(corner.uv.x),
                      .v = float(corner.uv.y),
                      .depth = float(corner.depth)};
    }
    for (std::size_t i = 0; i < seen.size(); ++i) {
        const engine::Vertex &a = corners[i], &b = corners[(i + 1) % seen.size()];
        area += double(a.x) * b.y - double(b.x) * a.y;
    }
    const Rect& view = screen_.viewport();
    const bool outside = high.x <= view.x || high.y <= view.y || low.x >= view.right() || low.y >= view.bottom();
    if (outside || !(area >= smallest)) return;
    painter.at(order(face)).tinted(face.light).polygon(face.texture, std::span(corners).first(seen.size()));
}

// ---- Many of them

void Faces::draw(const engine::Painter& painter, const ScreenMapping& screen, engine::Color light) {
    picture_.draw(painter, screen, light, [&](const engine::Painter& pen) {
        const FaceView camera(screen);
        for (const Face& face : faces_) camera.draw(pen, face);
    });
}

}  // namespace game
