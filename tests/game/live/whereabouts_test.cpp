/*
 * Checks how the own character's row decides its place and floor, and which other rows count as
 * being with it. A test sends a world_players table through the scripted connection, lets where
 * read it for the own actor, then asks for the place or tests the other rows one by one. The read
 * has to come first, since both answers depend on where the own character was last found.
 */
#include "game/live/whereabouts.h"

#include "tests/support/scripted_world.h"

namespace game {
namespace {

struct WhereaboutsTest : ScriptedWorld {
    WhereaboutsTest() {
        enter();
        say("SubscribeApplied", applied(2));
        told["world_players"] = own_player(0);
    }

    static Json player(const std::string& id, double x, double y, double z) {
        return {{"actorId", id}, {"x", x}, {"y", y}, {"z", z}};
    }
    // The own character stands there; which of the others are with it?
    std::vector<std::string> together(double x, double y, double z, std::vector<Json> others) {
        others.push_back(player(actor, x, y, z));
        tell("world_players", others);
        const Tables& tables = connection->tables();
        where.read(tables, actor);
        std::vector<std::string> found;
        for (const Row& row : tables["world_players"])
            if (const std::string id(row["actorId"].text()); id != actor && where.shares(row)) found.push_back(id);
        return found;
    }

    static Place place(const char* id, double x, double z, Floor floor = {}) {
        return {.id = id, .origin = {x, z}, .bounds = {x - 26, z - 36, 52, 72}, .floor = std::move(floor)};
    }
    // Bounds reach 26 either way in x and 36 in z, so the club spans x -676 to -624. The two tower
    // entries differ only in their floor, at heights 0 and 4. This must be declared before where,
    // which is built from it.
    const Places places{{place("meadow", -20000, 0), place("tower", -21000, 0, {"1", "Lobby", 0}),
                         place("tower", -21000, 0, {"2", "Canteen", 4}), place("club", -650, -400)}};
    Whereabouts where{places};
};

TEST_F(WhereaboutsTest, TheOwnRowTellsPlaceAndFloor) {
    struct Case {
        double x, y, z;
        const char* place;
        const char* floor;
    };
    // Meadow and tower divide at x -20500, halfway between their origins and far outside both
    // bounds. The floor at height 4 counts from 3.8 but not yet at 3.7, and below the lowest floor
    // it is still floor 1. The club holds only within its bounds: -677 is 1 too far and falls to
    // the meadow, though the club's origin is much nearer.
    for (const Case& c : std::initializer_list<Case>{{-20500, 0, 0, "meadow", ""},
                                                     {-20500.01, 0, 60, "tower", "1"},
                                                     {-21000, 3.7, 0, "tower", "1"},
                                                     {-21000, 3.8, 0, "tower", "2"},
                                                     {-21000, -3, 0, "tower", "1"},
                                                     {-675, 0, -400, "club", ""},
                                                     {-677, 0, -400, "meadow", ""}}) {
        together(c.x, c.y, c.z, {});
        EXPECT_EQ(where.place().id, c.place) << c.x << " " << c.y;
        EXPECT_EQ(where.place().floor.id, c.floor) << c.x << " " << c.y;
    }
    tell("world_players", {});
    EXPECT_FALSE(where.read(connection->tables(), actor)) << "without an own row it stays where it was";
}

TEST_F(WhereaboutsTest, OnlyThoseOfTheSameFloorAndRoomAreThere) {
    // At z -431 this row is still inside the club's bounds, which begin at -436, so bounds alone
    // don't explain why it is left out below.
    Json dj = player("vossk:1", -650, 0, -431);
    dj["clip"] = "dance_loop", dj["robot"] = "mecha";
    const std::vector<Json> others = {player("lobby", -21000, 0.1, 5), player("canteen", -21000, 4, 5),
                                      player("meadow", -20000, 0, 5), player("dancer", -650, 0, -380), dj};
    EXPECT_THAT(together(-21000, 0, 0, others), testing::ElementsAre("lobby"));
    EXPECT_THAT(together(-21000, 4, 0, others), testing::ElementsAre("canteen"));
    EXPECT_THAT(together(-20000, 0, 0, others), testing::ElementsAre("meadow"));
    EXPECT_THAT(together(-650, 0, -400, others), testing::ElementsAre("dancer")) << "the club shows who plays there";
}

}  // namespace
}  // namespace game
