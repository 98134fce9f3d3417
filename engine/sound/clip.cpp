#include "engine/sound/clip.h"

#include <cstring>

#define STB_VORBIS_HEADER_ONLY
#define STB_VORBIS_NO_STDIO
#define STB_VORBIS_NO_PUSHDATA_API
#include <stb/stb_vorbis.h>

namespace engine {
namespace {

constexpr int lowest_rate = 8000, highest_rate = 96000;

template <class Number>
Number number_at(ByteView bytes, std::size_t at) {  // little-endian, as all our machines are
    Number number;
    std::memcpy(&number, bytes.data() + at, sizeof number);
    return number;
}

Result<ClipRef> decode_wav(ByteView file) {
    Clip clip{.rate = 0};
    for (std::size_t at = 12; at + 8 <= file.size();) {
        const std::string_view name = text_view(file.subspan(at, 4));
        const std::size_t size = std::min<std::size_t>(number_at<std::uint32_t>(file, at + 4), file.size() - at - 8);
        const ByteView chunk = file.subspan(at + 8, size);
        if (name == "fmt " && size >= 16) {
            constexpr int pcm = 1;
            if (number_at<std::uint16_t>(chunk, 0) != pcm || number_at<std::uint16_t>(chunk, 14) != 16)
                return Error{"only WAV with samples of 16 bits can be played"};
            clip.channels = number_at<std::uint16_t>(chunk, 2);
            clip.rate = static_cast<int>(std::min<std::uint32_t>(number_at<std::uint32_t>(chunk, 4), 1 << 30));
        } else if (name == "smpl" && size >= 32) {
            clip.loops = number_at<std::uint32_t>(chunk, 28) > 0;
        } else if (name == "data") {
            clip.samples.resize(size / 2);
            if (!clip.samples.empty()) std::memcpy(clip.samples.data(), chunk.data(), 2 * clip.samples.size());
        }
        at += 8 + size + size % 2;
    }
    if (clip.channels < 1 || clip.channels > 2 || clip.rate < lowest_rate || clip.rate > highest_rate)
        return Error{"a WAV file of an unknown kind"};
    clip.frames = static_cast<std::int64_t>(clip.samples.size()) / clip.channels;
    if (clip.frames == 0) return Error{"a WAV file without sound"};
    return std::make_shared<const Clip>(std::move(clip));
}

Result<ClipRef> open_vorbis(Bytes file) {
    int error = 0;
    stb_vorbis* vorbis = stb_vorbis_open_memory(file.data(), static_cast<int>(file.size()), &error, nullptr);
    if (!vorbis) return Error{"a damaged Ogg Vorbis file"};
    const stb_vorbis_info info = stb_vorbis_get_info(vorbis);
    Clip clip{.rate = static_cast<int>(info.sample_rate),
              .channels = info.channels,
              .frames = stb_vorbis_stream_length_in_samples(vorbis)};
    stb_vorbis_close(vorbis);
    if (clip.frames <= 0 || clip.rate < lowest_rate || clip.rate > highest_rate || clip.channels > 2)
        return Error{"a damaged Ogg Vorbis file"};
    clip.packed = std::move(file);
    return std::make_shared<const Clip>(std::move(clip));
}

}  // namespace

Result<ClipRef> Clip::decode(Bytes file) {
    const std::string_view text = text_view(file);
    if (text.size() >= 12 && text.starts_with("RIFF") && text.substr(8, 4) == "WAVE") return decode_wav(file);
    if (text.starts_with("OggS") && text.size() < (1u << 30)) return open_vorbis(std::move(file));
    return Error{"neither WAV nor Ogg Vorbis"};
}

}  // namespace engine
