#pragma once
// What a device's own sound program can do beyond ours: decode more formats, work the sound of a deck, and listen to a
// live station. It works on threads of its own and is asked once a frame. States and settings are JSON texts; sound is
// stereo at 48 kHz, in samples of 16 bits, or of floats where a deck is worked. Each start has a number, which the
// state names, so that nobody takes old news for new. Files are the player's own, by name: whoever brings the game to
// such a device knows where it keeps them.
#include <string>

#include "engine/base/bytes.h"

namespace engine {

class AudioPlugin {
public:
    virtual ~AudioPlugin() = default;
    virtual std::string capabilities() = 0;

    virtual void decoder_start(int deck, const std::string& file, double seconds, int revision) = 0;
    virtual void decoder_stop(int deck) = 0;
    virtual std::string decoder_state(int deck) = 0;
    virtual void decoder_pause(int deck, bool paused) = 0;
    virtual Bytes decoder_read_pcm(int deck, int most_frames) = 0;

    virtual void deck_reset(int deck) = 0;
    virtual void deck_set_controls(int deck, const std::string& controls) = 0;
    virtual Bytes deck_process_pcm(int deck, ByteView pcm) = 0;

    virtual void sfu_connect(const std::string& url, const std::string& token, const std::string& epoch,
                             int revision) = 0;
    virtual void sfu_disconnect() = 0;
    virtual std::string sfu_state() = 0;
    virtual Bytes sfu_read_pcm(int most_frames) = 0;
};

AudioPlugin* device_audio_plugin();  // null: this device has none

}  // namespace engine
