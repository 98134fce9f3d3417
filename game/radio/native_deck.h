#pragma once
// The part of a deck that the device's audio plugin does: it works the sound of every track, and decodes those that the
// game can't. The deck itself plays into a mixer that nobody hears.
#include <set>

#include "engine/sound/audio_plugin.h"
#include "game/radio/pcm_stream.h"
#include "game/sound/world_songs.h"

namespace game {

// The formats that a plugin decodes, by the names that tracks use for them.
std::set<std::string> formats_of(engine::AudioPlugin& plugin);

// The formats of a track that can be played, in the order in which they are tried.
std::vector<std::string> codec_order(const WorldSongs::Sources& sources, const std::set<std::string>& decoded);

class NativeDeck {
public:
    NativeDeck(engine::AudioPlugin& plugin, int deck, engine::Sound& sound, const std::string& bus);
    ~NativeDeck() { stop(); }
    engine::Sound& unheard() { return unheard_; }  // for the deck

    void prepare() { plugin_.deck_reset(deck_); }                             // for another track
    void start(engine::Voice& player, std::string file, double seconds = 0);  // to decode it
    void stop();
    bool decodes() const { return decoded_.has_value(); }
    void seek(double seconds);
    double position() const { return origin_ + decoded_->position(); }  // seconds
    std::optional<std::string> decode(bool playing);                    // each frame; a text tells why it can't

    struct Controls {
        double low = 0, mid = 0, high = 0, trim = 0;  // dB
        double filter = 0, echo = 0;
        double delay = 0;  // seconds
    };
    void work(const Controls& controls, double volume_db);  // each frame while the deck plays
    void rest() { worked_.stop(); }

private:
    engine::AudioPlugin& plugin_;
    const int deck_;
    engine::SilentSpeaker nowhere_;
    engine::Sound unheard_{nowhere_};
    engine::Voice output_;
    PcmStream worked_;
    std::optional<PcmStream> decoded_;  // null: the game decodes, or nobody
    std::string file_;
    double origin_ = 0;  // seconds into the file where it was started
    int revision_ = 0;
    std::vector<float> frames_;
};

}  // namespace game
