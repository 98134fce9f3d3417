// What a careful hand does after the render.
#include <array>

#include "art/core/render.h"

namespace art {
namespace {

std::array<Pixel, 4> around(const Sprite& s, int x, int y) {
    return {s.get(x, y + 1), s.get(x + 1, y), s.get(x - 1, y), s.get(x, y - 1)};
}

Paint shaded(Paint p) { return paint(ramp_of(p), std::max(0, tone_of(p) - (ramp_of(p) == skin ? 1 : 2))); }

void calm_edge(Sprite& s) {
    const Sprite in = s;
    for (int y = 0; y < s.height; y++)
        for (int x = 0; x < s.width; x++) {
            const auto near = around(in, x, y);
            const auto solid = std::count_if(near.begin(), near.end(), [](Pixel q) { return q.solid(); });
            if (!in.at(x, y).solid() && solid == 4) s.at(x, y) = near[3];
            if (in.at(x, y).solid() && solid <= 1) s.at(x, y) = {};
        }
}

void calm_tones(Sprite& s) {
    const Sprite in = s;
    for (int y = 0; y < s.height; y++)
        for (int x = 0; x < s.width; x++) {
            const Pixel p = in.at(x, y);
            const auto near = around(in, x, y);
            if (!p.solid() || std::any_of(near.begin(), near.end(), [&](Pixel q) { return q.paint == p.paint; })) continue;
            for (const Pixel q : near) {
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
    for (int pass = 0; pass < 2; pass++) calm_edge(sprite);
    for (int pass = 0; pass < 2; pass++) calm_tones(sprite);
}

void level(Sprite& s) {
    // Twice over the picture, forth and back, lifts every pixel to within a step of all nearer ones of its part.
    auto lift = [&](int x, int y, int dx, int dy) {
        Pixel& p = s.at(x, y);
        const Pixel q = s.get(x + dx, y + dy);
        if (p.solid() && q.solid() && q.part == p.part)
            p.depth = std::max(p.depth, static_cast<std::int16_t>(q.depth - ink_step));
    };
    for (int y = 0; y < s.height; y++)
        for (int x = 0; x < s.width; x++) lift(x, y, -1, 0), lift(x, y, 0, -1);
    for (int y = s.height - 1; y >= 0; y--)
        for (int x = s.width - 1; x >= 0; x--) lift(x, y, 1, 0), lift(x, y, 0, 1);
}

void merge(Sprite& to, const Sprite& from) {
    for (std::size_t i = 0; i < to.cells.size(); i++)
        if (from.cells[i].depth > to.cells[i].depth) to.cells[i] = from.cells[i];
}

Sprite inked(const Sprite& in) {
    Sprite out = in;
    for (int y = 0; y < in.height; y++)
        for (int x = 0; x < in.width; x++) {
            const Pixel p = in.at(x, y);
            const auto near = around(in, x, y);
            int over = -1;
            for (int i = 0; i < 4; i++) {
                const bool line = near[i].solid() && (!p.solid() || near[i].depth - p.depth > ink_step);
                if (line && (over < 0 || near[i].depth > near[over].depth)) over = i;
            }
            if (over < 0) continue;
            const Ramp ramp = ramp_of(near[over].paint);
            const Paint outline = paint(ramp, over < 2 && ramp != cloth);  // 0, 1: the figure lies below or to the right
            out.at(x, y) = {p.solid() ? shaded(p.paint) : outline, p.part, near[over].depth};
        }
    const Sprite lined = out;  // pinholes, between an arm and the waist say, close
    for (int y = 0; y < in.height; y++)
        for (int x = 0; x < in.width; x++) {
            const auto near = around(lined, x, y);
            const auto solid = std::count_if(near.begin(), near.end(), [](Pixel q) { return q.solid(); });
            if (!lined.at(x, y).solid() && solid >= 3)
                out.at(x, y) = *std::find_if(near.begin(), near.end(), [](Pixel q) { return q.solid(); });
        }
    return out;
}

}  // namespace art
