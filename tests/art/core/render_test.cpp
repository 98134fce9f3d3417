/*
 * Checks the path from a sculpted model to a PNG file. A small pear is rendered into a sprite,
 * whose pixels and depths are compared with a fixed digest and whose depths are searched for steps
 * that settle() should have removed. The PNG writer is tested apart from that, by reading its
 * files back with stb_image, a decoder that shares no code with it.
 */
#include "art/core/render.h"

#include <gtest/gtest.h>
#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_PNG
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>
#pragma GCC diagnostic pop

#include "art/core/files.h"
#include "engine/base/digest.h"

namespace art {
namespace {

View view() {
    return View::read(
        {{"pitchDegrees", 30}, {"pixelsPerMeter", 48}, {"cameraDistanceMeters", 6}, {"sun", {-0.5, 0.74, 0.45}}});
}

// Three parts in three materials, with balls, a limb, a cone and a cut, so that one small model
// takes the renderer through many of its shapes. Any change here changes the digest below.
Sculpt pear() {
    Sculpt s;
    s.part().ball({}, {0, 8, 0}, {8, 8, 8}, {leaf, 1}, 4).ball({}, {0, 18, 0}, {5, 6, 5}, {leaf, 1}, 4);
    s.part().limb({0, 22, 0}, {3, 28, 2}, 1.5, 1, {earth, 0});
    s.part()
        .cone({}, {0, 0, 0}, 3, 11, 9, 0.9, 1, {stone, 1, Finish::metal})
        .cut()
        .box({}, {8, 2, 8}, {4, 4, 4}, 0, {stone, 1});
    return s;
}

TEST(Render, GivesTheSamePixelsOnEveryMachine) {
    Sprite s = rendered(pear(), view());
    calm(s);
    settle(s, 3);
    const std::string file = png(coloured(inked(s)));
    Picture depth(s.width, s.height);
    // Depths are put into a picture of their own so that they count in the digest too. The cast
    // wraps negative ones into 16 bits: -1 becomes 65535.
    for (std::size_t i = 0; i < s.cells.size(); i++)
        depth.cells[i] = opaque(static_cast<std::uint16_t>(s.cells[i].depth));
    std::string pixels;
    // Numbers are written as text, which leaves the machine's byte order out of it. The space
    // keeps 1 and 23 apart from 12 and 3.
    for (const Grid<std::uint32_t>& p : {coloured(inked(s)), depth})
        for (const std::uint32_t c : p.cells) pixels += std::to_string(c) + " ";
    EXPECT_EQ(engine::sha256_hex(pixels), "977ee343d40cfa3b2c3230d4fb86bdbc62df88f47af14687e6dd66e7db911f16")
        << "right after a wanted change of the renderer, else some machine rounds differently";
}

TEST(Settle, LeavesLargeStepsOfDepthOnlyBetweenParts) {
    Sprite s = rendered(pear(), view());
    settle(s, 15);
    for (int y = 0; y < s.height; y++)
        for (int x = 1; x < s.width; x++) {
            const Pixel a = s.at(x - 1, y), b = s.at(x, y);
            // A large step is allowed at the outline and where two parts meet, so only neighbours
            // within one part are compared.
            if (!a.solid() || !b.solid() || a.part != b.part) continue;
            EXPECT_LE(std::abs(a.depth - b.depth), ink_step) << x << " " << y;
        }
}

// The counts lie on both sides of 256, the most a PNG palette can hold. With see_through, colour 0
// becomes a fully transparent pixel.
struct PngCase {
    const char* what;
    int colours;
    bool see_through;
};
class Png : public testing::TestWithParam<PngCase> {};

TEST_P(Png, HoldsEveryPixel) {
    // 777 pixels, enough for each of the 700 colours to appear at least once.
    Picture p(37, 21);
    for (std::size_t i = 0; i < p.cells.size(); i++) {
        const auto c = static_cast<std::uint32_t>(i % static_cast<std::size_t>(GetParam().colours));
        // The factor spreads the colours over the channels and keeps them distinct: the largest,
        // 699 * 7919 = 5535381, still fits into 24 bits.
        p.cells[i] = GetParam().see_through && c == 0 ? 0 : opaque(c * 7919 & 0xffffff);
    }
    const std::string file = png(p);
    int w = 0, h = 0, channels = 0;
    // The last argument asks for four channels whatever the file holds, so one comparison serves
    // all kinds.
    unsigned char* rgba = stbi_load_from_memory(reinterpret_cast<const unsigned char*>(file.data()),
                                                static_cast<int>(file.size()), &w, &h, &channels, 4);
    ASSERT_TRUE(rgba) << stbi_failure_reason();
    ASSERT_EQ(w, p.width);
    ASSERT_EQ(h, p.height);
    for (std::size_t i = 0; i < p.cells.size(); i++) {
        const unsigned char* c = rgba + i * 4;
        // Puts the bytes back into the picture's order with alpha on top: 00 1e ef ff, which is
        // colour 1, becomes ff001eef. Alpha is cast before the shift because 255 << 24 does not
        // fit a signed int.
        const auto read =
            static_cast<std::uint32_t>(c[3]) << 24 | static_cast<std::uint32_t>(c[0] << 16 | c[1] << 8 | c[2]);
        ASSERT_EQ(read, p.cells[i]) << "pixel " << i;
    }
    stbi_image_free(rgba);
}
// The names become part of the test names, so they must be unique and made of letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(Kinds, Png,
                         testing::Values(PngCase{"two_colours", 2, true}, PngCase{"palette", 200, true},
                                         PngCase{"opaque_palette", 256, false}, PngCase{"true_colour", 700, false},
                                         PngCase{"true_colour_with_alpha", 700, true}),
                         [](const auto& each) { return each.param.what; });

}  // namespace
}  // namespace art
