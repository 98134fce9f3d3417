#include "art/sound/parts.h"

#include <algorithm>

namespace sound {

Mono whoosh(double seconds, double low, double high, unsigned seed, double width) {
    Mono m = hiss(seconds, seed);
    Filter band(Filter::band, low, width);
    for (std::size_t i = 0; i < m.size(); ++i) {
        const double t = static_cast<double>(i) / m.size(), swell = sine(t * 0.5) * sine(t * 0.5);
        if (i % 32 == 0) band.tune(low * power2(log2_of(high / low) * swell), width);
        m[i] = static_cast<float>(band(m[i]) * swell);
    }
    filter(m, Filter::low, 6500, 0.6);
    return m;
}

Mono thump(double from, double to, double seconds) {
    Mono m = glide(from, to, seconds * 0.5, seconds);
    shape(m, {0.003, seconds, 0, 0.05}, seconds);
    return m;
}

Mono scrape(double seconds, double middle, double width, unsigned seed, double attack) {
    Mono m = hiss(seconds, seed);
    filter(m, Filter::band, middle, width);
    filter(m, Filter::low, 7000, 0.6);
    shape(m, {attack, seconds, 0, 0.05}, seconds);
    return m;
}

Mono in_room(Mono m, double seconds, double level) {
    m.resize(m.size() + samples(seconds));
    Stereo dry(m.size());
    dry.left = dry.right = m;
    const Stereo hall = room(dry, seconds, 3200);
    for (std::size_t i = 0; i < m.size(); ++i) m[i] += static_cast<float>(level * 0.5 * (hall.left[i] + hall.right[i]));
    soften_ends(m, 0, 0.08);
    return m;
}

Mono say(const Throat& throat, const std::vector<Syllable>& words, unsigned seed) {
    Mono all;
    for (const Syllable& w : words) {
        Mono m = hiss(w.seconds, ++seed);
        const Wave wave(throat.form, hertz(throat.note + std::max(w.from, w.to)));
        Filter first(Filter::band, throat.mouth, 2.5), second(Filter::band, throat.mouth * 2.6, 3);
        double turns = 0, step = 0;
        for (std::size_t i = 0; i < m.size(); ++i) {
            const double part = static_cast<double>(i) / m.size(), wide = w.open * sine(part / 2);
            if (i % 32 == 0) {
                const double gurgle = throat.wet * sine(part * w.seconds * throat.bubbles);
                step = hertz(throat.note + mix(w.from, w.to, smooth(part)) + gurgle) / rate;
                first.tune(throat.mouth * (0.65 + 0.75 * wide), 2.5);
                second.tune(throat.mouth * (2 + 1.1 * wide), 3);
            }
            turns += step, turns -= std::floor(turns);
            const double v = wave.at(turns) + throat.air * m[i];
            m[i] = static_cast<float>(0.3 * wave.at(turns) + first(v) + 0.5 * second(v));
        }
        filter(m, Filter::low, 5000, 0.6);
        soften_ends(m, std::min(0.03, w.seconds / 4), std::min(0.07, w.seconds / 3));
        add(all, m, w.force, w.at);
    }
    return all;
}

Mono phrase(Voice voice, std::initializer_list<Tap> taps, double length) {
    Mono m;
    unsigned seed = 5;
    for (const Tap& t : taps) add(m, voice({hertz(t.note), length, t.force, 0.5, ++seed}), t.force, t.at);
    return m;
}

Mono ring_hiss(double seconds, unsigned seed) { return hiss(seconds, seed); }

void ring_filter(Mono& ring, Filter::Kind kind, double hertz, double resonance) {
    Filter f(kind, hertz, resonance);
    for (std::size_t i = ring.size() - std::min<std::size_t>(ring.size(), 2 * rate); i < ring.size(); ++i) f(ring[i]);
    for (float& v : ring) v = f(v);
}

void ring_add(Mono& ring, const Mono& m, double level, double at) {
    std::size_t to = samples(at) % ring.size();
    for (float v : m) {
        ring[to] += static_cast<float>(v * level);
        if (++to == ring.size()) to = 0;
    }
}

void ring_room(Mono& ring, double seconds, double level) {
    Stereo dry(ring.size());
    dry.left = dry.right = ring;
    const Stereo hall = room(dry, seconds, 2800);
    for (std::size_t i = 0; i < ring.size(); ++i)
        ring[i] += static_cast<float>(level * 0.5 * (hall.left[i] + hall.right[i]));
}

}  // namespace sound
