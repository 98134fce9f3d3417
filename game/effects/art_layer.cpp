#include "game/effects/art_layer.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Color;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr double near_inset = 0.02;  // metres

// Where the way from one point to the other passes the camera, each so far beyond its near plane.
Vec3 passing(Vec3 from, double beyond, Vec3 to, double to_beyond) {
    return from + (to - from) * (beyond / (beyond - to_beyond));
}

Vec2 across(Vec2 way) {
    const double length = way.length();
    return length < 1e-6 ? Vec2() : Vec2(-way.y, way.x) / length;
}

double turn(Vec2 a, Vec2 b, Vec2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

bool is_convex(std::span<const Vec2> polygon) {
    bool left = false, right = false;
    for (std::size_t i = 0, count = polygon.size(); i < count; ++i) {
        const double turned = turn(polygon[i], polygon[(i + 1) % count], polygon[(i + 2) % count]);
        left = left || turned < 0;
        right = right || turned > 0;
    }
    return !(left && right);
}

// Of four corners. Those of five were cut from something sound.
bool sides_cross(std::span<const Vec2> p) {
    const auto cross = [](Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
        return turn(a, b, c) * turn(a, b, d) < 0 && turn(c, d, a) * turn(c, d, b) < 0;
    };
    return p.size() == 4 && (cross(p[0], p[1], p[2], p[3]) || cross(p[1], p[2], p[3], p[0]));
}

std::vector<Vec2> hull_of(std::span<const Vec2> polygon) {
    std::vector<Vec2> points(polygon.begin(), polygon.end()), hull;
    std::sort(points.begin(), points.end(), [](Vec2 a, Vec2 b) { return std::tie(a.x, a.y) < std::tie(b.x, b.y); });
    const auto add = [&hull](Vec2 point, std::size_t kept) {
        while (hull.size() > kept && turn(hull[hull.size() - 2], hull.back(), point) <= 0) hull.pop_back();
        hull.push_back(point);
    };
    for (const Vec2 point : points) add(point, 1);  // along one side, and back along the other
    const std::size_t half = hull.size();
    for (std::size_t i = points.size() - 1; i-- > 0;) add(points[i], half);
    hull.pop_back();  // the first once more
    return hull;
}

}  // namespace

void ArtLayer::begin(const engine::Painter& painter, const Moment& now, int step) {
    outer_ = painter;
    ink_.reset();
    now_ = &now;
    step_ = step;
    pixel_ = now.screen.ground_pixel();
}

engine::Painter& ArtLayer::ink() {
    if (ink_) return *ink_;
    const engine::Rect& view = now_->screen.viewport();
    const int width = static_cast<int>(std::ceil(view.width / pixel_)),
              height = static_cast<int>(std::ceil(view.height / pixel_));
    if (!target_ || target_->width() != width || target_->height() != height)
        target_ = std::make_shared<engine::Target>(std::max(1, width), std::max(1, height));
    ink_ = outer_->into(target_);
    low_ = {view.width, view.height};
    high_ = {};
    return *ink_;
}

void ArtLayer::reach(Vec2 point, double around) {
    low_ = {std::min(low_.x, point.x - around), std::min(low_.y, point.y - around)};
    high_ = {std::max(high_.x, point.x + around), std::max(high_.y, point.y + around)};
}

void ArtLayer::end() {
    if (!ink_) return;
    const double left = std::max(0.0, std::floor(low_.x)), top = std::max(0.0, std::floor(low_.y)),
                 right = std::min<double>(target_->width(), std::ceil(high_.x)),
                 bottom = std::min<double>(target_->height(), std::ceil(high_.y));
    if (left >= right || top >= bottom) return;
    const engine::Rect used{left, top, right - left, bottom - top};
    const Vec2 corner = now_->screen.viewport().position() + used.position() * pixel_;
    outer_->region(target_, used, {corner.x, corner.y, used.width * pixel_, used.height * pixel_});
}

double ArtLayer::height_of(Vec3 point) const { return manner_.from_floor ? now_->place.height(point) : point.y; }

double ArtLayer::beyond_near(Vec3 point) const {
    const HorizonCamera& camera = now_->view().camera();
    const double nearer = std::sin(camera.bake.pitch) * height_of(point);  // than the ground below it
    return now_->view().depth(now_->place.local(point)) - nearer - camera.near - near_inset;
}

bool ArtLayer::shows(Vec3 point) const { return !manner_.cuts || beyond_near(point) > 0; }

Vec2 ArtLayer::at(Vec3 point) const {
    const Vec2 pixel = now_->screen.screen_pixel(now_->place.local(point), height_of(point));
    return (pixel - now_->screen.viewport().position()) / pixel_;
}

Vec2 ArtLayer::snapped(Vec2 point) const {
    return {std::floor(point.x / step_ + 0.5) * step_, std::floor(point.y / step_ + 0.5) * step_};
}

