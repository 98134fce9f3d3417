#include "local_world/song_file.h"

#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <memory>
#include <vector>

#include "engine/base/digest.h"

namespace local_world {

using engine::Error;
using engine::Result;

namespace {

constexpr double longest_minutes = 30;
constexpr std::size_t largest_song = 32 << 20;  // that a game fetches
constexpr int lowest_rate = 8000, highest_rate = 96000;
constexpr float silence = 1e-4f;

using SoundFile = std::unique_ptr<SNDFILE, decltype(&sf_close)>;

constexpr std::string_view broken = "We can't play this file. Save it as MP3 and try again.",
                           no_room = "No room for more songs. Tell whoever runs this world.";

// Its length in frames.
Result<sf_count_t> copy_sound(SNDFILE* in, const SF_INFO& info, SNDFILE* out, const std::atomic<bool>& stopping) {
    constexpr sf_count_t part_frames = 4096;
    const auto most = static_cast<sf_count_t>(longest_minutes * 60 * info.samplerate);
    std::vector<float> part(static_cast<std::size_t>(part_frames * info.channels));
    sf_count_t frames = 0;
    float loudest = 0;
    while (const sf_count_t count = sf_readf_float(in, part.data(), part_frames)) {
        if (stopping) return Error{"Part of the song got lost. Upload it again."};
        frames += count;
        if (frames > most) return Error{"Longer than 30 minutes. Cut it into two songs."};
        for (float& sample : part) {
            sample = std::isfinite(sample) ? std::clamp(sample, -1.f, 1.f) : 0;
            loudest = std::max(loudest, std::abs(sample));
        }
        if (sf_writef_float(out, part.data(), count) != count) return Error{std::string(no_room)};
    }
    if (loudest < silence) return Error{"There's no music in this file. Choose another."};
    return frames;
}

}  // namespace

Result<SongFile> write_song(const std::filesystem::path& sent, const std::filesystem::path& song,
                            const std::atomic<bool>& stopping) {
    SF_INFO info{};
    const SoundFile in(sf_open(sent.c_str(), SFM_READ, &info), sf_close);
    if (!in || info.channels < 1 || info.channels > 2 || info.samplerate < lowest_rate ||
        info.samplerate > highest_rate)
        return Error{std::string(broken)};
    SF_INFO format{};
    format.samplerate = info.samplerate;
    format.channels = info.channels;
    format.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    SoundFile out(sf_open(song.c_str(), SFM_WRITE, &format), sf_close);
    if (!out) return Error{std::string(no_room)};
    double quality = 0.4;  // half an hour of noise is still smaller than what a game fetches
    sf_command(out.get(), SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    const Result<sf_count_t> frames = copy_sound(in.get(), info, out.get(), stopping);
    out.reset();
    if (!frames) return Error{frames.error()};

    SF_INFO written{};
    const SoundFile check(sf_open(song.c_str(), SFM_READ, &written), sf_close);
    std::ifstream file(song, std::ios::binary);
    const std::string content(std::istreambuf_iterator<char>(file), {});
    if (!check || written.frames != *frames || content.size() > largest_song) return Error{std::string(no_room)};
    return SongFile{.seconds = static_cast<double>(*frames) / info.samplerate,
                    .bytes = static_cast<std::int64_t>(content.size()),
                    .sha256 = engine::sha256_hex(content)};
}

}  // namespace local_world
