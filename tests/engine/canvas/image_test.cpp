/*
 * Checks that pictures and gzip streams are unpacked exactly and that damaged ones are refused.
 * Sound files come from the encoders or are put together by hand, and are then cut short or given
 * false sizes. Image is the measure for PaletteImage: spread has to give the same pixels as
 * decode_image, whether the palette was read from a file or gathered from an image.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/digest.h"
#include "engine/canvas/palette_image.h"
#include "tests/support/webp.h"

namespace engine {
namespace {

Image colorful(int channels) {
    Image image(5, 3, channels);
    // Since 37 is odd, no value comes twice within the 60 bytes of four channels, so swapped
    // pixels or channels would show.
    for (std::size_t i = 0; i < image.pixels.size(); ++i) image.pixels[i] = std::uint8_t(i * 37 + 11);
    return image;
}

TEST(ImageTest, PngKeepsEveryPixel) {
    for (int channels : {4, 2}) {
        Image image = colorful(channels);
        Result<Image> read = decode_image(encode_png(image), channels);
        ASSERT_TRUE(read);
        EXPECT_EQ(read->width, 5);
        EXPECT_EQ(read->height, 3);
        EXPECT_EQ(read->pixels, image.pixels) << channels << " channels";
    }
}

TEST(ImageTest, RefusesWhatIsNoSoundPicture) {
    // The closing chunk takes only 12 bytes, so cutting 30 reaches into what comes before it.
    Bytes sound = encode_png(colorful(4)), cut(sound.begin(), sound.end() - 30), huge = sound;
    // These are the highest bytes of the two numbers, so each side claims more than two thousand
    // million pixels.
    huge[16] = huge[20] = 0x7f;  // width and height
    for (const Bytes& file : {Bytes{}, Bytes(64, 0), cut, huge}) {
        Result<Image> read = decode_image(file);
        ASSERT_FALSE(read);
        EXPECT_THAT(read.error(), testing::StartsWith("not a sound PNG picture"));
    }
}

TEST(ImageTest, WebPKeepsEveryPixelAndRefusesDamage) {
    const Image image = colorful(4);
    const Bytes sound = encode_webp(image);
    const Result<Image> colors = decode_webp(sound), depths = decode_webp(sound, 2);
    ASSERT_TRUE(colors && depths);
    EXPECT_EQ(colors->width, 5);
    EXPECT_EQ(colors->pixels, image.pixels) << "also where light shines through";
    // With two channels the second must still be the second of the full picture, checked at the
    // last pixel.
    EXPECT_EQ(depths->at(4, 2)[1], image.at(4, 2)[1]);
    Bytes huge = sound;
    // Lossless WebP stores each side less one in 14 bits, so setting them all claims 16384 by
    // 16384.
    std::fill_n(huge.begin() + 21, 4, 0xff);  // its width and height
    for (const Bytes& file : {Bytes{}, Bytes(64, 0), Bytes(sound.begin(), sound.end() - 9), huge, encode_png(image)}) {
        const Result<Image> read = decode_webp(file);
        ASSERT_FALSE(read);
        EXPECT_EQ(read.error(), "not a sound WebP picture");
    }
}

void add_chunk(Bytes& file, std::string_view name, const Bytes& data) {
    // The length is four bytes, highest first. Only the last is filled, so data may have at most
    // 255 bytes.
    file.insert(file.end(), {0, 0, 0, std::uint8_t(data.size())});
    file.insert(file.end(), name.begin(), name.end());
    file.insert(file.end(), data.begin(), data.end());
    file.resize(file.size() + 4);  // its check, which nobody reads
}

// Two rows of five pixels in as many colours, of which two are translucent; the second is stored in this way.
Bytes with_palette(std::uint8_t way) {
    // Each row begins with its filter. With 0 the second row is 1 0 0 1 0 as written; with 1 each
    // value adds its left neighbour, which gives 1 1 1 2 2.
    const Bytes rows{0, 0, 1, 2, 3, 4, way, 1, 0, 0, 1, 0};
    const auto size = std::uint8_t(rows.size());
    // A zlib header, then one final block stored without compression: its length, low byte first,
    // and the complement of that length. Both high bytes are fixed, so the rows must stay below
    // 256 bytes.
    Bytes stream{0x78, 0x01, 1, size, 0, std::uint8_t(~size), 255};
    stream.insert(stream.end(), rows.begin(), rows.end());
    // The stream's checksum stays zero and doesn't match, yet the tests expect the file to be
    // read.
    stream.resize(stream.size() + 4);
    Bytes file{0x89, 'P', 'N', 'G', '\r', '\n', 0x1a, '\n'};
    add_chunk(file, "IHDR", {0, 0, 0, 5, 0, 0, 0, 2, 8, 3, 0, 0, 0});
    add_chunk(file, "PLTE", Bytes{255, 0, 0, 0, 255, 0, 0, 0, 255, 1, 2, 3, 4, 5, 6});
    // Alpha for the first two colours only; by the PNG standard the other three are opaque.
    add_chunk(file, "tRNS", Bytes{0, 254});
    add_chunk(file, "IDAT", stream);
    add_chunk(file, "IEND", {});
    return file;
}

TEST(PaletteImageTest, HoldsWhatAnImageDoes) {
    for (const Bytes& file : {with_palette(0), with_palette(1), encode_png(colorful(4))})
        for (const int channels : {4, 2}) {
            const Result<Image> whole = decode_image(file, channels);
            ASSERT_TRUE(whole) << whole.error();
            const Result<PaletteImage> read = PaletteImage::decode(file, channels);
            ASSERT_TRUE(read) << read.error();
            EXPECT_EQ(read->spread().pixels, whole->pixels);
            EXPECT_EQ(PaletteImage::of(*whole)->spread().pixels, whole->pixels);
            // The cut starts at column 1, so its column 2 is column 3 of the whole.
            const PaletteImage part = read->cut({1, 0, 3, 2});
            EXPECT_TRUE(std::equal(part.at(2, 1), part.at(2, 1) + channels, whole->at(3, 1)));
        }
}

TEST(PaletteImageTest, TakesInWhatLiesBelowWhileTheColoursSuffice) {
    Image shades(16, 8), others(16, 9);
    for (int i = 0; i < 16 * 8; ++i)
        shades.pixels[std::size_t(i) * 4] = others.pixels[std::size_t(i) * 4] = std::uint8_t(i);
    // The second channel sets these colours apart from those in shades. The ninth row keeps the
    // pair 0 and 1 in use after pixel 0 gives it up below, so 128 new colours join the first 128
    // and fill the palette exactly.
    for (std::size_t i = 1; i < 16 * 9 * 4; i += 4) others.pixels[i] = 1;
    others.pixels[0] = shades.pixels[0], others.pixels[1] = 0;  // one that is known already
    const auto upper = PaletteImage::of(shades), both = upper->above(others);
    ASSERT_TRUE(both);
    Bytes whole = shades.pixels;
    whole.insert(whole.end(), others.pixels.begin(), others.pixels.end());
    EXPECT_EQ(both->spread().pixels, whole);

    Image one_more(16, 1);
    // First channels from 200 up occur in neither picture, so the full palette has no room for
    // them.
    for (std::size_t i = 0; i < 16; ++i) one_more.pixels[i * 4] = std::uint8_t(200 + i);
    EXPECT_FALSE(both->above(one_more));
}

TEST(PaletteImageTest, RefusesManyColoursAndDamage) {
    Image gaudy(257, 1);
    // The high byte goes into the second channel, so 256 differs from 0 and there are 257 colours,
    // one too many.
    for (int x = 0; x < 257; ++x) gaudy.at(x, 0)[0] = std::uint8_t(x), gaudy.at(x, 0)[1] = std::uint8_t(x >> 8);
    EXPECT_FALSE(PaletteImage::of(gaudy));
    EXPECT_FALSE(PaletteImage::decode(encode_png(gaudy)));
    const Bytes sound = with_palette(0);
    // The last 16 bytes are the check of the data chunk and the closing chunk, so every cut tried
    // here loses part of the picture's stream.
    for (std::size_t size = 0; size + 16 < sound.size(); ++size)
        EXPECT_FALSE(PaletteImage::decode(ByteView(sound).first(size))) << size;
}

// "hello hello hello", with a file's name in the header and without.
TEST(GzipTest, UnpacksSoundStreamsOfTheSizeThatWasTold) {
    const Bytes plain = *from_hex("1f8b0800000000000003cb48cdc9c957c84090008088f9e511000000"),
                named = *from_hex("1f8b0808539a376b00036772656574696e672e74787400cb48cdc9c957c84090008088f9e511000000");
    for (const Bytes& stream : {plain, named}) {
        const Result<Bytes> content = inflate_gzip(stream, 17);
        ASSERT_TRUE(content) << content.error();
        EXPECT_EQ(text_view(*content), "hello hello hello");
        for (const std::size_t wrong : {0, 16, 18}) EXPECT_FALSE(inflate_gzip(stream, wrong)) << wrong;
        // A gzip stream ends with eight bytes of checksum and length, so each cut tried also loses
        // packed data.
        for (std::size_t cut = 0; cut + 8 < stream.size(); ++cut)
            EXPECT_FALSE(inflate_gzip(ByteView(stream).first(cut), 17)) << cut;
    }
}

}  // namespace
}  // namespace engine
