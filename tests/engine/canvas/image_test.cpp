#include "engine/canvas/image.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/digest.h"

namespace engine {
namespace {

Image colorful(int channels) {
    Image image(5, 3, channels);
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
    Bytes sound = encode_png(colorful(4)), cut(sound.begin(), sound.end() - 30), huge = sound;
    huge[16] = huge[20] = 0x7f;  // width and height
    for (const Bytes& file : {Bytes{}, Bytes(64, 0), cut, huge}) {
        Result<Image> read = decode_image(file);
        ASSERT_FALSE(read);
        EXPECT_THAT(read.error(), testing::StartsWith("not a sound PNG picture"));
    }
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
        for (std::size_t cut = 0; cut + 8 < stream.size(); ++cut)
            EXPECT_FALSE(inflate_gzip(ByteView(stream).first(cut), 17)) << cut;
    }
}

}  // namespace
}  // namespace engine
