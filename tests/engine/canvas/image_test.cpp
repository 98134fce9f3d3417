#include "engine/canvas/image.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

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

}  // namespace
}  // namespace engine
