#include "art/sound/cues.h"
#include "art/sound/parts.h"

namespace sound {
namespace {

// A foot comes down heel first; the toes follow a moment later. Small speakers have only the rustle: without it nobody
// would be heard walking there. Large ones have its weight, too, and should not boom.
Mono step(int variant, double pitch, double weight, double middle, double width, double rustle, double later,
          double length) {
    static constexpr double turns[] = {0.93, 1.05, 0.98, 1.1, 1, 0.89};
    const double turn = turns[variant % 6];
    Mono m = thump(pitch * turn * 1.5, pitch * turn, 0.09);
    scale(m, weight);
    add(m, scrape(length, middle * turn, width, 11 + variant), rustle);
    add(m, scrape(length * 0.8, middle * 1.25 * turn, width, 31 + variant, 0.008), rustle * 0.6,
        later + 0.006 * (variant % 3));
    return m;
}

Mono step_grass(int v) { return step(v, 82, 0.22, 1500, 0.7, 0.9, 0.045, 0.09); }
Mono step_road(int v) { return step(v, 120, 0.12, 1200, 1.0, 0.8, 0.032, 0.045); }
Mono step_wood(int v) {
    Mono m = step(v, 150, 0.1, 900, 1.0, 0.6, 0.035, 0.04);
    add(m, struck(205 + 12 * v, 0.12, {{1, 0.3, 0.10}, {2.1, 0.4, 0.06}, {3.9, 0.7, 0.05}}), 0.5);
    soften_ends(m, 0.002, 0.02);
    return m;
}

Mono jump(int v) {
    Mono m = glide(230 + 15 * v, 520 + 30 * v, 0.22, 0.17);
    shape(m, {0.012, 0.24, 0, 0.05}, 0.17);
    scale(m, 0.5);
    add(m, whoosh(0.2, 500, 1700, 3 + v), 0.8);
    return m;
}
Mono land(int v) {
    Mono m = thump(150 + 10 * v, 62, 0.16);
    add(m, scrape(0.11, 900, 0.7, 7 + v), 0.5);
    add(m, scrape(0.07, 1800, 0.8, 17 + v, 0.01), 0.25, 0.05);
    return m;
}
Mono dodge(int v) {
    Mono m = whoosh(0.26, 420, 2300, 23 + v);
    add(m, scrape(0.06, 1100, 0.8, 29 + v), 0.25, 0.19);
    return m;
}

}  // namespace

std::vector<Cue> moves() {
    return {{"step-grass", -33, 6, step_grass, 0, 0, 0.8},
            {"step-road", -33, 6, step_road, 0, 0, 0.8},
            {"step-wood", -33, 6, step_wood, 0, 0, 0.8},
            {"jump", -30, 2, jump},
            {"land", -29, 2, land},
            {"dodge", -29, 2, dodge, 1}};
}

}  // namespace sound
