#pragma once
// Adds up what the voices play, bus by bus. It runs wherever the sound is needed, mostly on a thread of its own that
// must never wait: so it neither locks nor takes or gives back memory. It is told everything by commands, and whoever
// sends one keeps what it points to until `Report::taken` has counted a later command that lets it go.
#include <array>
#include <atomic>
#include <cstdint>
#include <variant>

#include "engine/sound/clip_reader.h"
#include "engine/sound/effects.h"
#include "engine/sound/level.h"

namespace engine {

namespace sound_command {

struct Play {  // what the voice played before ends
    int voice, bus;
    std::uint32_t serial;  // told by the report when the clip is over
    const Clip* clip;
    Decoder* decoder;              // for this voice alone; null: the clip needs none
    std::int64_t from, loop_from;  // frames
    double volume_db, speed;
    bool paused;
    bool loops() const { return loop_from != ClipReader::no_loop; }
};
struct Stop {
    int voice;
    double fade;  // seconds
};
struct Pause {
    int voice;
    bool paused;
};
struct Seek {
    int voice;
    double seconds;
};
struct Volume {
    int voice;
    double db, fade;
};
struct Speed {
    int voice;
    double factor;
};
struct BusLevel {
    int bus;
    float gain;
};
struct SendBus {
    int bus, to;
};
struct AddEffect {
    int bus, effect;
    Processor* processor;
    Effect settings;  // for a mixer that can't reach the processor
};
struct ChangeEffect {
    int bus, effect;
    Effect settings;
};
struct RemoveEffect {
    int bus, effect;
};

}  // namespace sound_command

using SoundCommand =
    std::variant<sound_command::Play, sound_command::Stop, sound_command::Pause, sound_command::Seek,
                 sound_command::Volume, sound_command::Speed, sound_command::BusLevel, sound_command::SendBus,
                 sound_command::AddEffect, sound_command::ChangeEffect, sound_command::RemoveEffect>;

constexpr int most_voices = 64, most_buses = 16, most_effects = 8;  // effects on one bus

// What the mixer tells, readable at any time.
struct SoundReport {
    struct Voice {
        std::atomic<std::uint32_t> ended = 0;    // serial of the last clip that came to its end
        std::atomic<std::uint32_t> playing = 0;  // the one that the position is of
        std::atomic<double> position = 0;        // seconds into the clip
    };
    std::atomic<std::uint32_t> taken = 0;  // commands so far
    std::array<Voice, most_voices> voices;
};

class Mixer {
public:
    Mixer() = default;
    Mixer(const Mixer&) = delete;
    Mixer& operator=(const Mixer&) = delete;

    void take(const SoundCommand& command);
    void render(float* stereo, int frames);  // the next ones, at 48 kHz, within -1 and 1
    const SoundReport& report() const { return report_; }

private:
    static constexpr int block = 128;  // frames mixed at once

    // No wave may jump: where it would, what is missing fades out within this time.
    static constexpr int smooth = 192;  // frames

    class Voice {
    public:
        void play(const sound_command::Play& start);
        void stop(double fade);
        void pause(bool paused);
        void seek(double seconds);
        void set_volume(double db, double fade);
        void set_speed(double factor);

        int bus() const { return bus_; }
        bool silent() const { return !clip_.clip() && missing_left_ == 0 && !jumped_; }
        void add_to(float* stereo, int frames, SoundReport::Voice& report);

    private:
        void jump_to(double frame);
        void read(float* stereo, int frames);
        void fetch(int frames);
        void move_on(int frames);
        void level(float* stereo, int frames);
        void smoothen(float* stereo, int frames);

        ClipReader clip_;
        int bus_ = 0;
        std::uint32_t serial_ = 0;
        bool paused_ = false, jumped_ = false;
        bool stopping_ = false;  // at the end of the fade

        // Frames of the clip around the place that is heard; the mixer reads between them.
        std::array<float, 2 * (4 * block + 8)> window_;
        int held_ = 0;
        int end_ = -1;  // where in the window the clip is over
        double at_ = 1, speed_ = 1, step_ = 1;
        double heard_ = 0;  // frames into the clip

        double db_ = 0, wanted_db_ = 0;
        int fade_left_ = 0;  // frames
        float gain_ = 1;

        std::array<float, 2> last_{}, missing_{};
        int missing_left_ = 0;
    };

    struct Bus {
        int to = 0;
        float gain = 1, wanted_gain = 1;
        struct Slot {
            int effect;
            Processor* processor;
        };
        void add(const sound_command::AddEffect& effect);
        void change(const sound_command::ChangeEffect& effect);
        void remove(int effect);

        std::array<Slot, most_effects> effects{};
        int effect_count = 0;
        std::array<float, 2 * block> stereo{};
    };

    void mix(float* stereo, int frames);

    std::array<Voice, most_voices> voices_;
    std::array<Bus, most_buses> buses_;
    SoundReport report_;
};

}  // namespace engine
