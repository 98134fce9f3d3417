#pragma once
// What an audio plugin delivers piece by piece, on its way to a voice.
#include <span>

#include "engine/sound/sound.h"

namespace game {

class PcmStream {
public:
    explicit PcmStream(engine::Voice& voice) : voice_(voice) {}

    void start();  // anew
    void stop() { voice_.stop(); }
    bool running() const { return voice_.playing(); }
    void set_paused(bool paused) { voice_.set_paused(paused); }
    double position() const { return voice_.position(); }  // seconds since the start

    int room() const;                          // frames that it takes now
    void push(std::span<const float> stereo);  // what finds no room is lost
    void push_samples(engine::ByteView pcm);   // of 16 bits
    static constexpr int most_frames = 8192;   // that are moved in one frame of the game

private:
    engine::Voice& voice_;
    std::shared_ptr<engine::Feed> feed_;
    std::vector<float> floats_;
};

}  // namespace game
