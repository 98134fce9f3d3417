#include "game/radio/pcm_stream.h"

#include <cstring>

namespace game {
namespace {

constexpr int buffered = 5760;  // frames: 0.12 s

}  // namespace

void PcmStream::start() {
    feed_ = std::make_shared<engine::Feed>(buffered);
    voice_.play(engine::Clip::live(feed_));
}

int PcmStream::room() const { return feed_ && running() ? std::min(most_frames, feed_->room()) : 0; }

void PcmStream::push(std::span<const float> stereo) {
    if (feed_) feed_->give(stereo.data(), static_cast<int>(stereo.size() / 2));
}

void PcmStream::push_samples(engine::ByteView pcm) {
    floats_.resize(pcm.size() / 4 * 2);
    for (std::size_t i = 0; i < floats_.size(); ++i) {
        std::int16_t sample;  // little-endian, as all our machines are
        std::memcpy(&sample, pcm.data() + 2 * i, sizeof sample);
        floats_[i] = static_cast<float>(sample) / 32768;
    }
    push(floats_);
}

}  // namespace game
