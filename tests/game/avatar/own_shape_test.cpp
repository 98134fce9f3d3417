// The shape through which one sees oneself, in real pictures.
#include "game/avatar/own_shape.h"

#include <gtest/gtest.h>

#include "engine/canvas/canvas.h"
#include "engine/host/egl_context.h"

namespace game {
namespace {

using engine::Color;
using engine::Image;
using engine::Rect;

constexpr int width = 160, height = 160;
constexpr engine::Vec2 foot{80, 130};
constexpr double scale = 2;

// A body with an arm to the right.
FigurePicture figure() {
    Image image(30, 44);
    for (int y = 0; y < image.height; ++y)
        for (int x = 0; x < image.width; ++x)
            if ((x > 8 && x < 20 && y > 4 && y < 40) || (x >= 20 && y > 12 && y < 17))
                std::fill_n(image.at(x, y), 4, std::uint8_t{255});
    return {.texture = std::make_shared<engine::Texture>(std::move(image)), .pivot = {14, 40}};
}

struct OwnShapeTest : testing::Test {
    // Where anything was drawn.
    template <class Draw>
    std::vector<bool> drawn(const Draw& draw) {
        list.clear();
        draw(engine::Painter(list));
        canvas.draw(list, {width, height}, width, height, Color::rgb(0));
        const Image picture = canvas.read_back(width, height);
        std::vector<bool> mask;
        for (std::size_t i = 0; i < picture.pixels.size(); i += 4) mask.push_back(picture.pixels[i + 1] > 0);
        return mask;
    }

    std::unique_ptr<engine::EglContext> context = *engine::EglContext::create(width, height);
    engine::Canvas canvas;
    engine::DrawList list;
    const FigurePicture character = figure();
    OwnShape own;
};

TEST_F(OwnShapeTest, LiesWhereTheCharacterIsDrawnAndHidden) {
    Image wall(1, 1);
    wall.pixels.assign(4, 255);
    const auto cover = std::make_shared<engine::Texture>(std::move(wall));
    const Rect right{80, 0, 80, height};
    for (const Jolt& jolt : {Jolt{}, Jolt{.lean = -0.12, .shift = {-2.5, -1.5}}, Jolt{.stretch = {1.1, 0.8}}}) {
        const auto whole = drawn([&](const engine::Painter& painter) {
            engine::Painter pen = painter.transformed(placed(character, foot, scale, jolt));
            pen.picture(character.texture, {0, 0, 30, 44});
        });
        own.set(&character, foot, scale, jolt, 5);
        const auto shape = drawn([&](const engine::Painter& painter) {
            auto pen = own.pen(painter, right, 6);
            ASSERT_TRUE(pen);
            pen->picture(cover, right);
        });
        EXPECT_TRUE(own.hidden());
        int seen = 0, wrong = 0;
        for (std::size_t i = 0; i < whole.size(); ++i) {
            const bool covered = i % width >= std::size_t(right.x);
            seen += shape[i];
            wrong += shape[i] != (whole[i] && covered);
        }
        EXPECT_GT(seen, 300) << jolt.lean;
        EXPECT_EQ(wrong, 0) << jolt.lean;
    }
}

TEST_F(OwnShapeTest, NobodyBehindOrBesideHidesIt) {
    const engine::Painter painter(list);
    EXPECT_FALSE(own.pen(painter, {0, 0, width, height}, 9)) << "nobody is seen yet";
    own.set(&character, foot, scale, {}, 5);
    EXPECT_FALSE(own.pen(painter, {0, 0, width, height}, 5));
    EXPECT_FALSE(own.pen(painter, {0, 0, 40, height}, 6));
    EXPECT_TRUE(own.pen(painter, {100, 0, 40, height}, 6)) << "an arm";
    EXPECT_FALSE(own.hidden());
    own.set(nullptr, foot, scale, {}, 5);
    EXPECT_FALSE(own.pen(painter, {0, 0, width, height}, 6));
}

}  // namespace
}  // namespace game
