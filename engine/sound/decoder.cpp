#include "engine/sound/decoder.h"

#include <algorithm>

namespace engine {
namespace {

class FeedDecoder final : public Decoder {
public:
    explicit FeedDecoder(Feed& feed) : feed_(feed) {}
    void seek(std::int64_t) override {}
    int read(float* stereo, int frames) override {
        const int came = feed_.take(stereo, frames);
        std::fill_n(stereo + 2 * came, 2 * (frames - came), 0.f);
        return frames;
    }

private:
    Feed& feed_;
};

}  // namespace

DecoderRef open_decoder(const Clip& clip) {
    if (clip.feed) return std::make_shared<FeedDecoder>(*clip.feed);
    if (clip.packed.empty()) return nullptr;
    return text_view(clip.packed).starts_with("OggS") ? decode_vorbis(clip.packed) : decode_mp3(clip.packed);
}

}  // namespace engine
