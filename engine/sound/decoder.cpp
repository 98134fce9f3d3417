#include "engine/sound/decoder.h"

#include <algorithm>
#include <cmath>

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

ClipRef unpack(const ClipRef& clip) {
    const DecoderRef decoder = clip->feed ? nullptr : open_decoder(*clip);
    if (!decoder) return clip;
    std::vector<float> stereo(2 * static_cast<std::size_t>(clip->frames));
    decoder->read(stereo.data(), static_cast<int>(clip->frames));
    Clip ready{.rate = clip->rate, .channels = clip->channels, .frames = clip->frames, .loops = clip->loops};
    ready.samples.reserve(stereo.size());
    for (std::size_t i = 0; i < stereo.size(); i += clip->channels == 1 ? 2 : 1)
        ready.samples.push_back(static_cast<std::int16_t>(std::lround(std::clamp(stereo[i], -1.f, 1.f) * 32767)));
    return std::make_shared<const Clip>(std::move(ready));
}

}  // namespace engine
