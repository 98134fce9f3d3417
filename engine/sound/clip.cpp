#include "engine/sound/clip.h"

#include <cstring>

#include "engine/sound/decoder.h"

namespace engine {
namespace {

constexpr int lowest_rate = 8000, highest_rate = 96000;
constexpr std::size_t largest_packed = 1u << 30;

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

Result<ClipRef> keep_packed(Bytes file, Result<Clip> (*read)(ByteView)) {
    Result<Clip> clip = read(file);
    if (!clip) return Error{clip.error()};
    if (clip->frames <= 0 || clip->rate < lowest_rate || clip->rate > highest_rate || clip->channels > 2)
        return Error{"a sound file of an unknown kind"};
    clip->packed = std::move(file);
    return std::make_shared<const Clip>(*std::move(clip));
}

}  // namespace

Result<ClipRef> Clip::decode(Bytes file) {
    const std::string_view text = text_view(file);
    if (text.size() >= 12 && text.starts_with("RIFF") && text.substr(8, 4) == "WAVE") return decode_wav(file);
    if (text.size() > largest_packed) return Error{"a sound file that is too large"};
    if (text.starts_with("OggS")) return keep_packed(std::move(file), read_vorbis);
    if (text.starts_with("ID3") || text.starts_with('\xff')) return keep_packed(std::move(file), read_mp3);
    return Error{"neither WAV nor Ogg Vorbis nor MP3"};
}

ClipRef Clip::live(std::shared_ptr<Feed> feed) {
    constexpr std::int64_t endless = std::int64_t{1} << 50;
    return std::make_shared<const Clip>(Clip{.channels = 2, .frames = endless, .feed = std::move(feed)});
}

}  // namespace engine
