/*
 * Makes tones and clips, and plays a Sound into memory instead of a device. Sound advances in
 * listen(), which clears what was recorded, updates in steps of 10 ms and returns the left side,
 * so one call goes on where the last one stopped. The static methods then measure the level, pitch
 * and steps of those samples.
 */
#pragma once
// Sound that a test plays into memory, and how it listens.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <numbers>

#include "engine/sound/sound.h"

namespace engine {

inline std::vector<std::int16_t> tone(double hertz, double seconds, double level = 0.5, int rate = sound_rate) {
    std::vector<std::int16_t> samples(static_cast<std::size_t>(std::lround(seconds * rate)));
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] = static_cast<std::int16_t>(
            std::lround(32767 * level * std::sin(2 * std::numbers::pi * hertz * static_cast<double>(i) / rate)));
    return samples;
}

inline ClipRef clip_of(std::vector<std::int16_t> samples, int rate = sound_rate) {
    const auto frames = static_cast<std::int64_t>(samples.size());
    return std::make_shared<const Clip>(Clip{.rate = rate, .frames = frames, .samples = std::move(samples)});
}

struct Listening : testing::Test {
    Listening() { speaker.record_into(&heard); }

    // What is heard from now on, on the left.
    std::vector<float> listen(double seconds) {
        heard.clear();
        // Rounds to whole steps of 10 ms: 0.0503 s is heard as 0.05.
        for (int frame = 0; frame < std::lround(seconds * 100); ++frame) sound.update(0.01);
        std::vector<float> left;
        for (std::size_t i = 0; i < heard.size(); i += 2) left.push_back(heard[i]);
        return left;
    }

    // The mean square of a sine is half its peak squared: a peak of 0.5 gives 0.125, and the root
    // of twice that is 0.5 again.
    static double level(std::span<const float> heard) {  // of a steady tone: its peak
        double sum = 0;
        for (const float sample : heard) sum += sample * sample;
        return std::sqrt(2 * sum / static_cast<double>(heard.size()));
    }
    static double pitch(std::span<const float> heard) {
        // Counts the waves by their rises through zero, so a short stretch gives a coarse result.
        int rises = 0;
        for (std::size_t i = 1; i < heard.size(); ++i) rises += heard[i - 1] < 0 && heard[i] >= 0;
        return rises * double(sound_rate) / static_cast<double>(heard.size());
    }
    static double largest_step(std::span<const float> heard, float before = 0) {
        double largest = 0;
        for (const float sample : heard)
            largest = std::max<double>(largest, std::abs(sample - std::exchange(before, sample)));
        return largest;
    }

    // Declared before the speaker that writes into it, and so destroyed after it.
    std::vector<float> heard;
    SilentSpeaker speaker;
    Sound sound{speaker};
};

}  // namespace engine
