#include "art/synth/voices.h"

#include <algorithm>

namespace sound {
namespace {

// Where a filter stands: follows the pitch, the force and the brightness that the score asks for.
double cutoff(const Note& n, double low, double high) {
    return std::min(9000.0, mix(low, high, clamp01(n.bright * (0.6 + 0.4 * n.force))) + n.hertz);
}

}  // namespace

Mono flute(const Note& n) {
    const double all = n.seconds + 0.25;
    Mono m = tone(Form::triangle, n.hertz, all, {0.16, 4.8, 0.35, n.slur});
    add(m, tone(Form::pulse, n.hertz, all, {0.16, 4.8, 0.35, n.slur}), 0.16);
    Mono breath = hiss(all, n.seed);
    filter(breath, Filter::band, n.hertz * 2, 3);
    add(m, breath, 0.07);
    shape(m, {0.035, 0.5, 0.8, 0.22}, n.seconds);
    return m;
}

Mono reed(const Note& n) {
    const double all = n.seconds + 0.2;
    Mono m = tone(Form::pulse, n.hertz, all, {0.14, 5.2, 0.3, n.slur}, 3);
    add(m, tone(Form::square, n.hertz, all, {0.14, 5.2, 0.3, n.slur}, -3), 0.5);
    filter(m, Filter::low, cutoff(n, 900, 3600), 0.6);
    shape(m, {0.018, 0.4, 0.7, 0.18}, n.seconds);
    return m;
}

Mono violin(const Note& n) {
    const double all = n.seconds + 0.45;
    Mono m = tone(Form::saw, n.hertz, all, {0.17, 5.4, 0.4, n.slur}, 4, 0.1);
    add(m, tone(Form::saw, n.hertz, all, {0.12, 4.6, 0.5, n.slur}, -5, 0.6));
    filter(m, Filter::low, cutoff(n, 700, 2600), 0.6);
    filter(m, Filter::high, 160);
    shape(m, {0.11, 1.2, 0.8, 0.45}, n.seconds);
    return m;
}

Mono neon(const Note& n) {
    const double all = n.seconds + 0.15;
    Mono m = tone(Form::pulse, n.hertz, all, {0.12, 5.8, 0.25, n.slur}, 4);
    add(m, tone(Form::saw, n.hertz, all, {0.12, 5.8, 0.25, n.slur}, -4), 0.8);
    filter(m, Filter::low, cutoff(n, 1500, 5000), 0.7);
    shape(m, {0.008, 0.3, 0.7, 0.14}, n.seconds);
    return m;
}

Mono koto(const Note& n) {
    std::vector<Partial> p;
    for (int i = 1; i <= 14; ++i) {  // plucked near its end: few holes in the row of harmonics
        const double reach = sine(i * 0.09) / (i > 2 ? i / (0.5 + 0.5 * n.force) : i);
        p.push_back({i * (1 + 0.00012 * i * i), reach, 2.6 / (1 + 0.30 * i) * std::sqrt(330 / n.hertz)});
    }
    Mono m = struck(n.hertz, std::min(2.6, n.seconds * 0.6 + 1.1), p);
    Mono nail = hiss(0.012, n.seed);
    filter(nail, Filter::band, 2600, 1.2);
    add(m, nail, 0.12 * n.force);
    soften_ends(m, 0.0015, 0.25);
    return m;
}

Mono harp(const Note& n) {
    std::vector<Partial> p;
    for (int i = 1; i <= 9; ++i) p.push_back({1.0 * i, sine(i * 0.17) / (i * std::sqrt(i)), 2.8 / (1 + 0.5 * i)});
    Mono m = struck(n.hertz, std::min(2.4, n.seconds + 1.0), p);
    soften_ends(m, 0.003, 0.3);
    return m;
}

Mono music_box(const Note& n) {
    Mono m = struck(n.hertz, 1.9, {{1, 0.8, 2.0}, {2, 0.12, 1.2}, {3.93, 0.20, 0.7}, {6.8, 0.08, 0.25}});
    soften_ends(m, 0.0015, 0.3);
    return m;
}

Mono bell(const Note& n) {
    Mono m(samples(n.seconds + 1.6));
    const double step = n.hertz / rate, ring = fade(2.4), dull = fade(0.9);
    double a = 0, b = 0, level = 1, index = 0.20 * (0.4 + 0.6 * n.force);
    for (float& v : m) {
        v = static_cast<float>(level * sine(a + index * sine(b)));
        a += step, b += step * 3.0;
        a -= std::floor(a), b -= std::floor(b);
        level *= ring, index *= dull;
    }
    soften_ends(m, 0.002, 0.35);
    return m;
}

Mono marimba(const Note& n) {
    Mono m = struck(n.hertz, 0.9, {{1, 0.9, 0.8}, {3.95, 0.20 * n.force, 0.22}, {9.2, 0.04, 0.06}});
    soften_ends(m, 0.0015, 0.1);
    return m;
}

Mono keys(const Note& n) {
    const double all = n.seconds + 0.3;
    Mono m(samples(all));
    const double step = n.hertz / rate, dull = fade(1.4), ping = fade(0.28);
    double a = 0, index = 0.17 * (0.3 + 0.7 * n.force), tine = 0.035 * n.force, b = 0;
    for (float& v : m) {
        v = static_cast<float>(sine(a + index * sine(a)) + tine * 2.5 * sine(b));
        a += step, b += step * 7;
        a -= std::floor(a), b -= std::floor(b);
        index *= dull, tine *= ping;
    }
    filter(m, Filter::low, 4200, 0.6);
    shape(m, {0.004, 2.6, 0.15, 0.25}, n.seconds);
    return m;
}

Mono pad(const Note& n) {
    const double all = n.seconds + 0.9;
    Chance chance(n.seed);
    Mono m(samples(all));
    for (double cents : {-7.0, 0.0, 7.0}) {
        const double begin = 0.5 + 0.5 * chance();
        add(m, tone(Form::saw, n.hertz, all, {}, cents, begin));
    }
    filter(m, Filter::low, std::min(6000.0, mix(350, 2600, n.bright) + 0.6 * n.hertz), 0.55);
    filter(m, Filter::high, 220);  // the low middle belongs to others
    shape(m, {0.35, 2, 0.85, 1.1}, n.seconds);
    return m;
}

Mono stab(const Note& n) {
    const double all = n.seconds + 0.25;
    Mono m = tone(Form::saw, n.hertz, all, {}, 6, 0.2);
    add(m, tone(Form::square, n.hertz, all, {}, -6, 0.7), 0.7);
    const double top = cutoff(n, 700, 4200);
    sweep(m, Filter::low, top, std::max(300.0, top * 0.3), 0.25, 0.9);
    filter(m, Filter::high, 170);
    shape(m, {0.004, 0.45, 0.25, 0.16}, n.seconds);
    return m;
}

Mono brass(const Note& n) {
    const double all = n.seconds + 0.2;
    Mono m = tone(Form::saw, n.hertz, all, {0.08, 5, 0.5}, 5, 0.1);
    add(m, tone(Form::saw, n.hertz, all, {}, -6, 0.4));
    const double top = cutoff(n, 900, 3400);
    sweep(m, Filter::low, top * 0.45, top, 0.09, 0.7);
    filter(m, Filter::high, 110);
    shape(m, {0.025, 0.5, 0.75, 0.18}, n.seconds);
    return m;
}

Mono chip(const Note& n) {
    Mono m = tone(Form::thin, n.hertz, n.seconds + 0.12);
    filter(m, Filter::low, cutoff(n, 1000, 4200), 0.7);
    shape(m, {0.004, 0.35, 0.25, 0.11}, n.seconds);
    return m;
}

Mono round_bass(const Note& n) {
    Mono m = tone(Form::triangle, n.hertz, n.seconds + 0.12);
    add(m, tone(Form::square, n.hertz, n.seconds + 0.12), 0.22);
    filter(m, Filter::low, 900 + n.hertz, 0.6);
    shape(m, {0.008, 0.9, 0.55, 0.10}, n.seconds);
    return m;
}

Mono grit_bass(const Note& n) {
    const double all = n.seconds + 0.1;
    Mono m = tone(Form::saw, n.hertz, all, {}, 5);
    add(m, tone(Form::square, n.hertz, all, {}, -5, 0.3), 0.8);
    const double top = cutoff(n, 500, 2000);
    sweep(m, Filter::low, top, top * 0.4, 0.2, 1.1);
    add(m, tone(Form::triangle, n.hertz, all), 0.6);
    shape(m, {0.005, 0.5, 0.6, 0.08}, n.seconds);
    return m;
}

Mono acid_bass(const Note& n) {
    const double all = n.seconds + 0.08;
    Mono m = tone(Form::saw, n.hertz, all);
    const double top = mix(350, 3000, clamp01(n.bright)) * (0.5 + 0.5 * n.force);
    sweep(m, Filter::low, top, 180, 0.22, 3.0);
    add(m, tone(Form::triangle, n.hertz, all), 0.5);
    shape(m, {0.004, 0.5, 0.5, 0.07}, n.seconds);
    return m;
}

Mono drone(const Note& n) {
    const double all = n.seconds + 1.2;
    Mono m = tone(Form::saw, n.hertz, all, {0.06, 0.37, 0.1}, 4, 0.3);
    add(m, tone(Form::saw, n.hertz, all, {0.05, 0.23, 0.1}, -5, 0.8));
    filter(m, Filter::low, mix(180, 700, n.bright), 0.7);
    add(m, tone(Form::triangle, n.hertz, all), 0.4);
    shape(m, {0.6, 3, 0.9, 1.3}, n.seconds);
    return m;
}

Mono kick(const Note& n) {
    Mono m = glide(190, 50, 0.14, 0.34);
    shape(m, {0.001, 0.42, 0, 0.1}, 0.34);
    for (float& v : m)
        v = 1.5f * v - 0.5f * v * v * v;  // a little pressed, so that small speakers have something of it
    Mono tap = hiss(0.008, n.seed);
    filter(tap, Filter::low, 2500);
    add(m, tap, 0.16 * n.force);
    soften_ends(m, 0.0008, 0.03);
    return m;
}

Mono soft_kick(const Note&) {
    Mono m = glide(110, 52, 0.12, 0.3);
    shape(m, {0.004, 0.34, 0, 0.1}, 0.3);
    return m;
}

Mono snare(const Note& n) {
    Mono m = glide(260, 175, 0.06, 0.24);
    shape(m, {0.001, 0.16, 0, 0.1}, 0.24);
    Mono wires = hiss(0.24, n.seed);
    filter(wires, Filter::band, 2600, 0.5);
    filter(wires, Filter::low, 7000);
    shape(wires, {0.001, 0.22, 0, 0.1}, 0.24);
    add(m, wires, 0.9);
    return m;
}

Mono brush(const Note& n) {
    Mono m = hiss(0.22, n.seed);
    filter(m, Filter::band, 2400, 0.6);
    filter(m, Filter::low, 6000);
    shape(m, {0.012, 0.24, 0, 0.1}, 0.22);
    return m;
}

Mono clap(const Note& n) {
    Mono m;
    for (int i = 0; i < 4; ++i) {
        Mono hand = hiss(i == 3 ? 0.2 : 0.02, n.seed * 4 + i);
        filter(hand, Filter::band, 1500, 1.1);
        shape(hand, {0.001, i == 3 ? 0.19 : 0.02, 0, 0.05}, 0.2);
        add(m, hand, i == 3 ? 1 : 0.7, i * 0.011);
    }
    filter(m, Filter::low, 6500);
    return m;
}

Mono hat(const Note& n) {
    Mono m = hiss(0.07, n.seed);
    filter(m, Filter::high, 5200, 0.8);
    filter(m, Filter::low, 8500);
    shape(m, {0.001, 0.07 * (0.6 + 0.4 * n.force), 0, 0.05}, 0.07);
    return m;
}

Mono open_hat(const Note& n) {
    Mono m = hiss(0.26, n.seed);
    filter(m, Filter::high, 4800, 0.8);
    filter(m, Filter::low, 8500);
    shape(m, {0.002, 0.30, 0, 0.08}, 0.24);
    return m;
}

Mono shaker(const Note& n) {
    Mono m = hiss(0.09, n.seed);
    filter(m, Filter::band, 5200, 1.2);
    shape(m, {0.018, 0.07, 0, 0.05}, 0.09);
    return m;
}

Mono wood(const Note& n) {
    Mono m = struck(n.seed % 2 ? 820 : 760, 0.16, {{1, 0.8, 0.10}, {2.7, 0.25, 0.05}});
    soften_ends(m, 0.001, 0.02);
    return m;
}

Mono rim(const Note& n) {
    Mono m = struck(480, 0.10, {{1, 0.5, 0.07}, {3.4, 0.5, 0.04}});
    Mono tap = hiss(0.02, n.seed);
    filter(tap, Filter::band, 2400, 1);
    shape(tap, {0.0005, 0.02, 0, 0.01}, 0.02);
    add(m, tap, 0.5);
    soften_ends(m, 0.0006, 0.02);
    return m;
}

Mono taiko(const Note& n) {
    Mono m = glide(118, 72, 0.16, 0.9);
    shape(m, {0.002, 0.85, 0, 0.1}, 0.9);
    add(m, struck(74, 0.5, {{1.59, 0.35, 0.4}, {2.3, 0.2, 0.25}}));
    Mono skin = hiss(0.09, n.seed);
    filter(skin, Filter::low, 1400);
    shape(skin, {0.001, 0.08, 0, 0.05}, 0.09);
    add(m, skin, 0.55 * n.force);
    soften_ends(m, 0.001, 0.1);
    return m;
}

Mono small_taiko(const Note& n) {
    Mono m = glide(230, 165, 0.08, 0.4);
    shape(m, {0.0015, 0.35, 0, 0.1}, 0.4);
    Mono skin = hiss(0.05, n.seed);
    filter(skin, Filter::band, 1300, 0.7);
    shape(skin, {0.001, 0.05, 0, 0.05}, 0.05);
    add(m, skin, 0.6 * n.force);
    return m;
}

Mono wash(const Note& n) {
    Mono m = hiss(1.8, n.seed);
    filter(m, Filter::high, 2600, 0.6);
    sweep(m, Filter::low, 8500, 3000, 1.6);
    shape(m, {0.006, 1.9, 0, 0.3}, 1.7);
    return m;
}

Mono riser(const Note& n) {
    Mono m = hiss(n.seconds, n.seed);
    sweep(m, Filter::band, 400, 5200, n.seconds, 1.4);
    for (std::size_t i = 0; i < m.size(); ++i) {
        const double t = static_cast<double>(i) / m.size();
        m[i] *= static_cast<float>(t * t);
    }
    soften_ends(m, 0.01, 0.03);
    return m;
}

}  // namespace sound
