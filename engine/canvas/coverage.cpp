/*
 * Turns a glyph's outline into grey pixels without sampling. `cover` finds the box of whole pixels
 * around the scaled outline, `walk` breaks each contour into straight edges, and `Accumulator`
 * notes for each edge how the coverage changes from pixel to pixel. Only when all contours are in
 * are the changes summed along each row, so contours running the other way cut holes.
 */
#include "engine/canvas/coverage.h"

namespace engine {
namespace {

// Each edge adds the signed area to its right to the pixels that it crosses; summed along a row they give the
// coverage exactly.
class Accumulator {
public:
    // Two columns more than the picture: an edge may lie on the right border, and the rest of its
    // height goes one pixel further.
    Accumulator(int width, int height) : stride_(width + 2), height_(height), sums_(std::size_t(stride_) * height) {}

    // Splits the edge at the pixel rows: from y 0.5 to 2.25 it gives heights 0.5, 1 and 0.25.
    // Level edges change nothing. Falling and rising edges count with opposite signs, so they
    // cancel to the right of the shape.
    void edge(Vec2 a, Vec2 b) {
        a.y = std::clamp(a.y, 0.0, double(height_)), b.y = std::clamp(b.y, 0.0, double(height_));
        if (a.y == b.y) return;
        double direction = a.y < b.y ? 1 : -1;
        if (a.y > b.y) std::swap(a, b);
        double slope = (b.x - a.x) / (b.y - a.y), x = a.x;
        for (int row = int(a.y); row < b.y; ++row) {
            double height = std::min(row + 1.0, b.y) - std::max(double(row), a.y);
            double next = x + slope * height;
            part_of_row(&sums_[std::size_t(row) * stride_], std::min(x, next), std::max(x, next), height * direction);
            x = next;
        }
    }

    // Has to be called from left to right for each row, starting at 0, because `sum_` carries on
    // from the pixel before. The sign depends only on the contour's direction and is dropped;
    // overlapping contours stop at full coverage.
    std::uint8_t coverage(int x, int y) {
        if (x == 0) sum_ = 0;
        sum_ += sums_[std::size_t(y) * stride_ + x];
        return std::uint8_t(std::min(std::abs(sum_), 1.0) * 255 + 0.5);
    }

private:
    // A piece of an edge between `left` and `right` that falls by `height` inside the row. What it covers grows from
    // pixel to pixel up to the whole height.
    void part_of_row(double* row, double left, double right, double height) {
        // An upright edge at 2.25 with height 1 adds 0.75 to pixel 2 and 0.25 to pixel 3, so the
        // sums run 0.75, 1. One that slants from 0 to 2 gives 0.25, 0.75, 1.
        left = std::clamp(left, 0.0, stride_ - 2.0), right = std::clamp(right, 0.0, stride_ - 2.0);
        int last = int(right);
        double covered = 0, passed = 0;
        for (int x = int(left); x <= last; ++x) {
            double from = std::max(left, double(x)), to = std::min(right, x + 1.0);
            double share = right > left ? (to - from) / (right - left) : 1;
            double now = height * (passed + share * (x + 1 - (from + to) / 2));
            row[x] += now - covered;
            covered = now, passed += share;
        }
        row[last + 1] += height - covered;
    }

    int stride_, height_;
    std::vector<double> sums_;
    double sum_ = 0;
};

// Calls edge(from, to) along a contour, curves in short straight pieces.
template <class Edge>
void walk(const std::vector<TrueType::Point>& contour, double sx, double sy, Edge edge) {
    std::size_t count = contour.size();
    if (count < 2) return;
    // Fonts count y upwards and pixels downwards. The index wraps round, as contours are closed.
    auto at = [&](std::size_t i) { return Vec2{contour[i % count].x * sx, -contour[i % count].y * sy}; };
    // Between two control points the curve passes their middle.
    std::size_t start = 0;
    while (start < count && !contour[start].on_curve) ++start;
    // Without any point on the curve, begin midway between the last and the first control point,
    // and let the loop go through all of them.
    Vec2 first = start < count ? at(start) : (at(0) + at(count - 1)) / 2, pen = first;
    if (start == count) start = count - 1;
    for (std::size_t i = start + 1; i <= start + count; ++i) {
        if (contour[i % count].on_curve) {
            edge(pen, at(i));
            pen = at(i);
            continue;
        }
        Vec2 control = at(i), end = contour[(i + 1) % count].on_curve ? at(i + 1) : (control + at(i + 1)) / 2;
        // How far the curve departs from even, straight motion. Twice its root in pieces keeps
        // them within a sixteenth of a pixel, up to the limit of 32: a bend of 4 takes 4 pieces, a
        // straight line one.
        double bend = (pen - control * 2 + end).length();
        int pieces = std::clamp(int(std::ceil(std::sqrt(bend) * 2)), 1, 32);
        Vec2 from = pen;
        for (int piece = 1; piece <= pieces; ++piece) {
            double t = double(piece) / pieces;
            Vec2 to = from * ((1 - t) * (1 - t)) + control * (2 * t * (1 - t)) + end * (t * t);
            edge(pen, to);
            pen = to;
        }
        // This point was the end of the curve and is already reached.
        if (contour[(i + 1) % count].on_curve) ++i;
    }
    edge(pen, first);
}

}  // namespace

// The box includes control points, beyond which no curve reaches. Without points it stays inside
// out and the result is empty.
Coverage cover(const TrueType::Outline& outline, double scale_x, double scale_y, int limit) {
    double left = 1e30, top = 1e30, right = -1e30, bottom = -1e30;
    for (const auto& contour : outline)
        for (const auto& point : contour) {
            left = std::min(left, point.x * scale_x), right = std::max(right, point.x * scale_x);
            top = std::min(top, -point.y * scale_y), bottom = std::max(bottom, -point.y * scale_y);
        }
    left = std::floor(left), top = std::floor(top), right = std::ceil(right), bottom = std::ceil(bottom);
    if (!(right > left && bottom > top && right - left <= limit && bottom - top <= limit)) return {};

    Coverage glyph{int(left), int(top), int(right - left), int(bottom - top), {}};
    Accumulator sums(glyph.width, glyph.height);
    for (const auto& contour : outline)
        walk(contour, scale_x, scale_y, [&](Vec2 a, Vec2 b) { sums.edge(a - Vec2{left, top}, b - Vec2{left, top}); });
    // Row by row from the left, as `coverage` requires.
    for (int y = 0; y < glyph.height; ++y)
        for (int x = 0; x < glyph.width; ++x) glyph.pixels.push_back(sums.coverage(x, y));
    return glyph;
}

}  // namespace engine
