// Ogg Vorbis, and the body of its packaged decoder.
#define STB_VORBIS_NO_STDIO
#define STB_VORBIS_NO_PUSHDATA_API
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wall"
#pragma GCC diagnostic ignored "-Wextra"
#pragma GCC diagnostic ignored "-Wshadow"
#pragma GCC diagnostic ignored "-Wpedantic"
#include <stb/stb_vorbis.h>
#pragma GCC diagnostic pop

#include "engine/sound/decoder.h"

namespace engine {
namespace {

using Vorbis = std::unique_ptr<stb_vorbis, decltype(&stb_vorbis_close)>;

Vorbis open(ByteView file) {
    int error = 0;
    return {stb_vorbis_open_memory(file.data(), static_cast<int>(file.size()), &error, nullptr), stb_vorbis_close};
}

class VorbisDecoder final : public Decoder {
public:
    explicit VorbisDecoder(Vorbis vorbis) : vorbis_(std::move(vorbis)) {}
    void seek(std::int64_t frame) override { stb_vorbis_seek(vorbis_.get(), static_cast<unsigned>(frame)); }
    int read(float* stereo, int frames) override {
        const int came = stb_vorbis_get_samples_float_interleaved(vorbis_.get(), 2, stereo, 2 * frames);
        if (stb_vorbis_get_info(vorbis_.get()).channels == 1)
            for (int frame = 0; frame < came; ++frame) stereo[2 * frame + 1] = stereo[2 * frame];
        return came;
    }

private:
    const Vorbis vorbis_;
};

}  // namespace

Result<Clip> read_vorbis(ByteView file) {
    const Vorbis vorbis = open(file);
    if (!vorbis) return Error{"a damaged Ogg Vorbis file"};
    const stb_vorbis_info info = stb_vorbis_get_info(vorbis.get());
    return Clip{.rate = static_cast<int>(info.sample_rate),
                .channels = info.channels,
                .frames = stb_vorbis_stream_length_in_samples(vorbis.get())};
}

DecoderRef decode_vorbis(ByteView file) {
    Vorbis vorbis = open(file);
    return vorbis ? std::make_shared<VorbisDecoder>(std::move(vorbis)) : nullptr;
}

}  // namespace engine
