#include "art/synth/signal.h"

#include <algorithm>

namespace sound {

Wave::Wave(Form form, double hertz) : table_(size + 1) {
    static const std::vector<float> circle = [] {
        std::vector<float> row(size);
        for (int i = 0; i < size; ++i) row[i] = static_cast<float>(sine(static_cast<double>(i) / size));
        return row;
    }();
    const int last = std::max(1, static_cast<int>(10000 / hertz));
    for (int n = 1; n <= last && n < size / 2; ++n) {
        double level = 0;
        switch (form) {
            case Form::triangle:
                level = n % 2 ? (n % 4 == 1 ? 1.0 : -1.0) / (n * n) : 0;
                break;
            case Form::square:
                level = n % 2 ? 0.9 / n : 0;
                break;
            case Form::pulse:
                level = 0.9 * sine(n / 8.0) / n;
                break;
            case Form::thin:
                level = 1.1 * sine(n / 16.0) / n;
                break;
            case Form::saw:
                level = 0.6 / n;
                break;
        }
        const double ratio = n * hertz / 5000;  // a soft lid over the top harmonics
        level /= 1 + ratio * ratio;
        if (level == 0) continue;
        for (int i = 0; i < size; ++i) table_[i] += static_cast<float>(level) * circle[(i * n) % size];
    }
    table_[size] = table_[0];
}

Mono tone(Form form, double hertz, double seconds, Vibrato vibrato, double cents, double phase) {
    const Wave wave(form, hertz);
    Mono out(samples(seconds));
    const double step = hertz * power2(cents / 1200) / rate;
    double turns = phase, bend = 1;
    for (std::size_t i = 0; i < out.size(); ++i) {
        if (vibrato.depth > 0 && i % 32 == 0) {
            const double t = static_cast<double>(i) / rate;
            const double sway = vibrato.depth * smooth(t / vibrato.after - 0.5) * sine(t * vibrato.speed);
            bend = power2((sway + vibrato.slur * (1 - smooth(t / 0.04))) / 12);
        }
        out[i] = wave.at(turns);
        turns += step * bend;
        turns -= std::floor(turns);
    }
    return out;
}

void Filter::tune(double hertz, double resonance) {
    const double turns = std::min(hertz, 0.45 * rate) / rate / 2;
    const double g = sine(turns) / cosine(turns);
    k_ = 1 / resonance;
    a1_ = 1 / (1 + g * (g + k_));
    a2_ = g * a1_;
    a3_ = g * a2_;
}

void filter(Mono& m, Filter::Kind kind, double hertz, double resonance) {
    Filter f(kind, hertz, resonance);
    for (float& v : m) v = f(v);
}

void sweep(Mono& m, Filter::Kind kind, double from, double to, double seconds, double resonance) {
    Filter f(kind, from, resonance);
    const double octaves = log2_of(to / from);
    for (std::size_t i = 0; i < m.size(); ++i) {
        if (i % 32 == 0) f.tune(from * power2(octaves * clamp01(i / (seconds * rate))), resonance);
        m[i] = f(m[i]);
    }
}

void shape(Mono& m, Curve c, double gate) {
    const double fall = fade(c.decay), end = fade(c.release);
    const double rise = 1 / std::max(1.0, c.attack * rate);
    const std::size_t let_go = samples(gate);
    double peak = 0, extra = 1 - c.hold, tail = 1;
    for (std::size_t i = 0; i < m.size(); ++i) {
        if (peak < 1) {
            peak = std::min(1.0, peak + rise);
        } else {
            extra *= fall;
        }
        if (i >= let_go) tail *= end;
        m[i] *= static_cast<float>(smooth(peak) * (c.hold + extra) * tail);
    }
    soften_ends(m, 0);
}

Mono hiss(double seconds, unsigned seed) {
    Chance chance(seed);
    Mono out(samples(seconds));
    for (float& v : out) v = static_cast<float>(chance());
    return out;
}

Mono struck(double hertz, double seconds, const std::vector<Partial>& partials) {
    Mono out(samples(seconds));
    for (const Partial& p : partials) {
        const double pitch = hertz * p.ratio;
        if (pitch > 10000) continue;
        // A pointer that turns and shrinks: its height is the tone.
        const double keep = fade(p.seconds), c = cosine(pitch / rate) * keep, s = sine(pitch / rate) * keep;
        double x = p.level, y = 0;
        for (float& v : out) {
            v += static_cast<float>(y);
            const double next = x * c - y * s;
            y = x * s + y * c;
            x = next;
        }
    }
    return out;
}

Mono glide(double from, double to, double speed, double seconds) {
    Mono out(samples(seconds));
    const double keep = fade(speed);
    double gap = from - to, turns = 0;
    for (float& v : out) {
        v = static_cast<float>(sine(turns));
        turns += (to + gap) / rate;
        gap *= keep;
    }
    return out;
}

void add(Mono& to, const Mono& from, double level, double at) {
    const std::size_t start = samples(at);
    if (to.size() < start + from.size()) to.resize(start + from.size());
    for (std::size_t i = 0; i < from.size(); ++i) to[start + i] += static_cast<float>(from[i] * level);
}

void scale(Mono& m, double level) {
    for (float& v : m) v = static_cast<float>(v * level);
}

void soften_ends(Mono& m, double in, double out) {
    const int head = std::min<int>(samples(in), static_cast<int>(m.size()));
    const int tail = std::min<int>(samples(out), static_cast<int>(m.size()));
    for (int i = 0; i < head; ++i) m[i] *= static_cast<float>(smooth((i + 0.5) / head));
    for (int i = 0; i < tail; ++i) m[m.size() - 1 - i] *= static_cast<float>(smooth((i + 0.5) / tail));
}

}  // namespace sound
