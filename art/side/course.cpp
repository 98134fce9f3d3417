/*
 * Lays out the circuit as a closed ring of nodes. glasswake draws a fine curve through fixed
 * places, measures it, then walks along it and drops nodes at even distances. The directions to
 * the side come from neighbouring nodes, so two nodes in a row must never coincide.
 */
#include "art/side/course.h"

#include "art/core/numbers.h"

namespace art::beside {
namespace {

// A soft line from b to c that comes from a and goes on to d. Its pace is the root of the distance, so it never loops.
Point between(Point a, Point b, Point c, Point d, double t) {
    // Neighbouring points must differ, or part divides by zero. t = 0 gives b and t = 1 gives c.
    const double ta = 0, tb = ta + std::sqrt((b - a).length()), tc = tb + std::sqrt((c - b).length()),
                 td = tc + std::sqrt((d - c).length()), at = mix(tb, tc, t);
    const auto part = [&](Point p, Point q, double from, double to) {
        return p + (q - p) * ((at - from) / (to - from));
    };
    const Point ab = part(a, b, ta, tb), bc = part(b, c, tb, tc), cd = part(c, d, tc, td);
    return part(part(ab, bc, ta, tc), part(bc, cd, tb, td), tb, tc);
}

double tenth(double v) { return whole(v * 10) / 10.0; }

}  // namespace

Point Course::right_of(int i) const {
    const Point way = node(i + 1) - node(i);
    const double l = way.length();
    return {way.z / l, -way.x / l};
}

Point Course::side_of(int i) const {
    const Point sum = right_of(i - 1) + right_of(i);
    // Stretches the sum so that a strip keeps its width through a bend: length 1 on a straight,
    // 1.41 at a right angle. The 0.5 stops it at 2, for turns beyond 120 degrees.
    return sum * (1 / std::max(0.5, dot(sum, right_of(i))));
}

double Course::length() const {
    double sum = 0;
    for (int i = 0; i < count(); i++) sum += (node(i + 1) - node(i)).length();
    return sum;
}

// Through a few places, with a node every five metres or so.
Course glasswake() {
    static const std::vector<Point> places{
        {144, 456}, {244, 456}, {366, 456}, {473, 455}, {512, 447}, {532, 422}, {534, 386}, {522, 344},
        {498, 310}, {498, 273}, {525, 242}, {542, 185}, {532, 120}, {490, 68},  {422, 46},  {364, 66},
        {339, 117}, {344, 171}, {349, 212}, {339, 239}, {315, 249}, {288, 246}, {268, 232}, {264, 203},
        {259, 149}, {244, 98},  {203, 56},  {137, 46},  {81, 66},   {51, 112},  {56, 161},  {90, 193},
        {98, 229},  {73, 261},  {41, 290},  {34, 337},  {41, 390},  {66, 434},  {102, 453}};
    constexpr int fine = 200, pattern = 36;  // stripes and trees repeat after so many nodes
    Course line, out;
    const std::size_t n = places.size();
    for (std::size_t i = 0; i < n; i++)
        for (int k = 0; k < fine; k++)
            line.nodes.push_back(between(places[(i + n - 1) % n], places[i], places[(i + 1) % n], places[(i + 2) % n],
                                         k / double{fine}));
    const double length = line.length();
    // A multiple of 36 lets the pattern close where the ring does: 2000 m would give 11 * 36 = 396
    // nodes, 5.05 m apart.
    const int count = whole(length / 5 / pattern) * pattern;
    double done = 0;
    for (int i = 0; i < line.count() && out.count() < count; i++) {
        const Point way = line.node(i + 1) - line.node(i);
        // Each distance is worked out afresh from the number of nodes so far, so no error adds up.
        // One fine piece may yield no node or several.
        for (double next; (next = length * out.count() / count) < done + way.length() && out.count() < count;) {
            const Point p = line.node(i) + way * ((next - done) / way.length());
            out.nodes.push_back({tenth(p.x), tenth(p.z)});
        }
        done += way.length();
    }
    out.start = 6;
    // count divides by 12, so the gaps are equal; the first checkpoint is the start itself.
    for (int k = 0; k < 12; k++) out.checkpoints.push_back((out.start + k * count / 12) % count);
    out.low = out.high = out.node(0);
    for (const Point p : out.nodes) {
        out.low = {std::min(out.low.x, std::floor(p.x) - 24), std::min(out.low.z, std::floor(p.z) - 24)};
        out.high = {std::max(out.high.x, std::ceil(p.x) + 24), std::max(out.high.z, std::ceil(p.z) + 24)};
    }
    return out;
}

}  // namespace art::beside
