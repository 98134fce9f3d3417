// Readers of untrusted files meet damaged ones: they may refuse or misread them, but not crash, hang or read what isn't
// theirs. A few hundred files each by default, always the same; FUZZ_SECONDS=60 fuzz_test reads others for so long of
// each kind, and says with which seed to read these again.
#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <random>

#include "art/core/files.h"
#include "art/interface/letters.h"
#include "art/interface/truetype.h"
#include "engine/base/json.h"
#include "engine/base/json_text.h"
#include "engine/canvas/painter.h"
#include "engine/canvas/palette_image.h"
#include "engine/sound/decoder.h"
#include "tests/support/webp.h"

namespace engine {
namespace {

// Deals one to eight blows to a copy of the file, each at a random place and of one of six kinds.
// All chance comes from the given generator, so its state decides the outcome.
Bytes damaged(Bytes file, std::mt19937& random) {
    // Gives 0 to limit - 1; the max keeps a limit of zero from dividing by zero.
    auto below = [&](std::size_t limit) { return random() % std::max<std::size_t>(limit, 1); };
    // The loop also ends when erasing or cutting has emptied the file, as there is then no byte
    // left to point at.
    for (std::size_t hits = 1 + below(8); hits > 0 && !file.empty(); --hits) {
        std::size_t at = below(file.size());
        auto place = file.begin() + std::ptrdiff_t(at);
        constexpr std::uint8_t nasty[] = {0, 1, 0x7f, 0x80, 0xff};
        switch (below(6)) {
            case 0:
                *place ^= std::uint8_t(1u << below(8));
                break;
            case 1:
                *place = nasty[below(std::size(nasty))];
                break;
            case 2:
                // Four bytes are enough to overwrite a whole 32-bit field; near the end the run is
                // cut short so that it stays inside the file.
                std::fill_n(place, std::min<std::size_t>(4, file.size() - at), nasty[below(std::size(nasty))]);
                break;
            case 3:
                // Takes out 0 to 31 bytes, and fewer than remain from here to the end.
                file.erase(place, place + std::ptrdiff_t(below(std::min<std::size_t>(32, file.size() - at))));
                break;
            case 4:
                file.insert(place, below(32), std::uint8_t(random()));
                break;
            default:
                // A cut loses everything behind it, so it is kept rare: one in eight of these
                // cases, or one blow in 48. As at is below the size, the file can only shrink.
                if (below(8) == 0) file.resize(at);
        }
    }
    return file;
}

void read_damaged(const Bytes& sound, const std::function<void(const Bytes&)>& read) {
    using Clock = std::chrono::steady_clock;
    const char *seconds = std::getenv("FUZZ_SECONDS"), *again = std::getenv("FUZZ_SEED");
    // A seed that was given wins; otherwise a timed run draws a new one and a plain run uses 1.
    const std::uint32_t seed = again ? std::uint32_t(std::atoll(again)) : seconds ? std::random_device()() : 1;
    // This is written and flushed before the first file is read, so the seed is known even if a
    // reader brings the process down.
    if (seconds) std::cerr << "FUZZ_SECONDS=" << seconds << " FUZZ_SEED=" << seed << std::endl;
    std::mt19937 random(seed);
    const auto end = Clock::now() + std::chrono::seconds(seconds ? std::atoi(seconds) : 0);
    // One generator serves all rounds, so a late failure comes back only by running through the
    // rounds before it. A seed without FUZZ_SECONDS repeats just the first 300.
    for (int round = 0; seconds ? Clock::now() < end : round < 300; ++round) read(damaged(sound, random));
}

TEST(FuzzTest, Pictures) {
    Image image(24, 24);
    // The squares make neighbouring pixels differ, so the encoders have more to store than one
    // flat colour.
    for (std::size_t i = 0; i < image.pixels.size(); ++i) image.pixels[i] = std::uint8_t(i * i >> 4);
    read_damaged(encode_png(image), [](const Bytes& file) { (void)decode_image(file); });
    read_damaged(encode_webp(image), [](const Bytes& file) { (void)decode_webp(file); });
    const art::Picture drawn(24, 24);
    const std::string baked = art::png(drawn);
    read_damaged(Bytes(baked.begin(), baked.end()), [](const Bytes& file) { (void)PaletteImage::decode(file); });
}

TEST(FuzzTest, Fonts) {
    const std::string letters = art::letter_file("ours", {{.character = U'你', .advance = 12}}, {{.character = U'👍'}});
    // Both kinds of font file go through the same Font::load.
    for (const Bytes& sound :
         {art::write_truetype(art::outlined(art::pixel_font("title"), "Title")), Bytes(letters.begin(), letters.end())})
        read_damaged(sound, [](const Bytes& file) {
            Result<std::shared_ptr<Font>> font = Font::load(file);
            // A refusal is a good outcome. A file that does load is also drawn and wrapped,
            // because damage may show only when letters are looked up.
            if (!font) return;
            DrawList list;
            Painter(list).text(*font, 21, "Where the àpple trees ✓ end 你👍", {0, 0});
            (void)(*font)->wrap("Where the apple trees end", 13, 50);
        });
}

TEST(FuzzTest, Songs) {
    // The path is relative, so the test has to run from the folder that contains tests.
    for (const char* name : {"tone.ogg", "mono.ogg", "tone.mp3"}) {
        std::ifstream file(std::string("tests/fixtures/sound/") + name, std::ios::binary);
        read_damaged(Bytes(std::istreambuf_iterator<char>(file), {}), [](const Bytes& song) {
            const Result<ClipRef> clip = Clip::decode(song);
            const DecoderRef decoder = clip ? open_decoder(**clip) : nullptr;
            if (!decoder) return;
            std::vector<float> heard(2 * 48000);
            // Seeks to the start, the middle and the last frame, then asks for 48000 frames, two
            // floats each. From the last frame that runs past the end of the song.
            for (const std::int64_t from : {std::int64_t{0}, (*clip)->frames / 2, (*clip)->frames - 1}) {
                decoder->seek(from);
                (void)decoder->read(heard.data(), int(heard.size() / 2));
            }
        });
    }
}

TEST(FuzzTest, Json) {
    // The last number is the largest that 64 unsigned bits can hold, so one more digit from the
    // damage overflows it.
    constexpr std::string_view text = R"({"a":[1,-2.5e3,true,null,"é\u00e9\n"],"b":{"c":{}},"d":18446744073709551615})";
    read_damaged(Bytes(text.begin(), text.end()), [](const Bytes& file) {
        (void)parse_json(text_view(file));
        const JsonText in_place(text_view(file));
        // Each value is asked for both text and number, whatever its kind, so mismatched requests
        // are covered too.
        for (const JsonValue each : in_place.root()) (void)each.text(), (void)each.number();
    });
}

}  // namespace
}  // namespace engine
