/*
 * Builds an icon from parts stacked on one another. part() sets the colour, and the shapes that
 * follow only mark pixels in mask_, through fill(). The next part() or done() calls finish(),
 * which shades the marked pixels, lays them on paper_ and empties the mask. done() also draws the
 * line around the whole icon. Since painting waits until then, the order of parts decides what
 * covers what.
 */
#include "art/interface/pen.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace art {
namespace {

// The darkest tone of the same ramp, but navy around white and grey.
Paint line_around(Paint paint_inside) {
    const Ramp ramp = ramp_of(paint_inside);
    return ramp == cloth || ramp == stone ? paint(night, 0) : paint(ramp, 0);
}

}  // namespace

Pen& Pen::part(Ramp ramp, int tone) {
    // Has to come before the new values: it paints the previous part with the old ramp_, tone_ and
    // flags.
    finish();
    ramp_ = ramp, tone_ = tone;
    inked_ = shaded_ = adds_ = true;
    return *this;
}
// flat() and bare() are read when the part is finished, so they may stand before or after its
// shapes. cut() and join() act only on the shapes that follow them.
Pen& Pen::flat() { return shaded_ = false, *this; }
Pen& Pen::bare() { return inked_ = shaded_ = false, *this; }
// Takes pixels from the current part's mask only; parts already laid on the paper stay whole.
Pen& Pen::cut() { return adds_ = false, *this; }
Pen& Pen::join() { return adds_ = true, *this; }

// Rounds the distance from the middle, halves away from it, so that mirrored coordinates stay
// mirrored. At size 24, 3 is -7.5 from the middle and gives 4, while 13 is +7.5 and gives 20: both
// 4 from their side.
int Pen::snap(double v) const {
    const double off = (v - 8) * size_ / 16;
    return size_ / 2 + static_cast<int>(off < 0 ? -std::floor(-off + 0.5) : std::floor(off + 0.5));
}
// The 0.01 keeps a product that falls just short of a whole number from losing a pixel. Width 1 at
// size 24 is 1.5 and becomes 1.
int Pen::stroke(double width) const { return std::max(1, static_cast<int>(width * size_ / 16 + 0.01)); }
// An odd width needs its axis in the middle of a pixel, an even one between two. At size 24, 5
// with width 3 gives 7.5 and covers pixels 6 to 8.
double Pen::centre(double v, int width) const {
    return width % 2 ? std::floor(v * size_ / 16) + 0.5 : std::floor(v * size_ / 16 + 0.5);
}

// Tests the middle of each pixel. Pixels outside the shape keep their mark, so shapes of one part
// unite, or are cut out in the order of the calls.
template <class Inside>
Pen& Pen::fill(Inside inside) {
    for (int y = 0; y < size_; y++)
        for (int x = 0; x < size_; x++)
            if (inside(x + 0.5, y + 0.5)) mask_.at(x, y) = adds_;
    return *this;
}

Pen& Pen::box(double left, double top, double right, double bottom, int corner) {
    const int a = snap(left), b = snap(top), c = snap(right), d = snap(bottom);
    return fill([=](double x, double y) {
        const double u = std::min(x - a, c - x), v = std::min(y - b, d - y);
        // corner counts pixels and doesn't grow with the size: 1 takes one pixel off each corner,
        // 2 takes three.
        return u > 0 && v > 0 && u + v > corner;
    });
}

Pen& Pen::oval(double left, double top, double right, double bottom) {
    const double a = snap(left), b = snap(top), rx = (snap(right) - a) / 2, ry = (snap(bottom) - b) / 2;
    return fill([=](double x, double y) {
        const double u = (x - a - rx) / rx, v = (y - b - ry) / ry;
        return u * u + v * v < 1;
    });
}

Pen& Pen::poly(Points corners) {
    for (Point& p : corners) p = {static_cast<double>(snap(p.x)), static_cast<double>(snap(p.y))};
    return fill([&corners](double x, double y) {
        bool in = false;
        for (std::size_t i = 0, j = corners.size() - 1; i < corners.size(); j = i++) {
            const Point a = corners[i], b = corners[j];
            // Counts the edges to the right of the point; an odd number means inside. Comparing >
            // on both ends counts a shared corner once and skips level edges, which would divide
            // by zero.
            if ((a.y > y) != (b.y > y) && x < a.x + (y - a.y) * (b.x - a.x) / (b.y - a.y)) in = !in;
        }
        return in;
    });
}

