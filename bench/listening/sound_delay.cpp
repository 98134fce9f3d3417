// How long a sound takes from the call that plays it to the loudspeaker: this plays short tones and listens to them
// through the machine's own recording device, which has to hear what the machine plays ("monitor" or a cable).
//     sound_delay [SECONDS]
#include <SDL.h>
#include <fmt/format.h>

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <thread>

#include "engine/sound/desktop_speaker.h"
#include "engine/sound/sound.h"

namespace {

using namespace engine;
using Clock = std::chrono::steady_clock;

// Plays a short tone again and again through Sound and the speaker while a recording device
// listens on SDL's audio thread, then prints the least, middle and greatest delay. In each round
// main clears the microphone's mark, notes the time, plays the clip and waits; the recording
// callback meanwhile stores when it first heard something loud. That mark is an atomic number,
// since two threads share it. A round whose mark isn't later than its start counts as lost.
ClipRef tone() {
    std::vector<std::int16_t> samples(sound_rate / 20);
    // The sign flips every 24 samples: 0 to 23 are -16000, 24 to 47 are 16000. A square wave is at
    // its full level from the first sample, so its beginning is sharp enough to be timed.
    for (std::size_t i = 0; i < samples.size(); ++i) samples[i] = i / 24 % 2 ? 16000 : -16000;
    const auto frames = static_cast<std::int64_t>(samples.size());
    return std::make_shared<const Clip>(Clip{.frames = frames, .samples = std::move(samples)});
}

// When something was heard last that silence preceded.
class Microphone {
public:
    Microphone() {
        SDL_AudioSpec wanted{};
        wanted.freq = sound_rate;
        wanted.format = AUDIO_F32SYS;
        wanted.channels = 1;
        wanted.samples = 64;
        wanted.userdata = this;
        wanted.callback = [](void* self, Uint8* bytes, int size) {
            static_cast<Microphone*>(self)->hear(reinterpret_cast<const float*>(bytes), size / int(sizeof(float)));
        };
        // The 1 asks for a recording device, and allowing no changes makes SDL convert to the
        // wanted format, so the callback can read mono floats. It yields 0 on failure, and a
        // device that opens stays paused until the next line.
        device_ = SDL_OpenAudioDevice(nullptr, 1, &wanted, nullptr, 0);
        SDL_PauseAudioDevice(device_, 0);
    }
    ~Microphone() { SDL_CloseAudioDevice(device_); }

    bool works() const { return device_ != 0; }
    void forget() { heard_ = 0; }
    Clock::duration heard() const { return Clock::duration(heard_); }  // since the clock's start; 0: nothing

private:
    // Takes the buffer's last sample as heard now and counts back from there: in a buffer of 64, a
    // loud sample at 16 came 48 / sound_rate seconds earlier.
    void hear(const float* samples, int count) {
        const Clock::duration now = Clock::now().time_since_epoch();
        for (int i = 0; i < count; ++i) {
            if (std::abs(samples[i]) < 0.05f) continue;
            const std::chrono::duration<double> later(static_cast<double>(count - i) / sound_rate);
            Clock::rep none = 0;
            // Succeeds only while the mark is 0, so the first loud sample after forget() stays,
            // and later buffers of the same tone can't move it.
            heard_.compare_exchange_strong(none, (now - std::chrono::duration_cast<Clock::duration>(later)).count());
            return;
        }
    }

    SDL_AudioDeviceID device_ = 0;
    std::atomic<Clock::rep> heard_ = 0;
};

}  // namespace

int main(int count, char** words) {
    const double seconds = count > 1 ? std::atof(words[1]) : 20;
    DesktopSpeaker speaker;
    Sound sound(speaker);
    Voice voice(sound);
    Microphone microphone;
    if (!microphone.works()) return fmt::print("Nothing records here: {}\n", SDL_GetError()), 1;

    const ClipRef clip = tone();
    const auto wait = [&](int msec) {
        std::this_thread::sleep_for(std::chrono::milliseconds(msec));
        sound.update(msec / 1000.0);
    };
    wait(1000);
    std::vector<double> delays;
    int lost = 0;
    for (const auto end = Clock::now() + std::chrono::duration<double>(seconds); Clock::now() < end;) {
        microphone.forget();
        const Clock::duration start = Clock::now().time_since_epoch();
        voice.play(clip);
        // Lasts 200 to 216 ms, well over the tone's 50, and varies so that the tones don't keep
        // one rhythm.
        wait(200 + std::rand() % 17);
        // Covers both an untouched mark, which is 0, and one set between forget() and the start.
        if (microphone.heard() <= start)
            ++lost;
        else
            delays.push_back(std::chrono::duration<double, std::milli>(microphone.heard() - start).count());
    }
    if (delays.empty()) return fmt::print("The recording device doesn't hear what is played\n"), 1;
    std::sort(delays.begin(), delays.end());
    fmt::print("{} tones, {} not heard: {:.1f} ms at least, {:.1f} mostly, {:.1f} at most\n", delays.size(), lost,
               delays.front(), delays[delays.size() / 2], delays.back());
}
