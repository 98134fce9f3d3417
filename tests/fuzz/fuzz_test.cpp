// Readers of untrusted files meet damaged ones: they may refuse or misread them, but not crash, hang or read what isn't
// theirs. A few hundred files each by default; FUZZ_ROUNDS=1000000 fuzz_test goes on for as long as one likes.
#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "art/interface/truetype.h"
#include "engine/base/json.h"
#include "engine/canvas/painter.h"

namespace engine {
namespace {

Bytes damaged(Bytes file, std::mt19937& random) {
    auto below = [&](std::size_t limit) { return random() % std::max<std::size_t>(limit, 1); };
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
                std::fill_n(place, std::min<std::size_t>(4, file.size() - at), nasty[below(std::size(nasty))]);
                break;
            case 3:
                file.erase(place, place + std::ptrdiff_t(below(std::min<std::size_t>(32, file.size() - at))));
                break;
            case 4:
                file.insert(place, below(32), std::uint8_t(random()));
                break;
            default:
                if (below(8) == 0) file.resize(at);
        }
    }
    return file;
}

void read_damaged(const Bytes& sound, const std::function<void(const Bytes&)>& read) {
    const char* wished = std::getenv("FUZZ_ROUNDS");
    std::mt19937 random(1);
    for (long round = wished ? std::atol(wished) : 300; round > 0; --round) read(damaged(sound, random));
}

TEST(FuzzTest, Pictures) {
    Image image(24, 24);
    for (std::size_t i = 0; i < image.pixels.size(); ++i) image.pixels[i] = std::uint8_t(i * i >> 4);
    read_damaged(encode_png(image), [](const Bytes& file) { (void)decode_image(file); });
}

TEST(FuzzTest, Fonts) {
    read_damaged(art::write_truetype(art::outlined(art::pixel_font("title"), "Title")), [](const Bytes& file) {
        Result<std::shared_ptr<Font>> font = Font::load(file);
        if (!font) return;
        DrawList list;
        Painter(list).text(*font, 21, "Where the àpple trees ✓ end", {0, 0});
        (void)(*font)->wrap("Where the apple trees end", 13, 50);
    });
}

TEST(FuzzTest, Json) {
    constexpr std::string_view text = R"({"a":[1,-2.5e3,true,null,"é\u00e9\n"],"b":{"c":{}},"d":18446744073709551615})";
    read_damaged(Bytes(text.begin(), text.end()), [](const Bytes& file) { (void)parse_json(text_view(file)); });
}

}  // namespace
}  // namespace engine