void ArtLayer::quad(std::array<Vec3, 4> corners, Color color) {
    std::array<Vec3, 5> kept;
    std::size_t count = 0;
    const auto ahead = [this](Vec3 point) { return manner_.cuts ? beyond_near(point) : 0; };
    Vec3 previous = corners.back();
    double before = ahead(previous);
    for (const Vec3& corner : corners) {
        const double here = ahead(corner);
        if ((before >= 0) != (here >= 0) && count < kept.size())
            kept[count++] = passing(previous, before, corner, here);
        if (here >= 0 && count < kept.size()) kept[count++] = corner;
        previous = corner, before = here;
    }
    if (count < 3) return;
    std::array<Vec2, 5> flat;
    for (std::size_t i = 0; i < count; ++i) {
        flat[i] = snapped(at(kept[i]));
        if (!std::isfinite(flat[i].x) || !std::isfinite(flat[i].y)) return;
    }
    engine::Painter pen = ink().tinted(color);
    fill(pen, std::span(flat).first(count));
}

void ArtLayer::fill(engine::Painter& pen, std::span<const Vec2> polygon) {
    using Crossed = Manner::Crossed;
    std::vector<Vec2> hull;
    if (manner_.crossed == Crossed::as_hull && !is_convex(polygon)) polygon = hull = hull_of(polygon);
    if (polygon.size() < 3 || (manner_.crossed == Crossed::dropped && sides_cross(polygon))) return;
    for (const Vec2 corner : polygon) reach(corner);
    const auto vertex = [&](std::size_t i) {
        const Vec2 corner = polygon[std::min(i, polygon.size() - 1)];
        return engine::Vertex{.x = float(corner.x), .y = float(corner.y)};
    };
    pen.quad(nullptr, {vertex(0), vertex(1), vertex(2), vertex(3)});
    if (polygon.size() == 5) pen.quad(nullptr, {vertex(0), vertex(3), vertex(4), vertex(4)});
}

void ArtLayer::project(std::span<const Vec3> points) {
    flat_.clear();
    for (const Vec3& point : points) flat_.push_back({at(point), shows(point)});
}

void ArtLayer::band(std::span<const Vec3> pairs, Color color) {
    project(pairs);
    engine::Painter pen = ink().tinted(color);
    for (std::size_t i = 3; i < pairs.size(); i += 2) {
        const std::array<std::size_t, 4> corners{i - 3, i - 1, i, i - 2};
        if (!std::all_of(corners.begin(), corners.end(), [&](std::size_t c) { return flat_[c].shows; })) {
            quad({pairs[corners[0]], pairs[corners[1]], pairs[corners[2]], pairs[corners[3]]}, color);
            continue;
        }
        std::array<Vec2, 4> flat;
        for (std::size_t c = 0; c < 4; ++c) flat[c] = snapped(flat_[corners[c]].at);
        fill(pen, flat);
    }
}

// One strip whose joints meet, so that nothing translucent overlaps. Where it passes the camera it ends.
void ArtLayer::edge(std::span<const Vec3> points, double width, Color color, bool closed) {
    const std::size_t count = points.size();
    if (count < 2) return;
    project(points);
    const auto towards = [&](std::size_t seen, std::size_t other) {
        if (flat_[other].shows) return flat_[other].at;
        const Vec3 from = points[seen], to = points[other];
        return at(passing(from, beyond_near(from), to, beyond_near(to)));
    };
    const auto out = [&](std::size_t i) {  // half the width across the line, at a point
        const Vec2 here = flat_[i].at, before = closed || i > 0 ? towards(i, (i + count - 1) % count) : here,
                   after = closed || i + 1 < count ? towards(i, (i + 1) % count) : here;
        const Vec2 sum = across(here - before) + across(after - here);
        const double length = sum.length();
        return length < 0.7 ? across(after - here) * (width / 2) : sum * (width / (length * length));
    };
    engine::Painter pen = ink().tinted(color);
    for (std::size_t i = 0; i + (closed ? 0 : 1) < count; ++i) {
        const std::size_t next = (i + 1) % count;
        const bool begins = flat_[i].shows, ends = flat_[next].shows;
        if (!begins && !ends) continue;
        const Vec2 a = begins ? flat_[i].at : towards(next, i), b = ends ? flat_[next].at : towards(i, next),
                   cut = across(b - a) * (width / 2), from = begins ? out(i) : cut, to = ends ? out(next) : cut;
        reach(a, width + 1), reach(b, width + 1);
        const auto vertex = [](Vec2 p) { return engine::Vertex{.x = float(p.x), .y = float(p.y)}; };
        pen.quad(nullptr, {vertex(a - from), vertex(b - to), vertex(b + to), vertex(a + from)});
    }
}

void ArtLayer::box(double x, double y, double width, double height, Color color) {
    ink().rect({std::round(x), std::round(y), width, height}, color);
    reach({x, y}), reach({x + width, y + height});
}

void ArtLayer::line(Vec2 from, Vec2 to, double width, Color color) {
    ink().line(from, to, color, width);
    reach(from, width + 1), reach(to, width + 1);
}

}  // namespace game
