#pragma once
// All that is heard. Voices play clips on buses; a bus has a volume and effects, and sends to an earlier one. "Master"
// is the first, and what leaves it is what the player hears.
//     Voice voice(services.sound, "BrackenEffects");
//     voice.play(clip);
// Levels are in decibels: 0 is the clip as it was recorded, silent_db and below is nothing. No change makes a click.
// Without a device everything goes on in silence.
#include <deque>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/signal.h"
#include "engine/sound/speaker.h"

namespace engine {

class Sound;
class Voice;

class Bus {
public:
    const std::string& name() const { return name_; }
    void send_to(const Bus& earlier);
    double volume() const { return volume_; }
    void set_volume(double db);
    bool muted() const { return muted_; }
    void set_muted(bool muted);

    // An effect is known by the number it got here, whatever others do to the same bus. At most eight at a time.
    int add(const Effect& effect);
    void change(int effect, const Effect& settings);  // of the same kind
    void remove(int effect);                          // one that is gone: nothing happens
    Spectrum spectrum(int effect) const;              // what an analyser heard last

private:
    friend class Sound;
    friend class Voice;
    struct Added {
        int number;
        std::shared_ptr<Processor> processor;
    };
    Bus(Sound& sound, int index, std::string name) : sound_(sound), index_(index), name_(std::move(name)) {}
    void tell_level();

    Sound& sound_;
    const int index_;
    const std::string name_;
    double volume_ = 0;
    bool muted_ = false;
    std::vector<Added> effects_;
};

class Sound {
public:
    explicit Sound(Speaker& speaker);
    ~Sound();
    Sound(const Sound&) = delete;
    Sound& operator=(const Sound&) = delete;

    Bus& master() { return *buses_.front(); }
    Bus& bus(std::string_view name);  // a new name makes a bus that sends to "Master"
    Bus* find_bus(std::string_view name);

    void update(double seconds);   // once a frame
    void set_paused(bool paused);  // nobody can hear it now

private:
    friend class Bus;
    friend class Voice;
    void send(const SoundCommand& command);
    void let_go(std::shared_ptr<const void> what);  // once the mixer has taken all commands so far

    struct LetGo {
        std::uint32_t after;  // this many commands
        std::shared_ptr<const void> what;
    };
    Speaker& speaker_;
    std::vector<std::unique_ptr<Bus>> buses_;
    std::array<Voice*, most_voices> voices_{};
    std::uint32_t sent_ = 0, last_serial_ = 0;
    int last_effect_ = 0;
    std::deque<LetGo> let_go_;
};

struct Playback {
    double from = 0;  // seconds
    bool loop = false;
    double loop_from = 0;  // where it goes on after the end
};

// Plays one clip at a time; a new one takes the place of the old.
class Voice {
public:
    explicit Voice(Sound& sound, std::string_view bus = "Master");
    ~Voice();
    Voice(const Voice&) = delete;
    Voice& operator=(const Voice&) = delete;

    void play(ClipRef clip, const Playback& how = {});
    void stop(double fade_seconds = 0);
    void set_paused(bool paused);
    void seek(double seconds);
    void set_volume(double db, double fade_seconds = 0);
    void set_speed(double factor);  // 0.5 to 2, and the pitch with it

    bool playing() const { return clip_ != nullptr; }  // or paused
    double position() const;                           // seconds
    double volume() const { return volume_; }          // where a fade leads
    bool paused() const { return paused_; }

    Signal<> finished;  // the clip came to its end by itself

private:
    friend class Sound;
    void look();  // whether the clip is over
    void drop();

    Sound& sound_;
    const int bus_;
    int index_ = -1;  // none was free: silence
    std::uint32_t serial_ = 0;
    double from_ = 0;  // seconds
    ClipRef clip_;
    DecoderRef decoder_;
    double volume_ = 0, speed_ = 1;
    bool paused_ = false, stopping_ = false;
};

}  // namespace engine
