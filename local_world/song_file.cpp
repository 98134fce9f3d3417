#include "local_world/song_file.h"

#include <fcntl.h>
#include <sndfile.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <memory>
#include <vector>

#include "engine/base/digest.h"

namespace local_world {

using engine::Error;
using engine::Result;

namespace {

constexpr int rate = 48000, channels = 2;  // as games mix
constexpr sf_count_t longest_minutes = 30, longest_frames = longest_minutes * 60 * rate;
constexpr std::size_t largest_song = 32 << 20;  // that a game fetches
constexpr float silence = 1e-4f;

using SoundFile = std::unique_ptr<SNDFILE, decltype(&sf_close)>;

constexpr std::string_view broken = "We can't play this file. Save it as MP3 and try again.",
                           no_room = "No room for more songs. Tell whoever runs this world.";

// Reads only what songs are made of: nothing that leads to other files or into the network.
constexpr char reading[] =
    "ulimit -t 60; ulimit -v 1048576; exec ffmpeg -v quiet -nostdin -threads 1 -protocol_whitelist file"
    " -format_whitelist aac,aiff,au,caf,flac,m4a,mp3,ogg,w64,wav,webm"
    " -codec_whitelist aac,alac,flac,mp3float,opus,vorbis,pcm_alaw,pcm_mulaw,pcm_s8,pcm_u8,pcm_s16be,pcm_s16le,"
    "pcm_s24be,pcm_s24le,pcm_s32be,pcm_s32le,pcm_f32be,pcm_f32le,pcm_f64be,pcm_f64le"
    " -i \"file:$1\" -map 0:a:0 -f f32le -ac 2 -ar 48000 -";

// Whatever a song is, as samples. A program of its own reads it, with little time and memory: what a forged file does
// to that one, it does to nobody else.
class SongReader {
public:
    explicit SongReader(const std::filesystem::path& song) {
        int ends[2];
        if (pipe2(ends, O_CLOEXEC) != 0) return;
        samples_.reset(fdopen(ends[0], "rb"));
        const char* const words[] = {"sh", "-c", reading, "sh", song.c_str(), nullptr};
        char* const no_surroundings[] = {nullptr};
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_adddup2(&files, ends[1], STDOUT_FILENO);
        posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);  // or it holds the players' connections
        if (posix_spawn(&program_, "/bin/sh", &files, nullptr, const_cast<char* const*>(words), no_surroundings) != 0)
            program_ = 0;
        posix_spawn_file_actions_destroy(&files);
        close(ends[1]);
    }
    ~SongReader() { (void)finish(); }
    SongReader(const SongReader&) = delete;
    SongReader& operator=(const SongReader&) = delete;

    // How many frames there were; 0: no more.
    std::size_t read(std::vector<float>& part) {
        return samples_ ? std::fread(part.data(), sizeof(float) * channels, part.size() / channels, samples_.get()) : 0;
    }
    // Whether all went well. A program that nobody listens to ends.
    bool finish() {
        samples_.reset();
        int status = -1;
        if (const pid_t program = std::exchange(program_, 0); program != 0) waitpid(program, &status, 0);
        return status == 0;
    }

private:
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> samples_{nullptr, std::fclose};
    pid_t program_ = 0;
};

// Its length in frames.
Result<sf_count_t> copy_sound(SongReader& in, SNDFILE* out, const std::atomic<bool>& stopping) {
    std::vector<float> part(4096 * channels);
    sf_count_t frames = 0;
    float loudest = 0;
    while (const auto count = static_cast<sf_count_t>(in.read(part))) {
        if (stopping) return Error{"Part of the song got lost. Upload it again."};
        frames += count;
        if (frames > longest_frames) return Error{"Longer than 30 minutes. Cut it into two songs."};
        for (float& sample : part) {
            sample = std::isfinite(sample) ? std::clamp(sample, -1.f, 1.f) : 0;
            loudest = std::max(loudest, std::abs(sample));
        }
        if (sf_writef_float(out, part.data(), count) != count) return Error{std::string(no_room)};
    }
    if (!in.finish() || frames == 0) return Error{std::string(broken)};
    if (loudest < silence) return Error{"There's no music in this file. Choose another."};
    return frames;
}

}  // namespace

Result<SongFile> write_song(const std::filesystem::path& sent, const std::filesystem::path& song,
                            const std::atomic<bool>& stopping) {
    SF_INFO format{.samplerate = rate, .channels = channels, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
    SoundFile out(sf_open(song.c_str(), SFM_WRITE, &format), sf_close);
    if (!out) return Error{std::string(no_room)};
    double quality = 0.4;  // half an hour of noise is still smaller than what a game fetches
    sf_command(out.get(), SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    SongReader in(sent);
    const Result<sf_count_t> frames = copy_sound(in, out.get(), stopping);
    out.reset();
    if (!frames) return Error{frames.error()};

    SF_INFO written{};
    const SoundFile check(sf_open(song.c_str(), SFM_READ, &written), sf_close);
    std::ifstream file(song, std::ios::binary);
    const std::string content(std::istreambuf_iterator<char>(file), {});
    if (!check || written.frames != *frames || content.size() > largest_song) return Error{std::string(no_room)};
    return SongFile{.seconds = static_cast<double>(*frames) / rate,
                    .bytes = static_cast<std::int64_t>(content.size()),
                    .sha256 = engine::sha256_hex(content)};
}

}  // namespace local_world
