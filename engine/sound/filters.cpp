// Effects that let some pitches pass better than others.
#include <numbers>

#include "engine/sound/level.h"
#include "engine/sound/processors.h"

namespace engine {
namespace {

// Two poles and two zeros for each side.
class Filter {
public:
    enum class Kind { low_pass, high_pass, peak };

    // Works out the factors and leaves memory_ alone, so a filter can be retuned while sound runs
    // through it. A greater width makes alpha smaller, and so a peak narrower.
    void tune(Kind kind, double hertz, double width, double gain_db = 0) {
        // At most 23520 Hz, just below half the rate, and never 0, where the sine and with it
        // alpha would vanish.
        const double angle = 2 * std::numbers::pi * std::clamp(hertz, 10.0, 0.49 * sound_rate) / sound_rate;
        const double cosine = std::cos(angle), alpha = std::sin(angle) / (2 * width);
        double a0 = 1 + alpha, a2 = 1 - alpha, b0, b1, b2;
        if (kind == Kind::peak) {
            // The root of the wanted gain, as it works both above and below the fraction: 12 dB
            // give about 2, and at the centre 2 · 2 = 4.
            const double amount = std::pow(10, gain_db / 40);
            b0 = 1 + alpha * amount, b1 = -2 * cosine, b2 = 1 - alpha * amount;
            a0 = 1 + alpha / amount, a2 = 1 - alpha / amount;
        } else {
            const double sign = kind == Kind::low_pass ? 1 : -1;
            // At 0 Hz the low pass has a gain of 1, while the three factors of the high pass add
            // up to 0.
            b0 = b2 = (1 - sign * cosine) / 2;
            b1 = sign * (1 - sign * cosine);
        }
        // Dividing by a0 here spares run() a division for each sample.
        forward_ = {part(b0, a0), part(b1, a0), part(b2, a0)};
        back_ = {part(-2 * cosine, a0), part(a2, a0)};
    }

    void run(float* stereo, int frames) {
        for (std::size_t side = 0; side < 2; ++side) {
            auto [first, second] = memory_[side];
            float* sample = stereo + side;
            for (int frame = 0; frame < frames; ++frame, sample += 2) {
                const float in = *sample, out = forward_[0] * in + first;
                // These carry what earlier samples still add to later ones. The first takes in the
                // old second, so it has to be worked out before the second is replaced.
                first = forward_[1] * in - back_[0] * out + second;
                second = forward_[2] * in - back_[1] * out;
                *sample = out;
            }
            memory_[side] = {settled(first), settled(second)};
        }
    }
    void forget() { memory_ = {}; }

private:
    static float part(double number, double of) { return static_cast<float>(number / of); }

    std::array<float, 3> forward_{1, 0, 0};
    std::array<float, 2> back_{};
    std::array<std::pair<float, float>, 2> memory_{};
};

class EqualizerProcessor final : public Processor {
public:
    void change(const Effect& settings) override {
        gains_ = std::get<Equalizer>(settings).gain_db;
        for (std::size_t band = 0; band < bands_.size(); ++band)
            bands_[band].tune(Filter::Kind::peak, Equalizer::hertz[band], std::numbers::sqrt2, gains_[band]);
    }
    void process(float* stereo, int frames) override {
        // A band at 0 dB would change nothing and is skipped. Its memory is emptied, or a rest of
        // old sound would come out once the band is raised again.
        for (std::size_t band = 0; band < bands_.size(); ++band)
            if (gains_[band] != 0)
                bands_[band].run(stereo, frames);
            else
                bands_[band].forget();
    }

private:
    std::array<double, 10> gains_{};
    std::array<Filter, 10> bands_;
};

template <class Settings, Filter::Kind kind>
class PassProcessor final : public Processor {
public:
    void change(const Effect& settings) override {
        // This width keeps the curve as flat as it can be up to the given pitch, where it is 3 dB
        // down.
        filter_.tune(kind, std::get<Settings>(settings).hertz, std::numbers::sqrt2 / 2);
    }
    void process(float* stereo, int frames) override { filter_.run(stereo, frames); }

private:
    Filter filter_;
};

}  // namespace

std::unique_ptr<Processor> processor_for(const Equalizer&) { return std::make_unique<EqualizerProcessor>(); }
std::unique_ptr<Processor> processor_for(const LowPass&) {
    return std::make_unique<PassProcessor<LowPass, Filter::Kind::low_pass>>();
}
std::unique_ptr<Processor> processor_for(const HighPass&) {
    return std::make_unique<PassProcessor<HighPass, Filter::Kind::high_pass>>();
}

}  // namespace engine
