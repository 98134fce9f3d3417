/*
 * Builds the processor that fits an effect's settings, and holds the compressor. make_processor()
 * picks a processor_for() by the kind of settings and calls change() before handing the result
 * over. A later change() keeps the level reached so far, so the gain moves on from there.
 */
#include "engine/sound/effects.h"

#include <algorithm>
#include <cmath>

#include "engine/sound/level.h"
#include "engine/sound/processors.h"

namespace engine {
namespace {

class CompressorProcessor final : public Processor {
public:
    void change(const Effect& settings) override {
        const auto& to = std::get<Compressor>(settings);
        threshold_ = gain_of(to.threshold_db);
        // Ratio 4 gives -0.75: at 4 times the threshold, 12 dB over, the gain is 0.35 or -9 dB,
        // and 3 dB over remain.
        power_ = static_cast<float>(1 / std::max(1.0, to.ratio) - 1);
        attack_ = share(to.attack);
        release_ = share(to.release);
    }

    void process(float* stereo, int frames) override {
        for (; frames > 0; --frames, stereo += 2) {
            // The louder side decides for both, so the balance between them stays.
            const float level = std::max(std::abs(stereo[0]), std::abs(stereo[1]));
            level_ += (level - level_) * (level > level_ ? attack_ : release_);
            if (level_ <= threshold_) continue;
            const float gain = std::pow(level_ / threshold_, power_);
            stereo[0] *= gain;
            stereo[1] *= gain;
        }
    }

private:
    static float share(double seconds) {  // of the way that a sample goes
        // 0.001 seconds are 48 frames: about 2 % of the way in each, 63 % after all of them.
        return static_cast<float>(1 - std::exp(-1 / std::max(1.0, seconds * sound_rate)));
    }

    float threshold_ = 1, power_ = 0, attack_ = 1, release_ = 1;
    float level_ = 0;
};

}  // namespace

std::unique_ptr<Processor> processor_for(const Compressor&) { return std::make_unique<CompressorProcessor>(); }

std::unique_ptr<Processor> make_processor(const Effect& settings) {
    auto processor = std::visit([](const auto& kind) { return processor_for(kind); }, settings);
    processor->change(settings);
    return processor;
}

}  // namespace engine
