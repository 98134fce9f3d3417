#include "game/render/faces.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/canvas/canvas.h"
#include "engine/host/egl_context.h"
#include "game/view/draw_order.h"

namespace game {
namespace {

using engine::pi;
using engine::Vec2;
using engine::Vec3;

struct FacesTest : testing::Test {
    static constexpr int width = 1280, height = 720;
    std::unique_ptr<engine::EglContext> context = *engine::EglContext::create(width, height);
    engine::Canvas canvas;
    Navigation view{HorizonCamera{.bake = {.pitch = pi / 6, .pixels_per_meter = 48}, .focal = 6.6, .near = 0.75}, {}};
    const ScreenMapping screen{view, {0, 0, width, height}, {640, 430}};

    // Black, with a white pixel in each cell whose column and row are these.
    static engine::TextureRef dotted(int columns, int rows, int column, int row) {
        engine::Image image(columns, rows);
        for (std::size_t i = 3; i < image.pixels.size(); i += 4) image.pixels[i] = 255;
        std::fill_n(image.at(column, row), 3, std::uint8_t{255});
        return std::make_shared<engine::Texture>(std::move(image));
    }
    engine::DrawList seen(const std::vector<Face>& faces) const {
        engine::DrawList list;
        const FaceView camera(screen);
        for (const Face& face : faces) camera.draw(engine::Painter(list), face);
        return list;
    }
    engine::Image draw(const std::vector<Face>& faces) {
        const engine::DrawList list = seen(faces);
        canvas.draw(list, {width, height}, width, height, engine::Color::rgb(0x800000));
        return canvas.read_back(width, height);
    }
    static std::uint8_t green(const engine::Image& image, Vec2 pixel) {
        return image.at(static_cast<int>(pixel.x), static_cast<int>(pixel.y))[1];
    }
};

TEST_F(FacesTest, EveryPointOfAPictureLiesWhereFiguresWouldStand) {
    const engine::TextureRef floor = dotted(40, 40, 23, 17), wall = dotted(8, 8, 5, 2);
    const engine::Rect all_floor{0, 0, 40, 40}, all_wall{0, 0, 8, 8};
    Face ground = Face::picture(floor, all_floor, {-20, 0, -20}, {40, 0, 0}, {0, 0, 40});
    ground.order = order::ground;
    const std::vector<Face> faces{ground, Face::picture(wall, all_wall, {-4, 4, -6}, {8, 0, 0}, {0, -4, 0})};
    for (const double angle : {0.0, 0.3, -0.4}) {
        view.render_angle = angle;
        view.focus = {2 + angle, 1};
        const engine::Image picture = draw(faces);
        EXPECT_EQ(green(picture, screen.screen_pixel({3.5, -2.5})), 255) << "the floor reaches behind the camera";
        EXPECT_EQ(green(picture, screen.screen_pixel({1.5, -6}, 2.75)), 255);
        EXPECT_EQ(green(picture, screen.screen_pixel({2.2, -2.5})), 0);
    }
}

TEST_F(FacesTest, WallsAreSeenFromTheFrontAndNotInTheWay) {
    const engine::TextureRef white = dotted(1, 1, 0, 0);
    const Vec3 corner{-2, 3, 1}, right{4, 0, 0}, down{0, -3, 0};
    Face wall = Face::picture(white, {0, 0, 1, 1}, corner, right, down);
    struct Case {
        const char* what;
        Vec2 focus;
        int quarter;
        std::optional<Vec2> cut;
        bool seen;
    };
    for (const Case& c :
         {Case{"before it", {0, 3}, 0, {}, true}, Case{"behind it", {0, -1}, 2, {}, false},
          Case{"from its side", {3, 1}, 1, {}, false}, Case{"in the way", {0, 0.4}, 0, Vec2{0, 1}, false},
          Case{"at one's elbow", {0, 0.5}, 0, Vec2{0, 1}, true}}) {
        wall.cut = c.cut;
        view.focus = c.focus, view.quarter = c.quarter;
        EXPECT_EQ(!seen({wall}).commands().empty(), c.seen) << c.what;
    }
}

TEST_F(FacesTest, KeepsTheSliceOfAFloor) {
    Face wall = Face::picture(dotted(1, 8, 0, 0), {0, 0, 1, 8}, {0, 6, 0}, {2, 0, 0}, {0, -8, 0});
    wall.cut_above(4), wall.cut_below(0);
    ASSERT_EQ(wall.corners.size(), 4u);
    for (const Face::Corner& corner : wall.corners)
        EXPECT_DOUBLE_EQ(corner.uv.y, corner.at.y == 4 ? 0.25 : 0.75) << corner.at.y;
    wall.cut_above(-1);
    EXPECT_THAT(wall.corners, testing::IsEmpty());
}

}  // namespace
}  // namespace game
