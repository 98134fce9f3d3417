// The mixer at its busiest: 32 voices at odd speeds on a bus with every effect. One second of sound is made in each
// round, so 100 ms of time are a tenth of one core.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <deque>
#include <thread>

#include "bench/data.h"
#include "engine/sound/desktop_speaker.h"
#include "engine/sound/sound.h"

namespace {

using namespace engine;

ClipRef noise() {
    std::vector<std::int16_t> samples(3 * sound_rate);
    std::uint32_t number = 1;
    for (std::int16_t& sample : samples) {
        number = number * 1664525 + 1013904223;
        sample = static_cast<std::int16_t>(static_cast<std::int32_t>(number) >> 20);
    }
    const auto frames = static_cast<std::int64_t>(samples.size());
    return std::make_shared<const Clip>(Clip{.frames = frames, .samples = std::move(samples)});
}

void one_second(benchmark::State& state, int voice_count, const std::vector<Effect>& effects) {
    SilentSpeaker speaker;
    Sound sound(speaker);
    Bus& bus = sound.bus("Effects");
    for (const Effect& effect : effects) bus.add(effect);
    const ClipRef clip = noise();
    std::deque<Voice> voices;
    for (int i = 0; i < voice_count; ++i) {
        Voice& voice = voices.emplace_back(sound, "Effects");
        voice.set_speed(0.7 + 0.01 * i);
        voice.play(clip, {.loop = true});
    }
    for (auto _ : state)
        for (int frame = 0; frame < 60; ++frame) sound.update(1.0 / 60);
}

void voices_alone(benchmark::State& state) { one_second(state, 32, {}); }
BENCHMARK(voices_alone)->Unit(benchmark::kMillisecond);

void voices_with_all_effects(benchmark::State& state) {
    Equalizer equalizer;
    equalizer.gain_db.fill(-3);
    one_second(state, 32,
               {Compressor{-20, 4}, equalizer, LowPass{8000}, HighPass{80}, PitchShift{1.25}, Echo{0.35, -10, -10},
                Analyser{2048}});
}
BENCHMARK(voices_with_all_effects)->Unit(benchmark::kMillisecond);

void silence(benchmark::State& state) { one_second(state, 0, {}); }
BENCHMARK(silence)->Unit(benchmark::kMillisecond);

// A song is decoded while it plays: a second of it, and its start.
DecoderRef open_song() {
    static const ClipRef clip = bench::sound(Clip::decode(bench::sound(bench::package().read("audio/music/boss.ogg"))));
    return open_decoder(*clip);
}

void second_of_a_song(benchmark::State& state) {
    const DecoderRef decoder = open_song();
    std::vector<float> heard(2 * sound_rate);
    for (auto _ : state)
        if (decoder->read(heard.data(), sound_rate) < sound_rate) decoder->seek(0);
}
BENCHMARK(second_of_a_song)->Unit(benchmark::kMillisecond);

void start_of_a_song(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(open_song());
}
BENCHMARK(start_of_a_song)->Unit(benchmark::kMillisecond);

// From an event to the mixer's first sample of it, on the device's own thread; the device plays that one buffer (20 ms)
// later. Without a device SDL's dummy keeps the time.
void until_it_is_mixed(benchmark::State& state) {
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    DesktopSpeaker speaker;
    Sound sound(speaker);
    Voice voice(sound);
    const ClipRef clip = noise();
    for (auto _ : state) {
        voice.play(clip);
        while (voice.position() == 0) {
            std::this_thread::yield();
            sound.update(1e-6);
        }
    }
}
BENCHMARK(until_it_is_mixed)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
