// Songs are decoded here, and by the packaged library that others use: both have to hear the same.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sndfile.h>

#include <filesystem>
#include <fstream>

#include "engine/base/random.h"
#include "engine/sound/decoder.h"

namespace engine {
namespace {

struct VorbisTest : testing::Test {
    ~VorbisTest() override { std::filesystem::remove(path); }

    // Half a second with something of everything: steady tones, silence and sudden noise.
    Bytes song(int rate, int channels, double quality) {
        SF_INFO format{.samplerate = rate, .channels = channels, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
        SNDFILE* out = sf_open(path.c_str(), SFM_WRITE, &format);
        sf_command(out, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
        Random random(7);
        std::vector<float> sound;
        for (int frame = 0; frame < rate / 2; ++frame)
            for (int side = 0; side < channels; ++side) {
                const double seconds = double(frame) / rate, tone = 0.3 * std::sin(6.283 * 440 * (side + 1) * seconds);
                const bool noise = frame / (rate / 40) % 5 == 4, silence = seconds > 0.2 && seconds < 0.25;
                sound.push_back(silence ? 0 : float(tone + (noise ? 0.4 * random.unit() - 0.2 : 0)));
            }
        sf_writef_float(out, sound.data(), rate / 2);
        sf_close(out);
        std::ifstream file(path, std::ios::binary);
        return Bytes(std::istreambuf_iterator<char>(file), {});
    }
    std::vector<float> as_others_hear_it() {  // in stereo
        SF_INFO info{};
        SNDFILE* in = sf_open(path.c_str(), SFM_READ, &info);
        std::vector<float> sound(std::size_t(info.frames) * std::size_t(info.channels)), stereo;
        sf_readf_float(in, sound.data(), info.frames);
        sf_close(in);
        for (std::size_t i = 0; i < sound.size(); ++i)
            stereo.insert(stereo.end(), info.channels == 1 ? 2 : 1, sound[i]);
        return stereo;
    }

    const std::filesystem::path path =
        std::filesystem::temp_directory_path() / fmt::format("brackenfold-song-{}.ogg", getpid());
};

TEST_F(VorbisTest, SoundsAsItDoesElsewhereFromAnyPlace) {
    for (const auto& [rate, channels, quality] :
         {std::tuple(44100, 2, 0.4), {44100, 2, 1.0}, {48000, 1, 0.0}, {22050, 2, 0.7}, {8000, 1, 0.4}}) {
        SCOPED_TRACE(testing::Message() << rate << " Hz, " << channels << " channels, quality " << quality);
        const Bytes file = song(rate, channels, quality);
        const std::vector<float> expected = as_others_hear_it();
        const auto clip = read_vorbis(file);
        ASSERT_TRUE(clip) << clip.error();
        EXPECT_EQ(clip->frames, rate / 2);
        EXPECT_EQ(clip->rate, rate);
        EXPECT_EQ(clip->channels, channels);
        const DecoderRef decoder = decode_vorbis(file);
        for (const int from : {0, rate / 3, 100, rate / 2 - 1, rate / 2}) {
            std::vector<float> heard(expected.size());
            decoder->seek(from);
            const int count = decoder->read(heard.data(), rate / 2);
            ASSERT_EQ(count, rate / 2 - from);
            float worst = 0;
            for (int i = 0; i < 2 * count; ++i)
                worst = std::max(worst, std::abs(heard[std::size_t(i)] - expected[std::size_t(2 * from + i)]));
            EXPECT_LT(worst, 1e-5) << "from frame " << from;
        }
    }
}

// They are a few hundred bytes long. The first tells of more comments than there are, the others have a table of codes
// for which no machine has the memory, and one whose numbers fit only if nobody multiplies them.
TEST_F(VorbisTest, RefusesSongsThatAreMadeToDoHarm) {
    const Bytes sound = song(44100, 2, 0.4);
    const auto place = [&](std::string_view text) { return std::ptrdiff_t(text_view(sound).find(text)); };
    Bytes comments = sound;
    constexpr std::string_view lies("\0\0\0\0\xff\xff\0\0\xff\xff\xff\x7f", 12);
    std::copy(lies.begin(), lies.end(), comments.begin() + place("\3vorbis") + 7);
    EXPECT_TRUE(read_vorbis(comments)) << "nobody reads them";
    comments.resize(130);
    EXPECT_FALSE(read_vorbis(comments));
    constexpr std::ptrdiff_t dimensions = 3, entries = 5;  // behind the mark of a table
    for (const auto& [width, count] : {std::pair(1, 0x7fffff), {0x8000, 0x20002}, {0, 8}, {8, 0}}) {
        Bytes tables = sound;
        const auto table = tables.begin() + place("\5vorbis") + 8;
        ASSERT_EQ(*table, 'B');
        for (int i = 0; i < 2; ++i) table[dimensions + i] = std::uint8_t(width >> 8 * i);
        for (int i = 0; i < 3; ++i) table[entries + i] = std::uint8_t(count >> 8 * i);
        EXPECT_FALSE(read_vorbis(tables)) << width << " × " << count;
    }
}

}  // namespace
}  // namespace engine
