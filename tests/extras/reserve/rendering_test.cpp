// What pictures in three dimensions, and trees with eight sides, would go by.
#include <gtest/gtest.h>

#include "extras/reserve/display_policy.h"
#include "extras/reserve/tree_views.h"

namespace reserve {
namespace {

// The table ties the choice to the shorter side: "1080" on an upright 1080 by 1920 screen gives
// 1080 by 1920, not 608 by 1080. At 3440 by 1440 the choice "1440" comes out as 2967 by 1242,
// which keeps the shape and, at 3,685,014 pixels, stays just under the 3,686,400 of 2560 by 1440.
TEST(RenderSizes, FollowTheChoiceWithinLimits) {
    const struct {
        const char* choice;
        // "native" goes by the physical size: 10000 by 5000 is halved in shape to 8192 by 4096,
        // and an empty screen still yields one pixel. The other choices take their shape from the
        // logical size.
        engine::Vec2 physical, logical;
        bool touch;
        int width, height;
        bool limited;
    } cases[] = {{"720", {1920, 1080}, {1920, 1080}, false, 1280, 720, false},
                 {"1440", {1920, 1080}, {1920, 1080}, false, 2560, 1440, false},
                 {"1440", {3440, 1440}, {3440, 1440}, false, 2967, 1242, true},
                 {"1080", {1080, 1920}, {1080, 1920}, false, 1080, 1920, false},
                 {"auto", {1920, 1080}, {1920, 1080}, false, 800, 450, false},
                 {"auto", {2400, 1080}, {2400, 1080}, true, 833, 375, false},
                 {"native", {10000, 5000}, {1280, 640}, false, 8192, 4096, true},
                 {"native", {0, 0}, {1280, 640}, false, 1, 1, false},
                 {"4k", {1280, 720}, {0, -3}, false, 720, 720, false}};
    for (const auto& c : cases) {
        const RenderSize size = render_size(c.choice, c.physical, c.logical, c.touch);
        EXPECT_EQ(size.width, c.width) << c.choice << " of " << c.logical.x;
        EXPECT_EQ(size.height, c.height) << c.choice << " of " << c.logical.x;
        EXPECT_EQ(size.limited, c.limited) << c.choice << " of " << c.logical.x;
    }
    // The scale is picture pixels per logical pixel, here 1440 / 1080.
    EXPECT_NEAR(render_size("1440", {1920, 1080}, {1920, 1080}, false).scale, 4.0 / 3, 1e-9);
}

TEST(FrameRates, AreMeasuredOverAWholeSecond) {
    FrameRate rate;
    double now = 0;
    const auto run = [&](double milliseconds, double step) {
        // The clock moves before each sample, so 900 ms in steps of 20 are 45 samples, the last at
        // exactly 900.
        for (const double end = now + milliseconds; now < end;) rate.sample(now += step, false);
    };
    run(900, 20);
    EXPECT_EQ(rate.measured(), 0);
    run(200, 20);
    EXPECT_NEAR(rate.measured(), 50, 0.1);
    // A single gap of two seconds must drop the old rate instead of being averaged into it.
    rate.sample(now += 2000, false);
    EXPECT_EQ(rate.measured(), 0) << "it stood still";
    // These samples span more than a second again, so the zero below comes from the pause and not
    // from too little time.
    run(1100, 10);
    rate.sample(now += 10, true);
    EXPECT_EQ(rate.measured(), 0) << "paused";
}

TEST(TreeViewsTest, EachTreeTurnsWithTheView) {
    // An eighth of a turn is about 0.785, so view 0 ends at half of that, 0.393. Negative angles
    // wrap: a quarter turn back is -2, which becomes 6.
    EXPECT_EQ(TreeViews::nearest(0.3), 0);
    EXPECT_EQ(TreeViews::nearest(0.4), 1);
    EXPECT_EQ(TreeViews::nearest(-engine::pi / 2), 6);
    EXPECT_EQ(TreeViews::page(0, 2), 6);
    EXPECT_EQ(TreeViews::page(3, 2), 4);

    TreeViews views(TreeLight::as_things);
    // The second argument is remembered between these calls, so their order matters. Going from 2
    // to 3 keeps 2 and drops 5, going on to 4 keeps 3 and drops 2, and a repeated 4 leaves 3 as
    // the one to keep.
    EXPECT_EQ(views.held({2, 5}, 2), (std::set{2, 5}));
    EXPECT_EQ(views.held({3, 6}, 3), (std::set{2, 3, 6})) << "people turn back";
    EXPECT_EQ(views.held({6}, 4), (std::set{3, 6}));
    EXPECT_EQ(views.held({}, 4), (std::set{3})) << "no tree is seen";
}

TEST(TreeLights, AreBakedUnlessAFileOfThePlayersSaysOtherwise) {
    for (const auto& [said, light] : {std::pair("", TreeLight::baked),
                                      {R"({"mode":"legacy-lighting"})", TreeLight::as_things},
                                      {R"({"mode":"baked"})", TreeLight::baked},
                                      {R"({"mode":7})", TreeLight::baked},
                                      {R"(["legacy-lighting"])", TreeLight::baked},
                                      {R"({"mode":"legacy-li)", TreeLight::baked}}) {
        engine::MemoryUserFiles files;
        const std::string_view text = said;
        // Only a text with something in it becomes a file, so a case can also stand for a player
        // who has none.
        if (!text.empty()) files.files["tree-render-diagnostic-v1.json"] = engine::Bytes(text.begin(), text.end());
        EXPECT_EQ(tree_light(files), light) << said;
        TreeViews views(tree_light(files));
        // Baked trees hold all eight views whatever is asked for, the others just the one view
        // asked for here.
        EXPECT_EQ(views.held({2}, 2).size(), light == TreeLight::baked ? 8u : 1u) << said;
    }
}

}  // namespace
}  // namespace reserve
