// What an MP3 file tells of itself: it has no table of contents, so the heads of all its frames are counted.
#include "engine/sound/decoder.h"

namespace engine {
namespace {

struct Head {  // of a frame that is decoded by itself, 4 bytes
    int rate = 0, channels = 2;
    int samples = 0;       // for each channel
    std::size_t size = 0;  // bytes, with the head
    int side = 0;          // bytes between the head and the sound

    static std::optional<Head> read(ByteView file, std::size_t at) {
        constexpr int kilobits[2][14] = {{8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160},
                                         {32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320}};
        constexpr int rates[] = {44100, 48000, 32000};
        if (at + 4 > file.size() || file[at] != 0xff || (file[at + 1] & 0xe6) != 0xe2) return {};
        const int version = file[at + 1] >> 3 & 3;  // 3: the first, 2: at half of the rate, 0: at a quarter
        const int bits = file[at + 2] >> 4, rate = file[at + 2] >> 2 & 3, padding = file[at + 2] >> 1 & 1;
        if (version == 1 || bits == 0 || bits == 15 || rate == 3) return {};
        const bool first = version == 3, mono = file[at + 3] >> 6 == 3;
        Head head{.rate = rates[rate] / (first          ? 1
                                         : version == 2 ? 2
                                                        : 4),
                  .channels = mono ? 1 : 2,
                  .samples = first ? 1152 : 576,
                  .side = first ? (mono ? 17 : 32) : (mono ? 9 : 17)};
        head.size = static_cast<std::size_t>(head.samples / 8 * 1000 * kilobits[first][bits - 1] / head.rate + padding);
        return head;
    }
};

// Song and player are named there, and pictures shown.
std::size_t end_of_tag(ByteView file) {
    if (file.size() < 10 || !text_view(file).starts_with("ID3")) return 0;
    std::size_t size = 0;
    for (std::size_t at = 6; at < 10; ++at) size = size << 7 | (file[at] & 127);
    return 10 + size;
}

}  // namespace

Result<Clip> read_mp3(ByteView file) {
    constexpr std::size_t longest_search = 4096;  // bytes, for the first frame
    std::size_t at = end_of_tag(file);
    const std::size_t end = at + longest_search;
    std::optional<Head> first;
    for (; at < end && !first; ++at)
        if (const auto head = Head::read(file, at); head && Head::read(file, at + head->size)) first = head, --at;
    if (!first) return Error{"a damaged MP3 file"};

    // An encoder's notes lie in a frame without sound.
    const std::string_view notes = text_view(file).substr(at + 4 + static_cast<std::size_t>(first->side), 4);
    if (notes == "Xing" || notes == "Info") at += first->size;

    Clip clip{.rate = first->rate, .channels = first->channels};
    for (auto head = Head::read(file, at); head && at + head->size <= file.size(); head = Head::read(file, at)) {
        clip.frames += head->samples;
        at += head->size;
    }
    return clip;
}

}  // namespace engine
