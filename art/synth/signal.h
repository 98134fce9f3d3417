#pragma once
// What sounds are made of: rows of samples, tones, noise, filters and the curve of their loudness.
#include <vector>

#include "art/synth/numbers.h"

namespace sound {

using Mono = std::vector<float>;
struct Stereo {
    Mono left, right;
    explicit Stereo(std::size_t size = 0) : left(size), right(size) {}
    std::size_t size() const { return left.size(); }
};

// A wave summed from its harmonics, none above 10 kHz: it can't alias, and never gets harsh.
enum class Form { triangle, square, pulse, thin, saw };
class Wave {
public:
    Wave(Form form, double hertz);
    float at(double turns) const {  // 0 ≤ turns < 1
        const double place = turns * size;
        const int i = static_cast<int>(place);
        const float t = static_cast<float>(place - i);
        return table_[i] + (table_[i + 1] - table_[i]) * t;
    }

private:
    static constexpr int size = 2048;
    std::vector<float> table_;
};

struct Vibrato {
    double depth = 0;     // semitones
    double speed = 5;     // Hz
    double after = 0.25;  // seconds until it has grown
    double slur = 0;      // semitones from which the tone slides into its place
};
// A steady tone; `cents` puts it a little beside its pitch, `phase` is where the wave begins.
Mono tone(Form form, double hertz, double seconds, Vibrato vibrato = {}, double cents = 0, double phase = 0);

// Low, band and high pass in one, stable while its frequency moves.
class Filter {
public:
    enum Kind { low, band, high };
    Filter(Kind kind, double hertz, double resonance = 0.7) : kind_(kind) { tune(hertz, resonance); }
    void tune(double hertz, double resonance);
    float operator()(double in) {
        const double v3 = in - b_, v1 = a1_ * a_ + a2_ * v3, v2 = b_ + a2_ * a_ + a3_ * v3;
        a_ = 2 * v1 - a_, b_ = 2 * v2 - b_;
        return static_cast<float>(kind_ == low ? v2 : kind_ == band ? v1 * k_ : in - k_ * v1 - v2);
    }

private:
    Kind kind_;
    double a1_ = 0, a2_ = 0, a3_ = 0, k_ = 1, a_ = 0, b_ = 0;
};
void filter(Mono& m, Filter::Kind kind, double hertz, double resonance = 0.7);
// The frequency glides from one to the other, by equal steps in pitch, within `seconds`.
void sweep(Mono& m, Filter::Kind kind, double from, double to, double seconds, double resonance = 0.7);

// Loudness over time: rise, fall to the held level, and fade after the key is let go at `gate`.
struct Curve {
    double attack = 0.01, decay = 0.3, hold = 0.7, release = 0.2;  // seconds; hold 0 to 1; fades reach −60 dB
};
void shape(Mono& m, Curve curve, double gate);

Mono hiss(double seconds, unsigned seed);
// A sum of plain tones, each with its own loudness and length: strings, bars, bells and skins.
struct Partial {
    double ratio, level, seconds;
};
Mono struck(double hertz, double seconds, const std::vector<Partial>& partials);
// A plain tone that glides from one pitch to another, fast at first: drums, jumps, drops.
Mono glide(double from, double to, double speed, double seconds);

void add(Mono& to, const Mono& from, double level = 1, double at = 0);
void scale(Mono& m, double level);
void soften_ends(Mono& m, double in = 0.0005, double out = 0.006);

}  // namespace sound
