#include <algorithm>

#include "art/sound/cues.h"
#include "art/sound/parts.h"

namespace sound {
namespace {

constexpr double length = 12;  // seconds; whatever swells here does so a whole number of times within it

double swell(double t, int times, double phase) { return 0.5 + 0.5 * sine(t * times + phase); }

// Wind through something: the band wanders, gusts come and go.
Mono wind(double low, double high, double width, unsigned seed) {
    Mono ring = ring_hiss(length, seed);
    Filter band(Filter::band, low, width);
    const std::size_t size = ring.size();
    Mono out(size);
    for (std::size_t k = 0; k < size + rate; ++k) {
        const std::size_t i = (size - rate + k) % size;
        const double t = static_cast<double>(i) / size;
        const double gust = 0.5 * swell(t, 2, 0.1) + 0.3 * swell(t, 3, 0.45) + 0.2 * swell(t, 7, 0.8);
        if (k % 32 == 0) band.tune(low * power2(log2_of(high / low) * gust), width);
        out[i] = static_cast<float>(band(ring[i]) * (0.15 + 0.85 * gust));
    }
    ring_filter(out, Filter::low, high * 1.6);
    ring_filter(out, Filter::low, high * 2.2);
    return out;
}

Mono chirp(double pitch, int calls, unsigned seed) {  // a small bird: quick slides up and down
    Mono m;
    Chance chance(seed);
    for (int i = 0; i < calls; ++i) {
        const double from = 1.25 + 0.1 * chance(), to = 0.95 + 0.08 * chance(), level = 0.6 + 0.3 * chance();
        Mono call = glide(pitch * from, pitch * to, 0.1, 0.075);
        shape(call, {0.015, 0.12, 0.2, 0.03}, 0.055);
        add(m, call, level, i * 0.115);
    }
    return m;
}

Mono meadow(int) {
    Mono ring = wind(350, 900, 0.7, 1), leaves = wind(1500, 2600, 0.6, 2);
    add(ring, leaves, 0.16);
    const struct {
        double at, pitch;
        int calls;
        double level;
    } birds[] = {{1.2, 2900, 3, 0.05},
                 {3.9, 2300, 2, 0.035},
                 {4.5, 2900, 4, 0.04},
                 {8.3, 3300, 5, 0.03},
                 {10.6, 2300, 2, 0.045}};
    unsigned seed = 40;
    Mono far(ring.size());
    for (const auto& b : birds) ring_add(far, chirp(b.pitch, b.calls, ++seed), b.level, b.at);
    ring_room(far, 1.4, 0.6);
    add(ring, far, 7);
    return ring;
}

Mono hum(double pitch, const std::vector<Partial>& partials) {  // a whole number of waves within the ring
    Mono m(samples(length));
    for (const Partial& p : partials) {
        const double exact = std::floor(pitch * p.ratio * length + 0.5) / length;
        for (std::size_t i = 0; i < m.size(); ++i) m[i] += static_cast<float>(p.level * sine(exact * i / rate));
    }
    return m;
}

// What stands out in a bed comes back every 12 s, so nothing does.
Mono interior(int) {
    Mono ring = wind(240, 420, 0.5, 7);  // ventilation
    add(ring, hum(82, {{1, 0.06, 0}, {2, 0.03, 0}, {3.01, 0.015, 0}}));
    Mono far(ring.size());
    ring_add(far, phrase(bell, {{0, 78, 0.6}, {0.32, 74, 0.6}}, 0.4), 0.05, 3.4);  // a lift on another floor
    ring_add(far, phrase(marimba, {{0, 86, 0.4}, {0.12, 86, 0.4}}, 0.1), 0.05, 10.2);
    ring_room(far, 1.6, 1.2);
    add(ring, far);
    return ring;
}

// Running water is bubbles: short tones, each a little higher at its end.
Mono brook(int bubbles_a_second, unsigned seed) {
    Mono ring(samples(length));
    Chance chance(seed);
    for (int i = 0; i < bubbles_a_second * length; ++i) {
        const double small = 0.5 + 0.5 * chance(), pitch = 430 * power2(2 * small), at = 0.5 + 0.5 * chance();
        const double flow = 0.55 + 0.3 * swell(at, 2, 0.3) + 0.15 * swell(at, 5, 0.7);
        const double seconds = 0.05 - 0.025 * small;
        Mono one = glide(pitch, pitch * 1.3, seconds, seconds);
        shape(one, {0.003, seconds * 1.4, 0, 0.02}, seconds);
        ring_add(ring, one, flow * (1.1 - 0.8 * small) * (0.6 + 0.4 * chance()), length * at);
    }
    return ring;
}
Mono cave(int) {
    Mono ring = wind(90, 220, 1.2, 11);
    Mono far = brook(95, 14);
    scale(far, 0.045);
    Chance chance(12);
    for (double at : {0.9, 2.7, 3.1, 5.8, 8.2, 9.9, 10.2}) {
        const double from = 700 + 250 * chance(), to = 1250 + 350 * chance(), level = 0.11 + 0.04 * chance();
        Mono drop = glide(from, to, 0.12, 0.07);
        shape(drop, {0.004, 0.09, 0, 0.03}, 0.07);
        ring_add(far, drop, level, at);
    }
    ring_room(far, 2.8, 1.3);
    add(ring, far);
    return ring;
}

// Eight strokes of an engine, each a little different, 24 times: steady at every speed the game plays it.
Mono motor(int) {
    constexpr int strokes = 192;
    const int each = samples(1 / 88.0);
    Mono ring(static_cast<std::size_t>(strokes) * each);
    for (int i = 0; i < strokes; ++i) {
        static constexpr double weights[] = {1, 0.82, 0.94, 0.78, 0.97, 0.85, 0.9, 0.8};
        Mono stroke = struck(88, 0.05,
                             {{1, 0.4, 0.05},
                              {2, 0.45, 0.04},
                              {3, 0.45, 0.035},
                              {4, 0.5, 0.03},  // small speakers begin here
                              {5, 0.5, 0.03},
                              {7, 0.35, 0.025},
                              {9, 0.2, 0.02}});
        Mono air = scrape(0.02, 700, 0.7, 200 + i % 16, 0.003);
        add(stroke, air, 0.12);
        ring_add(ring, stroke, weights[i % 8], static_cast<double>(i) * each / rate);
    }
    ring_filter(ring, Filter::low, 1800, 0.6);
    return ring;
}

}  // namespace

std::vector<Cue> beds() {
    return {{"amb-wind", -36, 1, meadow},
            {"amb-interior", -39, 1, interior},
            {"amb-dungeon", -36, 1, cave},
            {"race-motor", -31, 1, motor}};
}

}  // namespace sound
