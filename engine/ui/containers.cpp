/*
 * Works out how much room a set of children needs and then gives each child its rectangle. The
 * measuring methods and arrange() of a class go through the same helpers, so what was promised
 * while measuring is what gets laid out. Widths are settled before heights throughout, because a
 * child's least height depends on its width. A room of 0 passed to a helper asks for bare needs,
 * while arrange() passes the real size and lets shares take effect.
 */
#include "engine/ui/containers.h"

#include <numeric>

namespace engine {
namespace {

// Gaps stand only between lengths. The size becomes a double before 1 is taken off, so an empty
// list gives 0 instead of wrapping round.
double sum(const std::vector<double>& lengths, double gap) {
    return std::accumulate(lengths.begin(), lengths.end(), gap * std::max<double>(0, double(lengths.size()) - 1));
}

// Free room goes to those with shares, in proportion, and nobody gets less than it needs.
void share_out(std::vector<double>& lengths, std::vector<double> shares, double room) {
    // Each pass starts again from the whole room. One whose portion is below its need loses its
    // share and counts as fixed in the next pass, so the loop ends after finitely many. With needs
    // 50 and 10, equal shares and room 80, both would get 40; the first stays at 50, then the
    // second gets the remaining 30. Where the needs exceed the room they are kept, and the sum is
    // larger than the room.
    for (bool settled = false; !settled;) {
        settled = true;
        double free = room, total = 0;
        for (std::size_t i = 0; i < lengths.size(); ++i) shares[i] > 0 ? total += shares[i] : free -= lengths[i];
        for (std::size_t i = 0; i < lengths.size(); ++i)
            if (shares[i] > 0 && free * shares[i] / total < lengths[i]) shares[i] = 0, settled = false;
        if (!settled) continue;
        for (std::size_t i = 0; i < lengths.size(); ++i)
            if (shares[i] > 0) lengths[i] = free * shares[i] / total;
    }
}

}  // namespace

// Box

void Box::set_axis(Axis axis) {
    // An unchanged axis returns early, which keeps the measured sizes here and in the ancestors.
    if (axis == axis_) return;
    axis_ = axis;
    remeasure();
}

// Lengths run along the axis. With the length in `room` at 0 no share can win, and the result is
// the least lengths.
std::vector<double> Box::lengths(const std::vector<Control*>& cells, Vec2 room) const {
    std::vector<double> lengths, shares;
    for (const Control* cell : cells) {
        lengths.push_back(axis_ == Axis::across ? cell->least_width() : cell->least_height(room.x));
        shares.push_back(axis_ == Axis::across ? cell->shares().x : cell->shares().y);
    }
    const double length = axis_ == Axis::across ? room.x : room.y;
    // Gaps come off before sharing, otherwise expanding children would push the last one out by
    // their sum.
    share_out(lengths, std::move(shares), length - gap() * std::max<double>(0, double(cells.size()) - 1));
    return lengths;
}

// Across, widths add up with gaps; along, the widest child decides. The test for empty guards the
// unsigned `size() - 1`.
double Box::measure_width() const {
    double width = 0;
    const auto all = cells();
    for (const Control* cell : all)
        width = axis_ == Axis::across ? width + cell->least_width() : std::max(width, cell->least_width());
    return axis_ == Axis::across && !all.empty() ? width + gap() * double(all.size() - 1) : width;
}

double Box::measure_height(double width) const {
    const auto all = cells();
    if (axis_ == Axis::along) return sum(lengths(all, {width, 0}), gap());
    // Side by side, each height has to be asked at the width the child will really get, so the
    // width is shared out first.
    const auto widths = lengths(all, {width, 0});
    double height = 0;
    for (std::size_t i = 0; i < all.size(); ++i) height = std::max(height, all[i]->least_height(widths[i]));
    return height;
}

void Box::arrange() {
    const auto all = cells();
    const auto parts = lengths(all, size());
    // This is about 0 once a child expands, so packing shows only when none does. It is negative
    // when the children need more than the box has; packed to the end they then stick out at the
    // start.
    const double free = (axis_ == Axis::across ? size().x : size().y) - sum(parts, gap());
    double at = packing_ == Align::center ? std::round(free / 2) : packing_ == Align::end ? free : 0;
    for (std::size_t i = 0; i < all.size(); ++i) {
        // Both edges are rounded, not the length, while `at` stays exact so that errors don't add
        // up. Three parts of 33.33 in 100 without gaps get the edges 0, 33, 67 and 100, hence
        // lengths of 33, 34 and 33.
        const double from = std::round(at), length = std::round(at + parts[i]) - from;  // no gaps of half a pixel
        give_within(*all[i], axis_ == Axis::across ? Rect{from, 0, length, size().y} : Rect{0, from, size().x, length});
        at += parts[i] + gap();
    }
}

// Flow

double Flow::flow(double width, const std::function<void(Control&, const Rect&)>& visit) const {
    const auto all = cells();
    const double gap = gap_ ? *gap_ : look(&Look::gap);
    double top = 0;
    // Cells from `first` up to `next` make one line. The inner loop finds how many fit and the
    // line's height; only then can they be visited, since all of them get that full height.
    for (std::size_t first = 0, next = 0; first < all.size(); first = next) {
        double used = 0, height = 0;
        for (; next < all.size(); ++next) {
            // A cell wider than the flow is cut to its width and measured at that, so it gets a
            // line to itself.
            const double wish = std::min(width, all[next]->least_width());
            // The first cell of a line is always taken, or `next` would never move on. With width
            // 100 and gap 10, cells of 40 and 50 fill a line exactly, and one of 30 starts the
            // next.
            if (next > first && used + gap + wish > width) break;
            used += wish + (next > first ? gap : 0);
            height = std::max(height, all[next]->least_height(wish));
        }
        double left = 0;
        for (std::size_t i = first; i < next; ++i) {
            const double wish = std::min(width, all[i]->least_width());
            visit(*all[i], {left, top, wish, height});
            left += wish + gap;
        }
        top += height + gap;
    }
    // Each line added a gap below it, so the last is taken off again; without cells that would be
    // negative.
    return std::max(0.0, top - gap);
}

double Flow::measure_width() const {
    double width = 0;
    for (const Control* cell : cells()) width = std::max(width, cell->least_width());
    return width;
}
// The same walk as in arrange(), with a visitor that does nothing, so both break lines at the same
// places.
double Flow::measure_height(double width) const {
    return flow(width, [](Control&, const Rect&) {});
}
void Flow::arrange() {
    flow(size().x, [](Control& cell, const Rect& place) { give_within(cell, place); });
}

// Grid

std::vector<double> Grid::columns(double width) const {
    // At least one column remains even without cells, because rows() divides by the number of
    // columns. `columns_` must be 1 or more for the clamp to be valid.
    const int all = static_cast<int>(cells().size()), most = std::clamp(all, 1, columns_);  // none that stays empty
    // A folding grid drops one column at a time until the least widths and gaps fit, or one is
    // left. Asked with width 0 it goes down to one column if the cells need any width, so that is
    // its least width.
    int count = most;
    while (folds_ && count > 1 && sum(columns(count, 0), gap().x) > width) --count;
    if (count < most) {  // no more rows than that needs, and all as long as one another
        // Both divisions round up. If 7 cells were to have 6 columns but only 5 fit, they need 2
        // rows, and 2 rows need only 4 columns: 4 and 3 cells instead of 5 and 2.
        const int rows = std::max(1, (all + count - 1) / count);
        count = std::clamp((all + rows - 1) / rows, 1, count);
    }
    return columns(count, width);
}

std::vector<double> Grid::columns(int count, double width) const {
    // A single column takes the width as it is, even if no cell expands or one needs more. Width 0
    // asks for the least width and has to be measured below.
    if (count == 1 && width > 0) return {width};  // as in a column
    std::vector<double> lengths(static_cast<std::size_t>(count)), shares(lengths.size());
    const auto all = cells();
    for (std::size_t i = 0; i < all.size(); ++i) {
        const std::size_t column = i % lengths.size();
        lengths[column] = std::max(lengths[column], all[i]->least_width());
        // The largest share in a column counts, not the sum, so more cells don't give it more
        // weight.
        shares[column] = std::max(shares[column], all[i]->shares().x);
    }
    share_out(lengths, std::move(shares), width - gap().x * (count - 1));
    return lengths;
}

std::vector<double> Grid::rows(const std::vector<double>& widths, double height) const {
    const auto all = cells();
    // Rounded up for a last row that isn't full: 7 cells in 3 columns make 3 rows.
    std::vector<double> lengths((all.size() + widths.size() - 1) / widths.size()), shares(lengths.size());
    for (std::size_t i = 0; i < all.size(); ++i) {
        const std::size_t row = i / widths.size();
        lengths[row] = std::max(lengths[row], all[i]->least_height(widths[i % widths.size()]));
        shares[row] = std::max(shares[row], all[i]->shares().y);
    }
    share_out(lengths, std::move(shares), height - gap().y * (double(lengths.size()) - 1));
    return lengths;
}

double Grid::measure_width() const { return sum(columns(0), gap().x); }
double Grid::measure_height(double width) const { return sum(rows(columns(width), 0), gap().y); }

void Grid::arrange() {
    // The heights are computed from the widths declared just before them, so this order matters.
    const auto widths = columns(size().x), heights = rows(widths, size().y);
    const auto all = cells();
    Vec2 at;
    for (std::size_t i = 0; i < all.size(); ++i) {
        const std::size_t column = i % widths.size(), row = i / widths.size();
        // Positions are rounded here, while `at` and the sizes stay exact.
        give_within(*all[i], {std::round(at.x), std::round(at.y), widths[column], heights[row]});
        at = column + 1 < widths.size() ? Vec2{at.x + widths[column] + gap().x, at.y}
                                        : Vec2{0, at.y + heights[row] + gap().y};
    }
}

// Margin

void Margin::set_margins(Insets margins) {
    if (margins == margins_) return;
    margins_ = margins;
    remeasure();
}

// inner_margins() is virtual: a Panel answers with its style's margins, and `margins_` has no
// effect there.
double Margin::measure_width() const {
    double width = 0;
    for (const Control* cell : cells()) width = std::max(width, cell->least_width());
    const Insets around = inner_margins();
    return width + around.left + around.right;
}

// `width` includes the margins, so the cells are measured at what is left between them.
double Margin::measure_height(double width) const {
    const Insets around = inner_margins();
    double height = 0;
    for (const Control* cell : cells())
        height = std::max(height, cell->least_height(width - around.left - around.right));
    return height + around.top + around.bottom;
}

void Margin::arrange() {
    const Insets around = inner_margins();
    // Margins larger than the control leave an inside of size 0, never a negative one.
    const Rect inside{around.left, around.top, std::max(0.0, size().x - around.left - around.right),
                      std::max(0.0, size().y - around.top - around.bottom)};
    for (Control* cell : cells()) give_within(*cell, inside);
}

void Panel::draw(const Painter& painter) const { look(&Look::panel).draw(painter, {0, 0, size().x, size().y}); }

}  // namespace engine
