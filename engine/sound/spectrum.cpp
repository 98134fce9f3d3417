/*
 * Keeps the latest stereo samples and turns them into loudness by frequency for each side.
 * process() writes into a ring without locks and then publishes end_; recent() copies the newest
 * size_ frames from before that point. Spectrum windows such a copy, transforms both sides at once
 * and parts them again, and loudest() searches the result by hertz.
 */
#include <atomic>
#include <numbers>

#include "engine/sound/fourier.h"
#include "engine/sound/level.h"
#include "engine/sound/processors.h"

namespace engine {
namespace {

class AnalyserProcessor final : public Processor {
public:
    void change(const Effect& settings) override {
        size_ = static_cast<std::size_t>(std::clamp(std::get<Analyser>(settings).size, 64, most));
    }
    void process(float* stereo, int frames) override {
        std::size_t end = end_.load(std::memory_order_relaxed);
        for (int sample = 0; sample < 2 * frames; ++sample)
            heard_[end++ % heard_.size()].store(stereo[sample], std::memory_order_relaxed);
        // Release, paired with the acquire in recent(): who sees this end also sees the samples
        // before it.
        end_.store(end, std::memory_order_release);
    }
    std::vector<float> recent() const override {
        std::vector<float> copy(2 * size_);
        // A whole ring is added so that the start can't fall below zero early on: with end 0 and
        // 512 frames it is 16384 - 1024 = 15360, where zeros still lie.
        const std::size_t start = end_.load(std::memory_order_acquire) + heard_.size() - copy.size();
        for (std::size_t i = 0; i < copy.size(); ++i)
            copy[i] = heard_[(start + i) % heard_.size()].load(std::memory_order_relaxed);
        return copy;
    }

private:
    static constexpr int most = 4096;

    std::size_t size_ = 512;
    std::array<std::atomic<float>, 4 * most> heard_{};
    std::atomic<std::size_t> end_ = 0;
};

}  // namespace

std::unique_ptr<Processor> processor_for(const Analyser&) { return std::make_unique<AnalyserProcessor>(); }

// Both sides in one go: the left is the real part, the right the imaginary one.
Spectrum::Spectrum(const std::vector<float>& stereo) : bins_(stereo.size() / 4) {
    const std::size_t size = stereo.size() / 2;
    std::vector<Fourier::Complex> wave(size);
    for (std::size_t i = 0; i < size; ++i) {
        const double window =
            0.5 - 0.5 * std::cos(2 * std::numbers::pi * static_cast<double>(i) / static_cast<double>(size));
        wave[i] = Fourier::Complex(stereo[2 * i], stereo[2 * i + 1]) * static_cast<float>(window);
    }
    Fourier(size).transform(wave);
    // The window halves a sine on average and the sine splits over two mirrored bins, which leaves
    // size / 4 in each; the sums below double that. For 512 frames it is 256.
    const double whole = static_cast<double>(size) / 2;  // what a wave at full scale adds up to, twice
    for (std::size_t bin = 1; bin < bins_.size(); ++bin) {
        // For real left and right, the mirrored conjugate is left - i * right: the sum gives twice
        // the left, the difference twice the right. Bin 0 is passed over, as its mirror would be
        // wave[size], beyond the end.
        const Fourier::Complex here = wave[bin], mirrored = std::conj(wave[size - bin]);
        bins_[bin] = {std::abs(here + mirrored) / whole, std::abs(here - mirrored) / whole};
    }
}

Spectrum::Sides Spectrum::loudest(double from_hertz, double to_hertz) const {
    const double width = sound_rate / 2.0 / static_cast<double>(std::max<std::size_t>(1, bins_.size()));
    Sides loudest;
    // Rounded up, so a range that lies between two bins, such as 2.3 to 2.8 widths, finds none.
    const auto first = static_cast<std::size_t>(std::max(1.0, std::ceil(from_hertz / width)));
    for (std::size_t bin = first; bin < bins_.size() && static_cast<double>(bin) * width <= to_hertz; ++bin) {
        loudest.left = std::max(loudest.left, bins_[bin].left);
        loudest.right = std::max(loudest.right, bins_[bin].right);
    }
    return loudest;
}

}  // namespace engine