Pen& Pen::line(Points points, double width) {
    const int w = stroke(width);
    for (Point& p : points) p = {centre(p.x, w), centre(p.y, w)};
    return fill([&points, w](double x, double y) {
        for (std::size_t i = 0; i + 1 < points.size(); i++) {
            const Point a = points[i], d = {points[i + 1].x - a.x, points[i + 1].y - a.y};
            // The minimum lets a segment between two equal points through without a division by
            // zero; it draws a dot.
            const double length = std::max(1e-9, d.x * d.x + d.y * d.y);
            const double t = std::clamp(((x - a.x) * d.x + (y - a.y) * d.y) / length, 0.0, 1.0);
            const double u = std::fabs(x - a.x - d.x * t), v = std::fabs(y - a.y - d.y * t);
            const bool straight = d.x == 0 || d.y == 0;
            // Level and upright segments get square ends, half a width beyond their points;
            // slanted ones get round ends.
            if (straight ? std::max(u, v) < w / 2.0 : u * u + v * v < w * w / 4.0 + 0.01) return true;
        }
        return false;
    });
}

Pen& Pen::ring(double x, double y, double radius, double width, double dx, double dy) {
    const int w = stroke(width);
    // The outer radius settles on whole pixels and the width grows inward. At size 24, radius 5
    // gives 8, and a width of 2 is 3 pixels, so the ring lies between 5 and 8.
    const double x0 = snap(x), y0 = snap(y), far = snap(8 + radius) - size_ / 2.0;
    return fill([=](double px, double py) {
        const double u = px - x0, v = py - y0, d = u * u + v * v;
        // (dx, dy) isn't normalised: length 1 leaves about 49 degrees on either side, length 0.8
        // only about 34.
        const bool open = (dx == 0 && dy == 0) || u * dx + v * dy > std::sqrt(d) * 0.66;
        return open && d < far * far && d > (far - w) * (far - w);
    });
}

// Lays the finished part on what is there.
void Pen::finish() {
    // The depth of the dark edge: 1 pixel at sizes 16 and 24, 2 at 32. The light edge is tested
    // one pixel away at every size.
    const int deep = size_ / 16;
    const auto in = [this](int x, int y) { return mask_.get(x, y) != 0; };
    for (int y = 0; y < size_; y++)
        for (int x = 0; x < size_; x++) {
            if (in(x, y)) {
                int tone = tone_;
                // Only where the part is thick enough for edges.
                const bool thick = in(x - deep, y - deep) || in(x + deep, y + deep);
                // Both edges ask for ink deep + 1 away on the other side. At size 16 the part must
                // therefore run three pixels along the diagonal, and a level line two pixels wide
                // keeps one tone.
                if (shaded_ && thick && !in(x + deep, y + deep) && in(x - deep - 1, y - deep - 1))
                    tone--;
                else if (shaded_ && thick && !in(x - 1, y - 1) && in(x + deep + 1, y + deep + 1))
                    tone++;
                paper_.at(x, y) = paint(ramp_, tone);
            } else if (inked_ && paper_.at(x, y) != clear &&
                       (in(x - 1, y) || in(x + 1, y) || in(x, y - 1) || in(x, y + 1))) {
                // Only over parts laid earlier. Where the paper is still clear, the line is left
                // to done(), since a later part may yet cover the place.
                paper_.at(x, y) = line_around(paint(ramp_, tone_));
            }
        }
    // An empty mask makes a further finish() change nothing.
    mask_ = Grid<char>(size_, size_);
}

Grid<Paint> Pen::done() {
    finish();
    // Lines go into a copy while paper_ is tested; otherwise each new line pixel would count as
    // painted and get a line of its own.
    Grid<Paint> out = paper_;
    for (int y = 0; y < size_; y++)
        for (int x = 0; x < size_; x++) {
            if (paper_.at(x, y) != clear) continue;
            // The first painted neighbour gives the colour: below, then right, left and above. An
            // icon that reaches the border has no room for a line there.
            for (auto [dx, dy] : {std::pair{0, 1}, {1, 0}, {-1, 0}, {0, -1}})
                if (paper_.holds(x + dx, y + dy) && paper_.at(x + dx, y + dy) != clear) {
                    out.at(x, y) = line_around(paper_.at(x + dx, y + dy));
                    break;
                }
        }
    return out;
}

}  // namespace art
