/*
 * Walks characters through doors, an elevator and the rule about mounts, always by go() with a
 * door's name. An empty answer means that the character was moved, and the tests then measure
 * where it stands. Refusals are compared word for word, because being too far away, riding and an
 * unknown door each have their own.
 */
#include "tests/local_world/fight_test.h"

namespace local_world {
namespace {

using PortalsTest = FightTest;

TEST_F(PortalsTest, ADoorLeadsInAndOutAgainFromNearby) {
    struct Case {
        const char* in;
        const char* out;
        Point outside, inside;
    };
    const Case cases[] = {
        {"android-tamrik-entry-v1", "android-tamrik-exit-v1", {-20000, 0, -26}, {-21000, 0, 38}},
        {"android-club-entry-v1", "android-club-exit-v1", {-20028, 0, 12}, {-646.75f, 0, -367}},
    };
    for (const Case& door : cases) {
        SCOPED_TRACE(door.in);
        // Eight metres off is too far even for the right door.
        Game& game = join({door.outside.x, 0, door.outside.z + 8});
        EXPECT_EQ(go(game, door.in), "Come closer");
        stand(game, door.outside);
        // The way out is asked for from the outside, so knowing its name is not enough: one has to
        // stand at its other end.
        EXPECT_EQ(go(game, door.out), "Come closer");
        EXPECT_EQ(go(game, door.in), "");
        EXPECT_LT(distance_between(place(game), door.inside), 0.01f);
        EXPECT_EQ(go(game, door.in), "Come closer");
        EXPECT_EQ(go(game, door.out), "");
        EXPECT_LT(distance_between(place(game), door.outside), 1);
    }
    EXPECT_EQ(go(join({}), "android-moon-entry-v1"), "This door leads nowhere yet");
}

TEST_F(PortalsTest, TheElevatorStopsAtEachFloor) {
    Game& game = join({-21006, 0, -21});
    // Each floor is 8 higher than the one below, with the first at 0, so the fifth is at (5 - 1) *
    // 8 = 32. The order mixes rides up and down over several floors.
    for (const auto& [floor, height] : {std::pair{"5", 32.f}, {"2", 8.f}, {"3", 16.f}, {"1", 0.f}}) {
        EXPECT_EQ(go(game, fmt::format("android-tamrik-elevator-v1:{}", floor)), "");
        EXPECT_EQ(place(game).y, height);
        // Three seconds would show a fall if nothing held the character up.
        pass(3000);
        EXPECT_EQ(place(game).y, height) << "there is a floor";
    }
    // On the second floor's height, but 41 away from the elevator along z.
    stand(game, {-21006, 8, 20});
    EXPECT_EQ(go(game, "android-tamrik-elevator-v1:1"), "Come closer");
}

TEST_F(PortalsTest, NobodyRidesIndoors) {
    Game& game = join({-20000, 0, -26}, {{"cycle", "futuristic_cycle", true}});
    EXPECT_EQ(ask(game, "/api/inventory", {{"action", "toggle_mount"}}).status, 200);
    EXPECT_EQ(go(game, "android-tamrik-entry-v1"), "Get off first. Nobody rides indoors");
    // The same call gets on and off, so this second one ends the ride and the door opens.
    EXPECT_EQ(ask(game, "/api/inventory", {{"action", "toggle_mount"}}).status, 200);
    EXPECT_EQ(go(game, "android-tamrik-entry-v1"), "");
    EXPECT_EQ(ask(game, "/api/inventory", {{"action", "toggle_mount"}}).body["error"], "Mounts cannot be used indoors");
}

}  // namespace
}  // namespace local_world
