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

Mono night(int) {
    Mono ring = wind(260, 600, 0.7, 3);
    Mono crickets(ring.size());
    for (int singer = 0; singer < 2; ++singer) {  // groups of short pulses at one high, soft pitch each
        const double pitch = singer ? 3350 : 2980;
        for (double at = singer * 0.37; at < length - 0.01; at += length / (singer ? 15 : 13))
            for (int i = 0; i < 4; ++i) {
                Mono pulse = struck(pitch, 0.03, {{1, 1, 0.06}});
                soften_ends(pulse, 0.008, 0.012);
                ring_add(crickets, pulse, 0.02, at + i * 0.042);
            }
    }
    ring_room(crickets, 1.2, 0.5);
    add(ring, crickets, 1.6);
    Mono owl(ring.size());
    for (double at : {5.2, 5.75, 10.1}) {
        Mono call = glide(430, 385, 0.5, 0.34);
        shape(call, {0.07, 0.6, 0.6, 0.15}, 0.26);
        ring_add(owl, call, 0.035, at);
    }
    ring_room(owl, 2, 1.2);
    add(ring, owl, 4);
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
// Somebody says something that nobody could repeat; or laughs.
Mono talk(double note, int syllables, unsigned seed) {
    Chance chance(seed);
    std::vector<Syllable> words;
    double at = 0;
    for (int i = 0; i < syllables; ++i) {
        const double long_ = 0.15 + 0.05 * chance(), bend = 2.5 * chance(), open = 0.6 + 0.4 * chance();
        words.push_back({at, long_, bend + 1, i + 1 == syllables ? bend - 4 : bend, open, 0.8 + 0.2 * chance()});
        at += long_ + (chance() > 0.5 ? 0.09 : 0.01);
    }
    return say({Form::saw, note, 460 + 7 * (note - 40), 0.15}, words, seed);
}
Mono laugh(double note, int breaths, unsigned seed) {
    std::vector<Syllable> words;
    for (int i = 0; i < breaths; ++i) words.push_back({0.155 * i, 0.105, 6.0 - i, 3.5 - i, 1, 1 - 0.6 * i / breaths});
    return say({Form::saw, note + 3, 620 + 7 * (note - 40), 0.9}, words, seed);
}

Mono city(int) {
    Mono ring = wind(130, 320, 0.6, 5);                                // streets far below
    add(ring, hum(100, {{1, 0.05, 0}, {2, 0.02, 0}, {3, 0.012, 0}}));  // signs
    Mono far(ring.size());
    unsigned seed = 50;
    for (const double at : {1.1, 7.4})
        ring_add(far, whoosh(2.6, 220, 700, ++seed, 0.8), 0.5, at);                // something glides past
    ring_add(far, phrase(bell, {{0, 81, 0.5}, {0.25, 78, 0.5}}, 0.3), 0.05, 9.3);  // a station
    const struct {
        double at, note;
        int syllables;
    } people[] = {{0.3, 55, 6}, {1.9, 45, 4}, {2.8, 55, 8}, {5.2, 50, 7}, {6.6, 43, 3}, {9.9, 57, 5}, {10.9, 46, 6}};
    for (const auto& p : people) ring_add(far, talk(p.note, p.syllables, ++seed), 0.16, p.at);
    ring_add(far, laugh(55, 5, 61), 0.08, 7.8);
    for (int i = 0; i < 7; ++i)  // heels on the pavement, from afar and away again
        ring_add(far, scrape(0.035, 1250 + 120 * (i % 2), 1.5, 62 + i % 2, 0.002), 0.3 * sine((i + 1) / 16.0),
                 3.6 + 0.52 * i);
    ring_room(far, 2.2, 0.8);
    add(ring, far);
    return ring;
}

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

Mono voices(int sentences, unsigned seed) {
    Mono ring(samples(length));
    Chance chance(seed);
    for (int i = 0; i < sentences; ++i) {
        const double note = 49 + 8 * chance(), at = 0.5 + 0.5 * chance(), level = 0.5 + 0.3 * chance();
        ring_add(ring, talk(note, 5 + i % 5, seed + i), level, length * at);
    }
    return ring;
}
Mono crowd(int) {  // people talking over music
    Mono ring = voices(85, 9);
    const double laughs[][2] = {{1.4, 57}, {1.9, 46}, {5.3, 52}, {8.8, 58}, {9.3, 55}};
    for (const auto& l : laughs) ring_add(ring, laugh(l[1], 6, 120), 0.9, l[0]);
    for (double at : {3.2, 3.27, 7.1, 11.2}) {  // glasses
        Mono glass = struck(2350 + 90 * at, 0.3, {{1, 0.5, 0.25}, {2.3, 0.2, 0.1}});
        soften_ends(glass, 0.001, 0.05);
        ring_add(ring, glass, 0.35, at);
    }
    ring_room(ring, 1.2, 0.9);
    add(ring, wind(500, 900, 0.5, 10), 0.2);
    return ring;
}
Mono behind_door(int) {  // 120 beats a minute, of which a door lets the low ones through
    Mono ring(samples(length));
    static constexpr int roots[] = {33, 33, 29, 31, 33, 36};
    for (int beat = 0; beat < 24; ++beat) {
        const double at = 0.5 * beat;
        ring_add(ring, thump(125, 46, 0.3), 1, at);
        ring_add(ring, phrase(round_bass, {{0, roots[beat / 4]}, {0.125, roots[beat / 4] + 12, 0.6}}, 0.1), 0.8,
                 at + 0.25);
        if (beat % 4 == 3)
            ring_add(ring, phrase(stab, {{0, roots[beat / 4] + 24}, {0, roots[beat / 4] + 31}}, 0.2), 0.5, at);
    }
    ring_filter(ring, Filter::low, 190, 0.9);
    Mono people = voices(40, 300);
    for (double at : {2.6, 7.9}) ring_add(people, laugh(at > 5 ? 56 : 48, 6, 130), 1.6, at);
    ring_filter(people, Filter::low, 520);
    add(ring, people, 0.35);
    ring_filter(ring, Filter::low, 900);
    ring_room(ring, 0.8, 0.5);
    add(ring, wind(240, 420, 0.5, 13), 0.08);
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
    return {{"amb-wind", -36, 1, meadow},       {"amb-night", -37, 1, night}, {"amb-city", -36, 1, city},
            {"amb-interior", -39, 1, interior}, {"amb-club", -36, 1, crowd},  {"amb-club-door", -37, 1, behind_door},
            {"amb-dungeon", -36, 1, cave},      {"race-motor", -31, 1, motor}};
}

}  // namespace sound
