#pragma once
// Plays the shared radio as long as it exists. The disc jockey works two decks on the server; this one follows what is
// told of them every two seconds, so that all who listen hear the same at the same time.
#include <set>

#include "game/radio/native_deck.h"
#include "game/radio/radio_meter.h"
#include "game/radio/radio_program.h"
#include "game/settings/preferences.h"

namespace game {

class Radio {
public:
    Radio(engine::Services& services, WorldConnection& connection, const Preferences& preferences,
          const RadioMeter::Tuning& tuning, engine::AudioPlugin* plugin = engine::device_audio_plugin());
    ~Radio();

    void update(double dt, double gain = 1);                                         // each frame
    const RadioProgram* program() const { return program_ ? &*program_ : nullptr; }  // null: nothing heard of it yet
    const Envelope& envelope() const { return meter_.envelope(); }

private:
    struct Tone {  // what the effects of a deck are set to
        double low = 0, mid = 0, high = 0, filter = 0, echo = 0, delay = 0, pitch = 1;
        friend bool operator==(const Tone&, const Tone&) = default;
    };
    struct Deck {
        Deck(engine::Sound& sound, engine::Bus& out, int side, engine::AudioPlugin* plugin);
        ~Deck();
        void set(const Tone& wanted);
        void rest();
        bool decoded() const { return native && native->decodes(); }

        const std::unique_ptr<NativeDeck> native;  // where the device has an audio plugin
        engine::Bus& bus;
        const int equalizer, pitch, low_pass, high_pass, echo;
        Tone tone;
        engine::Voice voice;
        std::string track;     // what it holds or waits for
        engine::ClipRef clip;  // null: not there, or not for the game to decode
        std::string source;    // that the plugin decodes: its address
        std::int64_t sought_at = 0;
        engine::Tasks loading;
    };

    engine::Task<> poll();
    engine::Task<> prepare(Deck& deck, RadioProgram::Track track);
    engine::Task<> prepare_native(Deck& deck, RadioProgram::Track track);
    void follow(std::size_t index, double now);
    double keep_place(Deck& deck, double place, bool plays);
    bool fresh() const;
    bool plays(const RadioProgram::Deck& deck, double now) const;

    engine::Services& services_;
    WorldConnection& connection_;
    const Preferences& preferences_;
    WorldSongs songs_;
    engine::Bus &music_, &bus_;
    const int limiter_;
    RadioMeter meter_;
    std::array<Deck, 2> decks_;
    std::set<std::string> formats_;       // that the plugin decodes
    std::set<std::string> failed_;        // addresses that it couldn't
    std::optional<LiveStation> station_;  // in place of the decks, where the device can hear it
    std::optional<RadioProgram> program_;
    double server_offset_ = 0;  // milliseconds from the wall clock to the server's
    std::int64_t heard_at_ = 0, next_poll_ = 0;
    engine::Tasks polls_;
};

}  // namespace game
