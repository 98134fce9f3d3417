// What a careful hand does after the render.
#include <array>

#include "art/core/render.h"

namespace art {
namespace {

// Below, right, left, above. The order matters: inked() tells the sunny side by it, calm_edge()
// takes number 3 as the pixel above, and ties go to the earlier one.
std::array<Pixel, 4> around(const Sprite& s, int x, int y) {
    return {s.get(x, y + 1), s.get(x + 1, y), s.get(x - 1, y), s.get(x, y - 1)};
}

Paint shaded(Paint p) { return paint(ramp_of(p), std::max(0, tone_of(p) - (ramp_of(p) == skin ? 1 : 2))); }

int solid_among(const std::array<Pixel, 4>& near) {
    return near[0].solid() + near[1].solid() + near[2].solid() + near[3].solid();
}

// Reads only `in` and writes only `s`, so the result does not depend on the order of the scan.
void calm_edge(Sprite& s, const Sprite& in) {
    for (int y = 0; y < s.height; y++)
        for (int x = 0; x < s.width; x++) {
            // A quick way out: an empty pixel with nothing on its left cannot have four solid
            // neighbours.
            if (!in.at(x, y).solid() && !in.get(x - 1, y).solid()) continue;
            const auto near = around(in, x, y);
            if (!in.at(x, y).solid() && solid_among(near) == 4) s.at(x, y) = near[3];
            if (in.at(x, y).solid() && solid_among(near) <= 1) s.at(x, y) = {};
        }
}

void calm_tones(Sprite& s, const Sprite& in) {
    for (int y = 0; y < s.height; y++)
        for (int x = 0; x < s.width; x++) {
            const Pixel p = in.at(x, y);
            if (!p.solid() || in.get(x - 1, y).paint == p.paint) continue;
            const auto near = around(in, x, y);
            if (std::any_of(near.begin(), near.end(), [&](Pixel q) { return q.paint == p.paint; })) continue;
            for (const Pixel q : near) {
                // A neighbour's paint wins with two votes from pixels of p's own part, so a tone
                // does not leak in from another part. Only the paint changes; part and depth stay.
                const auto votes = std::count_if(near.begin(), near.end(),
                                                 [&](Pixel r) { return r.paint == q.paint && r.part == p.part; });
                if (votes < 2 || !q.solid()) continue;
                s.at(x, y).paint = q.paint;
                break;
            }
        }
}

}  // namespace

void calm(Sprite& sprite) {
    Sprite before;
    // Each pass works from a fresh copy, because taking away one pixel can leave the next one
    // alone. Edges come before tones, so that tones are judged on the calmed shape.
    for (int pass = 0; pass < 2; pass++) calm_edge(sprite, before = sprite);
    for (int pass = 0; pass < 2; pass++) calm_tones(sprite, before = sprite);
}

void settle(Sprite& s, int rank) {
    // Adding 32768 keeps the division on positive numbers, so it rounds down everywhere. Depth 100
    // with rank 3: 32868 / 48 is 684, back to 64, plus 3 is 67.
    for (Pixel& p : s.cells)
        if (p.solid()) p.depth = static_cast<std::int16_t>((p.depth + 32768) / depth_step * depth_step - 32768 + rank);
    bool lifted = true;
    auto lift = [&](int x, int y, int dx, int dy) {
        Pixel& p = s.at(x, y);
        const Pixel q = s.get(x + dx, y + dy);
        if (!p.solid() || !q.solid() || q.part != p.part || q.depth - p.depth <= depth_step) return;
        // Lifts by whole steps in effect, since both depths carry the same rank; the rank
        // survives.
        p.depth = static_cast<std::int16_t>(q.depth - depth_step);
        lifted = true;
    };
    // Lifting only raises, and never above the nearest pixel, so this ends. The first sweep
    // carries lifts right and down, the second left and up.
    while (lifted) {
        lifted = false;
        for (int y = 0; y < s.height; y++)
            for (int x = 0; x < s.width; x++) lift(x, y, -1, 0), lift(x, y, 0, -1);
        for (int y = s.height - 1; y >= 0; y--)
            for (int x = s.width - 1; x >= 0; x--) lift(x, y, 1, 0), lift(x, y, 0, 1);
    }
}

// Only the overlap of both sprites is visited. Empty pixels hold the lowest depth and so never
// win; on equal depth `to` keeps its pixel.
void merge(Sprite& to, const Sprite& from) {
    const int dx = to.foot_x - from.foot_x, dy = to.foot_y - from.foot_y;
    for (int y = std::max(0, -dy); y < std::min(from.height, to.height - dy); y++)
        for (int x = std::max(0, -dx); x < std::min(from.width, to.width - dx); x++)
            if (from.at(x, y).depth > to.at(x + dx, y + dy).depth) to.at(x + dx, y + dy) = from.at(x, y);
}

Sprite inked(const Sprite& in) {
    Sprite out = in;
    for (int y = 0; y < in.height; y++)
        for (int x = 0; x < in.width; x++) {
            const Pixel p = in.at(x, y);
            const auto near = around(in, x, y);
            int over = -1;
            for (int i = 0; i < 4; i++) {
                // Neighbouring steps differ by at most 48 + 15 = 63 and draw no line; two steps
                // differ by at least 96 − 15 = 81 and do.
                const bool line = near[i].solid() && (!p.solid() || near[i].depth - p.depth > ink_step);
                if (line && (over < 0 || near[i].depth > near[over].depth)) over = i;
            }
            if (over < 0) continue;
            const Ramp ramp = ramp_of(near[over].paint);
            const Paint outline =
                paint(ramp, over < 2 && ramp != cloth);  // 0, 1: the figure lies below or to the right
            // The line takes the depth of the nearer pixel, so that a later merge treats it as
            // lying there.
            out.at(x, y) = {p.solid() ? shaded(p.paint) : outline, p.part, near[over].depth};
        }
    // Neighbours are read from this copy, so one closed pinhole does not help to close the next.
    const Sprite lined = out;  // pinholes, between an arm and the waist say, close
    for (int y = 0; y < in.height; y++)
        for (int x = 0; x < in.width; x++) {
            const auto near = around(lined, x, y);
            if (!lined.at(x, y).solid() && solid_among(near) >= 3)
                out.at(x, y) = *std::find_if(near.begin(), near.end(), [](Pixel q) { return q.solid(); });
        }
    return out;
}

}  // namespace art
