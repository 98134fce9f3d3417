#include "art/gallery/stage.h"

#include <gtest/gtest.h>

#include <set>

#include "art/gallery/loops.h"
#include "art/gallery/reduce.h"
#include "art/gallery/windows.h"

namespace art::gallery {
namespace {

// A grey floor with a ball on it, seen by the usual camera.
class OnAnEmptyFloor : public testing::Test {
protected:
    OnAnEmptyFloor() : stage(view(), 100) {
        stage.floor(Canvas(screen_width, screen_height - 100, paint(stone, 2)), 0, 100, 0);
        stage.add(ball)().ball({}, {0, 20, 0}, {20, 20, 20}, {gold, 1});
    }
    static View view() {
        return View::read({{"pitchDegrees", 30},
                           {"pixelsPerMeter", 48},
                           {"cameraDistanceMeters", 6.45},
                           {"sun", {-0.5, 0.74, 0.45}}});
    }
    // How bright the floor is there, from 0 to 765.
    int floor_at(Vec3 p) const {
        const Vec3 q = stage.screen(p);
        const std::uint32_t c = stage.picture().at(static_cast<int>(q.x), static_cast<int>(q.y));
        return static_cast<int>((c >> 16 & 255) + (c >> 8 & 255) + (c & 255));
    }

    const Vec3 ball{320, 0, 200};
    Stage stage;
};

TEST_F(OnAnEmptyFloor, StrongLightStopsAtThingsAndWalls) {
    stage.rig.shade = {0.5, 0.5, 0.5};
    stage.rig.key = {0.5, 0.5, 0.5};
    stage.rig.to_key = unit({-1, 1, 0});
    stage.rig.open = [](Vec3 p) { return p.x < 500; };
    stage.develop();
    const int lit = floor_at(ball - Vec3{60, 0, 0});
    EXPECT_LT(floor_at(ball + Vec3{34, 0, 0}), lit) << "in the shadow of the ball";
    EXPECT_EQ(floor_at(ball + Vec3{120, 0, 0}), lit) << "beyond its shadow";
    EXPECT_LT(floor_at({560, 0, 200}), lit) << "where no light gets in";
}

TEST_F(OnAnEmptyFloor, WetGroundShowsWhatStandsAboveIt) {
    stage.develop();
    const Vec3 before = ball + Vec3{0, 0, 40};  // where the ball's face is mirrored
    const int dry = floor_at(before), far = floor_at(ball + Vec3{150, 0, 40});
    stage.mirror(
        0, [](int, int) { return 1.0; }, {}, 0, 1000);
    EXPECT_NE(floor_at(before), dry);
    EXPECT_LT(floor_at(ball + Vec3{150, 0, 40}), far) << "empty air is dark";
}

TEST_F(OnAnEmptyFloor, ACornerOfTheRoomLeavesNoGapAboveTheFloor) {
    constexpr int base = 60, corner = 300;
    const std::uint32_t wall = opaque(hex_of(paint(ember, 2))), floor = opaque(hex_of(paint(leaf, 2)));
    Stage room(view(), base);
    room.corner = corner;
    Canvas art(screen_width, room.wall_rows(), paint(ember, 2)),
        ground(screen_width, screen_height - base, paint(leaf, 2));
    room.back_wall(art);
    room.floor(ground, 0, base, 0);
    room.develop();
    const Picture seen = room.picture();
    for (int x = 0; x < screen_width; x++) {
        int foot = 0;
        while (foot < screen_height && seen.at(x, foot) == wall) foot++;
        EXPECT_NEAR(foot, base + std::abs(x - corner) / 2.0, 1) << x;
        for (int y = foot; y < screen_height; y++) ASSERT_EQ(seen.at(x, y), floor) << x << ", " << y;
    }
}

TEST_F(OnAnEmptyFloor, TheSunFindsWindowsBesideACorner) {
    Stage room(view(), 60);
    room.corner = 300;
    let_sun_through(room, {{100, 200, 50, 100, 1, 1}}, unit({-1, 1, 0}));
    const std::pair<Vec3, bool> places[] = {
        {{225, 0, 150}, true},    // it comes in 75 high
        {{180, 0, 150}, false},   // below the window
        {{270, 0, 150}, false},   // above it
        {{285, 0, 60}, false},    // beside it
        {{140, 75, 150}, false},  // behind the wall
    };
    for (const auto& [place, lit] : places) EXPECT_EQ(room.rig.open(place), lit) << place.x << ", " << place.z;
}

TEST(Loops, CutOutWhatMoves) {
    std::vector<Picture> frames(frame_count, Picture(40, 20));
    frames[1].set(2, 3, opaque(1));  // a blink
    for (int i = 1; i < frame_count; i++) frames[static_cast<std::size_t>(i)].set(30 + i, 10, opaque(2));
    const std::vector<Loop> found = loops(frames);
    ASSERT_EQ(found.size(), 2u);
    EXPECT_EQ(found[0].frames, 2);
    EXPECT_EQ(found[1].frames, frame_count);
    EXPECT_EQ(loop_sheet(frames, found).at(found[0].width + 2, 3), opaque(1));
}

TEST(Loops, NoneCoversAnother) {
    std::vector<Picture> frames(frame_count, Picture(60, 60));
    for (int i = 0; i < 40; i++) frames[2].set(i, 0, opaque(1)), frames[2].set(0, i, opaque(1));  // a large corner
    frames[1].set(30, 30, opaque(2));                                                             // and what it holds
    frames[1].set(50, 50, opaque(3));
    EXPECT_EQ(loops(frames).size(), 2u);
}

TEST(Reduced, KeepsToItsColoursAndStaysClose) {
    Picture many(64, 64);
    for (int y = 0; y < 64; y++)
        for (int x = 0; x < 64; x++) many.at(x, y) = opaque(static_cast<std::uint32_t>(x * 4 << 16 | y * 4 << 8 | 90));
    const Picture few = reduced(many, 100);
    EXPECT_LE(std::set<std::uint32_t>(few.cells.begin(), few.cells.end()).size(), 100u);
    for (std::size_t i = 0; i < many.cells.size(); i++)
        for (int shift : {16, 8, 0}) {
            const int was = many.cells[i] >> shift & 255, is = few.cells[i] >> shift & 255;
            ASSERT_LE(std::abs(was - is), 32);
        }
    EXPECT_EQ(reduced(few, 100), few);
}

}  // namespace
}  // namespace art::gallery
