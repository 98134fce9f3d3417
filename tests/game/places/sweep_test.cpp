/*
 * Moves a body made of one round probe among boxes and checks where it ends up, then compares a
 * spatial search with a plain loop over the same hulls. A test fills hulls, may change a hull's
 * yaw, corner, height or previous pose in place, and calls go(), which hands over the hulls, the
 * body and the allowed ground as they are at that moment. stuck() asks the same sweep whether a
 * place overlaps a hull.
 */
#include <gtest/gtest.h>

#include "game/places/hull_index.h"
#include "game/places/hull_sweep.h"

namespace game {
namespace {

using engine::pi;
using engine::Vec3;

constexpr double radius = 0.3, skin = 0.02;

struct SweepTest : testing::Test {
    HullSweep sweep{{.skin = skin,
                     .body_height = 1.5,
                     .sweep_step = 0.1,
                     .max_steps = 40,
                     .recovery_radius = 0.6,
                     .recovery_step = 0.1,
                     .recovery_samples = 16}};
    std::vector<Probe> body = {{0, 0, radius}};
    std::vector<Hull> hulls;
    HullSweep::Allowed allowed = [](Vec3) { return true; };

    static Hull box(double x, double z, double half_width, double half_length, double top = 2) {
        return {.id = "box", .x = x, .z = z, .half_width = half_width, .half_length = half_length, .top = top};
    }
    // Gathered anew at each call, because a push_back on hulls may move its elements and leave
    // older pointers dangling.
    HullSweep::Hulls all() const {
        HullSweep::Hulls pointers;
        for (const Hull& hull : hulls) pointers.push_back(&hull);
        return pointers;
    }
    Vec3 go(Vec3 from, Vec3 to, HullSweep::Mode mode = HullSweep::Mode::room) const {
        return sweep.sweep(from, to, all(), body, allowed, mode);
    }
    bool stuck(Vec3 point) const { return sweep.overlaps(point, all(), body); }
};

TEST_F(SweepTest, WallsStopAndGuide) {
    hulls = {box(2, 0, 0.5, 5)};  // its face stands at x = 1.5
    // The centre stops a radius before the face, at 1.5 - 0.3 = 1.2; the tolerance leaves room for
    // the skin of 0.02.
    Vec3 stopped = go({0, 0, 0}, {3, 0, 0});
    EXPECT_NEAR(stopped.x, 1.5 - radius, 0.05);
    Vec3 slid = go({1, 0, 0}, {1.6, 0, 1});
    EXPECT_NEAR(slid.x, 1.5 - radius, 0.05);
    EXPECT_NEAR(slid.z, 1, 0.05) << "what isn't blocked goes on";
    // A quarter turn puts the half width of 0.5 along z, so the near face is at z = -0.5.
    hulls[0].yaw = pi / 2;  // now it lies along x
    EXPECT_NEAR(go({2, 0, -2}, {2, 0, 1}).z, -0.5 - radius, 0.05);
}

TEST_F(SweepTest, NobodySlipsThroughWhatIsWedgedInTheWay) {
    hulls = {box(0, 0, 0.85, 0.3), box(0, -0.6, 0.17, 0.17)};  // a bench, and something small before its middle
    // The body's edge is at z = -0.32, just 0.02 clear of the bench, and each wish pushes it into
    // the corner between the two boxes.
    Vec3 at{-0.6, 0, -0.62};
    for (int i = 0; i < 60; ++i) {
        const Vec3 next = go(at, at + Vec3{0.04, 0, 0.04});
        // A wish is about 0.057 long, so a step of 0.12 or more would be a jump out of the wedge.
        EXPECT_LT(planar_distance(at, next), 0.12) << "step " << i;
        at = next;
    }
    EXPECT_LT(at.z, 0);
}

TEST_F(SweepTest, RoundThingsAreWalkedAround) {
    hulls = {box(2, 0, 0.2, 0.2)};
    const auto run = [&] {
        Vec3 at{0, 0, 0.08};
        for (int i = 0; i < 80; ++i) at = go(at, at + Vec3{0.06, 0, 0});
        return at.x;
    };
    EXPECT_LT(run(), 2) << "a box stops";
    // The corner is now as large as both half sizes, so no flat face is left to stop at and the
    // offset of 0.08 is enough to slide past.
    hulls[0].corner = 0.2;
    EXPECT_GT(run(), 3);
}

TEST_F(SweepTest, HeightDecidesWhatBlocks) {
    hulls = {box(2, 0, 0.5, 5, 0.5)};
    EXPECT_NEAR(go({1, 0.5, 0}, {3, 0.5, 0}).x, 3, 1e-9) << "on its top";
    // The body reaches from 0 to 1.5, so a bottom at 1.6 clears its head.
    hulls[0].bottom = 1.6, hulls[0].top = 3;
    EXPECT_NEAR(go({1, 0, 0}, {3, 0, 0}).x, 3, 1e-9) << "below it";
}

TEST_F(SweepTest, BodiesInsideABoxComeOutTheNearestWay) {
    hulls = {box(0, 0, 1, 1)};
    // Start and end are the same: even a body that doesn't move is freed.
    Vec3 out = go({0.8, 0, 0.1}, {0.8, 0, 0.1});
    EXPECT_NEAR(out.x, 1 + radius + skin, 1e-9);
    EXPECT_NEAR(out.z, 0.1, 1e-9);
    hulls.push_back(box(2, 0, 0.9, 1));  // that way is blocked now
    EXPECT_FALSE(stuck(go({0.8, 0, 0.1}, {0.8, 0, 0.1})));
}

TEST_F(SweepTest, WhoIsWedgedBehindAThingComesOutOnThisSideOfTheWall) {
    // The gap from z = 0.3 to 0.85 is 0.55 wide, too narrow for a body 0.6 across, so it has to
    // leave sideways and not through the wall.
    hulls = {box(0, 0, 0.3, 0.3), box(0, 1, 5, 0.15)};
    for (const auto mode : {HullSweep::Mode::room, HullSweep::Mode::path}) {
        const Vec3 out = go({0.1, 0, 0.58}, {0.1, 0, 0.58}, mode);
        EXPECT_FALSE(stuck(out));
        EXPECT_LT(out.z, 0.85);
    }
}

TEST_F(SweepTest, MovingBoxesPushAndTurnTheShortWay) {
    hulls = {box(0, 0, 0.5, 0.5)};
    hulls[0].previous = Hull::Pose{-2, 0, 0};
    Vec3 pushed = go({0, 0, 0}, {0, 0, 0});
    EXPECT_FALSE(stuck(pushed));
    // From 179 to -179 degrees the short way is 2 degrees, through 180; a plain average would give
    // 0. Either sign of pi is the same heading.
    Hull turning{.yaw = -179 * pi / 180, .previous = Hull::Pose{0, 0, 179 * pi / 180}};
    EXPECT_NEAR(std::abs(turning.at(0.5).yaw), pi, 1e-9);
}

TEST_F(SweepTest, RefusesWhatIsTooFarOrNoNumber) {
    hulls = {box(50, 0, 1, 1)};
    // 48 at 0.1 a step would take 480 steps, and max_steps is 40.
    EXPECT_EQ(go({0, 0, 0}, {48, 0, 0}), (Vec3{0, 0, 0}));
    EXPECT_EQ(go({1, 0, 1}, {NAN, 0, 0}), (Vec3{1, 0, 1}));
    EXPECT_EQ(go({1, 0, 1}, {2, 0, 1}), (Vec3{2, 0, 1})) << "without a near hull the wish stands";
}

TEST_F(SweepTest, PathsKeepToTheAllowedGround) {
    allowed = [](Vec3 p) { return p.x <= 1; };
    Vec3 end = go({0, 0, 0}, {2, 0, 1}, HullSweep::Mode::path);
    EXPECT_LE(end.x, 1);
    EXPECT_NEAR(end.z, 1, 1e-9) << "it slides along the edge";
}

TEST(HullIndexTest, FindsTheSameAsLookingAtAll) {
    std::vector<Hull> hulls;
    for (int i = 0; i < 200; ++i)
        hulls.push_back({.id = std::to_string(i),
                         .x = (i * 37) % 101 - 50.0,
                         .z = (i * 53) % 97 - 48.0,
                         .half_width = i % 7 * 0.5,
                         .half_length = 1});
    hulls.push_back({.id = "huge", .half_width = 500, .half_length = 500});
    HullIndex index(hulls, 4, 256);
    for (Vec3 from : {Vec3{0, 0, 0}, {-30, 0, 22}, {49, 0, -47}}) {
        Vec3 to = from + Vec3{1, 0, -0.5};
        std::vector<const Hull*> found;
        index.find(from, to, radius, found);
        std::vector<std::string> near, expected;
        for (const Hull* hull : found) near.push_back(hull->id);
        for (const Hull& hull : hulls)
            if (std::hypot(hull.x - from.x, hull.z - from.z) < hull.extent() + radius + planar_distance(from, to))
                expected.push_back(hull.id);
        // The search may return more than is near, but must not miss a hull that the plain loop
        // finds.
        for (const std::string& id : expected) EXPECT_NE(std::find(near.begin(), near.end(), id), near.end()) << id;
        EXPECT_LT(near.size(), 60u);
    }
    std::vector<const Hull*> all;
    // A path this long covers more cells than could be visited, and must still give back the whole
    // set.
    index.find({0, 0, 0}, {1e300, 0, 0}, 1, all);
    EXPECT_EQ(all.size(), hulls.size());
}

}  // namespace
}  // namespace game
