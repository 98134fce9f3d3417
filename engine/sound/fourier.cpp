/*
 * Takes waves apart into tones with a fast Fourier transform, and builds the cosine transform on
 * one of half the size. Both work out their turns once, in the constructor, so a wave must have
 * the length given there. Cosines also keeps its folded wave between calls, so one object serves
 * one thread at a time.
 */
#include "engine/sound/fourier.h"

#include <numbers>

namespace engine {

Fourier::Fourier(std::size_t size) {
    for (std::size_t i = 0; i < size / 2; ++i)
        turns_.emplace_back(
            std::polar(1.0, -2 * std::numbers::pi * static_cast<double>(i) / static_cast<double>(size)));
}

void Fourier::transform(std::span<Complex> wave) const {
    const std::size_t size = wave.size();
    // Counts with the bits in reverse: for size 8, i = 1, 2, 3 meets 4, 2, 6. Swapping only if i
    // is less swaps each pair once.
    for (std::size_t i = 1, mirrored = 0; i < size; ++i) {
        std::size_t bit = size / 2;
        for (; mirrored & bit; bit /= 2) mirrored ^= bit;
        mirrored ^= bit;
        if (i < mirrored) std::swap(wave[i], wave[mirrored]);
    }
    for (std::size_t span = 1; span < size; span *= 2)
        for (std::size_t start = 0; start < size; start += 2 * span)
            for (std::size_t i = 0; i < span; ++i) {
                Complex &low = wave[start + i], &high = wave[start + span + i];
                // Shorter spans take bigger strides through the same table: size 8 and span 2 use
                // every second turn.
                const Complex other = product(high, turns_[i * (size / 2 / span)]);
                high = low - other;
                low += other;
            }
}

Cosines::Cosines(std::size_t size) : fourier_(size / 2), folded_(size / 2) {
    for (std::size_t i = 0; i < size / 2; ++i)
        turns_.emplace_back(
            std::polar(1.0, -std::numbers::pi * (static_cast<double>(i) + 0.125) / static_cast<double>(size)));
}

// Half as many complex numbers carry all of it: even places from the front, odd ones from the back.
void Cosines::transform(std::span<float> wave) {
    const std::size_t last = wave.size() - 1;
    // The angle (2i + ½)(2k + ½) is 4ik + i + k + ¼. The Fourier transform does 4ik; the turns
    // before and after it do the rest, with an eighth each.
    for (std::size_t i = 0; i < folded_.size(); ++i)
        folded_[i] = Fourier::product({wave[2 * i], wave[last - 2 * i]}, turns_[i]);
    fourier_.transform(folded_);
    for (std::size_t i = 0; i < folded_.size(); ++i) {
        const Fourier::Complex unfolded = Fourier::product(folded_[i], turns_[i]);
        wave[2 * i] = unfolded.real();
        wave[last - 2 * i] = -unfolded.imag();
    }
}

}  // namespace engine
