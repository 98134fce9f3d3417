/*
 * Tests the geometry of the view: from directions and facings, through projection and its inverse,
 * to clipping, drawing order, automatic turns and the placing of names. Most tests share a
 * Navigation with a fixed camera, a mapping onto a viewport of 1280 by 720 and a Clipper. Ground
 * is a Vec2 of x and z, and a larger z is nearer to the viewer in the first quarter. Turning, the
 * lookout and the captions remember earlier calls, so the order of steps within their tests
 * matters.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <limits>

#include "engine/base/digest.h"
#include "game/view/captions.h"
#include "game/view/clipper.h"
#include "game/view/lookout.h"
#include "game/view/navigation.h"

namespace game {
namespace {

using engine::pi;
using engine::Vec2;
using engine::Vec3;

struct ViewTest : testing::Test {
    Navigation nav{HorizonCamera{.bake = {.pitch = pi / 6, .pixels_per_meter = 48}, .focal = 6.6, .near = 2.6},
                   NavigationPolicy{.entry_radius = 0.8, .exit_radius = 1.6}};
    ScreenMapping screen{nav, {0, 0, 1280, 720}, {640, 576}};
    // Takes at most eight corners and keeps 0.05 in front of the near plane; both numbers are
    // tested below.
    Clipper clipper{8, 0.05};
};

TEST_F(ViewTest, FacingsAndDirectionsAgree) {
    struct Case {
        Vec2 direction;
        Facing facing;
    };
    // Degrees count from the front towards the right. A facing spans 45 degrees, so the border
    // beside the front is at 22.5, and 22.4 and 22.6 fall on either side of it.
    auto at = [](double degrees) { return Vec2{std::sin(degrees * pi / 180), std::cos(degrees * pi / 180)}; };
    for (const Case& c : std::vector<Case>{{{0, 1}, Facing::front},
                                           {{1, 0}, Facing::right},
                                           {{0, -1}, Facing::back},
                                           {{-1, 0}, Facing::left},
                                           {{1, 1}, Facing::front_right},
                                           {{0, 0}, Facing::front},
                                           {at(22.6), Facing::front_right},
                                           {at(-22.6), Facing::front_left},
                                           {at(22.4), Facing::front}})
        EXPECT_EQ(world_facing(c.direction), c.facing) << c.direction.x << ", " << c.direction.y;
    for (int k = 0; k < facing_count; ++k) {
        Facing facing = static_cast<Facing>(k);
        EXPECT_EQ(world_facing(forward(facing)), facing);
        EXPECT_EQ(facing_by_name(facing_name(facing)), facing);
    }
}

TEST_F(ViewTest, TheViewTurnsFacings) {
    std::vector<Facing> shown;
    for (nav.quarter = 0; nav.quarter < 4; ++nav.quarter) shown.push_back(nav.facing(Facing::front));
    EXPECT_THAT(shown, testing::ElementsAre(Facing::front, Facing::left, Facing::back, Facing::right));
    // The loop has left the quarter at 4, which is none of the four.
    nav.quarter = 0;
    // A render angle, while it is set, decides in place of the quarter. Thirty degrees is past the
    // border at 22.5, so the front already shows as front left.
    nav.render_angle = 30 * pi / 180;
    EXPECT_EQ(nav.facing(Facing::front), Facing::front_left);
    nav.render_angle = 2 * pi;  // the end of a turn from the last quarter to the first
    EXPECT_EQ(nav.facing(Facing::right), Facing::right);
}

TEST_F(ViewTest, ProjectionAndItsInverseMeet) {
    nav.focus = {3, -7};
    EXPECT_EQ(nav.scale_at(nav.focus), 1);
    for (double angle : {0.0, pi / 2, 1.0, 5.5}) {
        nav.render_angle = angle;
        // The points are turned with the view, so each keeps its depth at every angle. The
        // nearest, with 4 towards the viewer, has a depth of 6.6 - 4 * 0.866 = 3.14 and stays in
        // front of the near plane at 2.6.
        for (Vec2 local : {Vec2{0, 0}, {1, 1}, {-4, -30}, {2, 4}}) {
            Vec2 ground = nav.focus + nav.world_axis(local);
            Vec2 back = nav.ground_inverse(nav.project_world({ground.x, 0, ground.y}));
            EXPECT_NEAR((back - ground).length(), 0, 1e-9) << angle << " " << local.x;
        }
    }
    // Without a render angle the quarter counts again, and a larger z is nearer once more.
    nav.render_angle.reset();
    EXPECT_GT(nav.project_world({3, 0, -6}).y, 0) << "what is nearer stands lower";
    EXPECT_LT(nav.project_world({3, 1, -7}).y, 0) << "what is higher stands above";
    EXPECT_GT((nav.ground_inverse({0, -nav.horizon() - 1}) - nav.focus).length(), 10000)
        << "the sky is outside every map";
}

TEST_F(ViewTest, WhatIsBehindTheCameraVanishes) {
    const HorizonCamera& camera = nav.camera();
    // The ground meets the near plane where focal - z * cos(pitch) = near: (6.6 - 2.6) / 0.866 =
    // 4.62. Just before it a thing is still drawn larger; just behind it the scale is zero and the
    // point lies far below the screen.
    double edge = (camera.focal - camera.near) / std::cos(camera.bake.pitch);
    EXPECT_GT(nav.scale_at({0, edge - 1e-6}), 1);
    EXPECT_EQ(nav.scale_at({0, edge + 1e-6}), 0);
    EXPECT_EQ(nav.project_world({0, 0, edge + 1e-6}), (Vec2{0, 100000}));
}

TEST_F(ViewTest, TheMappingZoomsAboutItsAnchorAndFillsTheViewport) {
    // The anchor is given in the base size of 1280 by 720. This viewport is twice as large, so the
    // focus lands on twice the anchor, and other points are zoomed by 1.5 about the anchor before
    // they are doubled.
    ScreenMapping near{nav, {0, 0, 2560, 1440}, {640, 576}, 1.5};
    EXPECT_EQ(near.screen_pixel(nav.focus), (Vec2{1280, 1152}));
    for (Vec2 ground : {Vec2{2, 1}, Vec2{-3, -8}})
        EXPECT_NEAR(
            (near.screen_pixel(ground) - (Vec2{640, 576} + (screen.screen_pixel(ground) - Vec2{640, 576}) * 1.5) * 2)
                .length(),
            0, 1e-9);
    // Zoom and viewport make 1.5 * 2 = 3 at the focus, and a sprite is drawn at twice that.
    EXPECT_EQ(near.sprite_scale(nav.focus), 6);
    EXPECT_NEAR(screen.horizon_y(), screen.screen_pixel({0, -1e7}).y, 0.01);
}

TEST(HorizonCameraTest, RefusesAnotherBakeView) {
    std::string view = R"({"pitchDegrees":30,"pixelsPerMeter":48,"cameraDistanceMeters":6})";
    // The pin is the digest of exactly these bytes, so even a changed space would need a new one.
    auto load = [&](std::string pin, int pitch) {
        engine::MemoryPackage package;
        auto put = [&](std::string path, std::string text) {
            package.files[path] = engine::Bytes(text.begin(), text.end());
        };
        put("view.json", view);
        put("ports/pixel-horizon-camera-v1/policy-v1.json",
            fmt::format(
                R"({{"bakeView":"view.json","bakeViewSha256":"{}","pitchDegreesAboveGround":{},"focalMeters":6.6,
                         "nearMeters":2,"fogStartMeters":10,"fogEndMeters":20,"dayGround":"#ffffff","nightGround":"#102030"}})",
                pin, pitch));
        return HorizonCamera::load(package);
    };
    std::string digest = engine::sha256_hex(view);
    EXPECT_TRUE(load(digest, 30));
    // The digest fits but the pitch contradicts the view it names; below, the pitch fits and the
    // digest does not. Each is enough to refuse.
    EXPECT_FALSE(load(digest, 31));
    EXPECT_FALSE(load(std::string(64, '0'), 30));
}

TEST_F(ViewTest, DrawOrderGrowsTowardsTheViewer) {
    // The focus has order 1500 and a metre is worth 32, so 0.01 is a third of a step and is lost
    // in the whole number.
    for (auto [z, order] : std::vector<std::pair<double, int>>{{-0.01, 1500}, {0.01, 1500}, {1, 1532}, {-1, 1468}})
        EXPECT_EQ(nav.depth_order({0, z}), order) << z;
}

TEST_F(ViewTest, CornersTurnOnceUntilLeft) {
    // The last two numbers of a corner are the quarters it turns between: a view already at the
    // first one is turned to the other.
    std::vector<Corner> corners = {{2, 2, 1, 0}, {2, 3, 2, 0}};
    EXPECT_FALSE(nav.tick({5, 5}, corners));
    EXPECT_TRUE(nav.tick({2.5, 3.0}, corners)) << "both are in reach, one acts";
    EXPECT_EQ(nav.quarter, 1);
    EXPECT_TRUE(nav.tick({2.5, 3.0}, corners));
    EXPECT_EQ(nav.quarter, 2);
    EXPECT_FALSE(nav.tick({2.5, 3.0}, corners)) << "standing still turns no further";
    // Going far away makes the corners ready to act again.
    EXPECT_FALSE(nav.tick({9, 9}, corners));
    nav.quarter = 1;
    // Only the first corner is in reach here. The view is already at its quarter 1, so it turns to
    // 0.
    EXPECT_TRUE(nav.tick({2.5, 2.5}, corners));
    EXPECT_EQ(nav.quarter, 0) << "coming back turns back";
}

TEST_F(ViewTest, TheViewTurnsToWhatLiesBehindTheCameraAndBack) {
    // The ground spans z from 10 to 20, so edge lies one metre outside it. That counts as still
    // there for somebody who leaves, but not as there for somebody who arrives.
    constexpr Vec2 out{0, 0}, edge{5, 9}, in{5, 11};
    Lookout lookout({.ground = {0, 10, 10, 10}, .quarter = 2});
    struct Step {
        const char* what;
        Vec2 at;
        int quarter;  // of the view, before
        std::optional<int> wanted;
    };
    // Each step gives the view's present quarter and expects the one to turn to, or nothing. The
    // lookout itself keeps its memory from step to step, also across the two walks.
    const auto walk = [&](std::initializer_list<Step> steps) {
        for (const Step& step : steps) EXPECT_EQ(lookout.visit(step.at, step.quarter), step.wanted) << step.what;
    };
    walk({{"elsewhere", out, 1, {}},
          {"there", in, 1, 2},
          {"stays", in, 2, {}},
          {"at its edge", edge, 2, {}},
          {"leaves", out, 2, 1},
          {"only comes near", edge, 1, {}},
          {"there again", in, 1, 2},
          {"leaves with another view, which the player chose", out, 3, {}}});
    // Somebody who arrives inside has not walked in, so the view stays and there is nothing to
    // turn back on leaving. The next visit turns it as usual.
    lookout.arrive();
    walk({{"comes out of the door there", in, 0, {}}, {"leaves as it came", out, 0, {}}, {"returns", in, 0, 2}});
}

TEST_F(ViewTest, ClippingKeepsWhatCanBeSeen) {
    double nan = std::numeric_limits<double>::quiet_NaN();
    std::vector<Vec2> around = {{-1, -1}, {1, -1}, {1, 30}, {-1, 30}}, behind = {{0, 20}, {1, 20}, {0, 30}};
    auto cut = clipper.clip_near(around, nav);
    // Two corners are in front of the near plane and two behind it. The far pair is replaced by
    // two points on the cut, so there are still four.
    ASSERT_EQ(cut.size(), 4u);
    for (Vec2 p : cut) EXPECT_GE(nav.depth(p), nav.camera().near + 0.05 - 1e-9);
    EXPECT_TRUE(clipper.clip_near(behind, nav).empty());
    around[2].x = nan;
    EXPECT_TRUE(clipper.clip_near(around, nav).empty());
    // Nine corners are one more than the clipper takes, and the answer is empty rather than a part
    // of the shape.
    EXPECT_TRUE(clipper.clip_near(std::vector<Vec2>(9), nav).empty());

    std::vector<Vec2> wide = {{-50, -20}, {50, -20}, {50, 1}, {-50, 1}};
    for (Vec2 p : clipper.present(wide, screen))
        EXPECT_TRUE(screen.viewport().grown(1e-6).contains(p)) << p.x << " " << p.y;
}

TEST_F(ViewTest, SegmentsEndAtTheEdgesOfTheView) {
    auto across = clipper.segment({-50, 0}, {50, 0}, screen);
    ASSERT_TRUE(across);
    EXPECT_NEAR(across->first.x, 0, 1e-6);
    EXPECT_NEAR(across->second.x, 1280, 1e-6);
    EXPECT_TRUE(clipper.segment({0, -2}, {0, 50}, screen)) << "its far end lies behind the camera";
    EXPECT_FALSE(clipper.segment({0, 40}, {1, 50}, screen));
    // This one is in front of the camera but ends far to the left of the view.
    EXPECT_FALSE(clipper.segment({-50, 0}, {-40, 0}, screen));
}

struct CaptionsTest : testing::Test {
    struct Figure {
        double left, away;
        engine::Rect body() const { return {left, 100, 10, 20}; }
    };
    // For each figure whether its name stands over it, below it, or nowhere. The last frame decides.
    std::string names(const std::vector<Figure>& figures, const engine::Rect& own = {}, bool yields = true) {
        std::string list;
        for (int frame = 0; frame < 3; ++frame) {
            list.clear();
            captions.begin(own);
            for (const Figure& figure : figures) {
                const auto id = static_cast<std::size_t>(figure.left);
                const auto spot = captions.place(
                    {.id = id, .away = figure.away, .figure = figure.body(), .size = {12, 8}, .yields = yields});
                list += !spot ? '-' : spot->y < 100 ? '^' : 'v';
            }
        }
        return list;
    }
    Captions captions;
};

TEST_F(CaptionsTest, TheNearestNameIsRead) {
    // Names are 12 wide and these figures stand 6 apart, so only the nearer of the first two is
    // read. The third is far enough aside to keep its own.
    EXPECT_EQ(names({{0, 5}, {6, 3}, {40, 9}}), "-^^");
    EXPECT_EQ(names({{40, 9}, {6, 3.9}, {0, 3.1}}), "^-^") << "of equals always the same, whatever their steps";
    EXPECT_EQ(names({{6, 3}}), "^");
}

TEST_F(CaptionsTest, NoNameLiesOnSomebody) {
    const engine::Rect over{0, 70, 10, 28}, below{0, 121, 10, 30};
    EXPECT_EQ(names({{0, 2}}, over), "v");
    // The captions remember between these calls, so their order matters. The own character has
    // left a little room above, yet the name stays below; only at the next step, ten farther up,
    // does it return.
    EXPECT_EQ(names({{0, 2}}, {0, 60, 10, 30}), "v") << "no going back and forth at each step";
    EXPECT_EQ(names({{0, 2}}, {0, 50, 10, 30}), "^");
    EXPECT_EQ(names({{0, 2}}, below), "^");
    // From 70 to 160 the own character covers both places, above and below the figure, so the name
    // is left out.
    EXPECT_EQ(names({{0, 2}}, {0, 70, 10, 90}), "-") << "it stands behind the own character";
    for (const bool friendly : {true, false}) {
        std::string list;
        for (int frame = 0; frame < 2; ++frame) {
            // Id 1 has not been used in this test before, so no remembered place from the calls
            // above plays a part.
            captions.begin({});
            captions.stands(7, over, true);
            captions.stands(8, {0, 90, 10, 28});  // farther back
            const auto spot =
                captions.place({.id = 1, .away = 2, .figure = {0, 100, 10, 20}, .size = {12, 8}, .yields = friendly});
            list = !spot ? "-" : spot->y < 100 ? "^" : "v";
        }
        EXPECT_EQ(list, friendly ? "v" : "^") << "a friend's name makes way for everybody";
    }
}

}  // namespace
}  // namespace game
