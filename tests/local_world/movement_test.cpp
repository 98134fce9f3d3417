// What the world believes of where people say they are.
#include "local_world/rules/movement.h"

#include "tests/local_world/fight_test.h"

namespace local_world {
namespace {

class MovementTest : public FightTest {
protected:
    // A pose as its game sends it, and the place that others see after the next beat.
    Point step(Game& game, Point to) {
        const std::uint32_t revision = world_.tables.players.find(game.visitor->actor)->motion_revision;
        EXPECT_EQ(call(game, "move_intent", movement(++frame_, to, revision)), "");
        beat();
        return place(game);
    }
    bool believes(Game& game, Point to) {
        const Point there = step(game, to);
        return there.x == to.x && there.y == to.y && there.z == to.z;
    }

    std::uint32_t frame_ = 0;
};

TEST_F(MovementTest, PeopleGoRoundWhatIsSolid) {
    struct Case {
        const char* what;
        Point from, to;
        bool possible;
    };
    constexpr float front = 14, west = -20030;  // two faces of the club
    const Case cases[] = {
        {"along a wall", {-20023, 0, front - 0.3f}, {-20022, 0, front - 0.3f}, true},
        {"into it", {-20023, 0, front - 0.3f}, {-20023, 0, front + 1}, false},
        {"into it, below the floor", {-20023, 0, front - 0.3f}, {-20023, -3, front + 1}, false},
        {"into one upstairs, between the floors", {-21013, 8, -12}, {-21014.5f, 7, -12}, false},
        {"into it, high up", {-20023, 0, front - 0.3f}, {-20023, 100, front + 1}, false},
        {"round a corner", {west + 0.4f, 0, front - 0.3f}, {west - 0.3f, 0, front + 0.4f}, true},
        {"through a corner", {west + 3.1f, 0, front - 0.3f}, {west - 0.3f, 0, front + 3.1f}, false},
        {"out of a wall", {-20023, 0, front + 2}, {-20023, 0, front - 0.5f}, true},
        {"a run in a bad network", {-20005, 0, 5}, {-20003, 0, 5}, true},
        {"faster than anyone", {-20005, 0, 5}, {-19999, 0, 5}, false},
        {"up to the wall of the club's hall", {-675, 0, -400}, {-675.7f, 0, -400}, true},
        {"over the edge of the meadow", {-19969, 0, 5}, {-19967, 0, 5}, false},
        {"into another place", {-20005, 0, 5}, {-21000, 0, 5}, false},
    };
    for (const Case& each : cases) {
        Game& game = join(each.from);
        EXPECT_EQ(believes(game, each.to), each.possible) << each.what;
        EXPECT_EQ(world_.tables.corrections.find(game.visitor->actor) != nullptr, !each.possible) << each.what;
        world_.disconnect(*game.visitor);
    }
}

TEST(WaysTest, NoStepLeadsPastAShutGate) {
    game::Places places = *game::Places::load(engine::FolderPackage({BAKED_DATA, "data"}));
    const Ways ways(places);
    const game::SluicePlan& plan = places.sluice();
    constexpr float furthest = 1.5f;  // on foot, between two poses
    for (const std::size_t first : {std::size_t{0}, plan.packs.size()}) {
        places.shut_gates(0, first);
        for (const game::SluicePlan::Pack& pack : plan.packs)
            for (const double aside : {0.0, 10.0, 13.2, -13.2}) {  // the last two: close to a wall
                const double x = plan.origin(0) + aside;
                EXPECT_EQ(
                    ways.leads(Point::at({x, 0, pack.gate_z + 0.6}), Point::at({x, 0, pack.gate_z - 0.6}), furthest),
                    first > 0)
                    << pack.name << ", " << aside;
            }
    }
}

TEST_F(MovementTest, WhoGetsOffFliesOnUntilTheyHearOfIt) {
    Game& game = join({-20005, 0, 5}, {{"wings", "white_levitation_wings", true}});
    game.late = std::chrono::milliseconds(300);
    const auto mount = [&] { EXPECT_EQ(ask(game, "/api/inventory", {{"action", "toggle_mount"}}).status, 200); };
    const auto flies = [&](int beats) {  // to and fro; metres
        float metres = 0;
        for (; beats > 0; --beats) {
            const float before = place(game).x;
            metres += std::abs(step(game, {beats % 2 ? -20005 : -20005.7f, 0, 5}).x - before);
        }
        return metres;
    };
    mount();
    EXPECT_NEAR(flies(20), 14, 0.1);
    mount();
    EXPECT_NEAR(flies(16), 11.2, 0.1) << "also where a packet was lost";
    EXPECT_LT(flies(40), 18) << "and then as fast as anyone on foot";
}

TEST_F(MovementTest, NobodyIsBelowTheFloor) {
    Game& game = join({-20005, 0, 5});
    const Point there = step(game, {-20004, -3, 5});
    EXPECT_EQ(there.x, -20004);
    EXPECT_EQ(there.y, 0);
    constexpr float beside_pot = -19994.24f;
    stand(game, {beside_pot, 0.3f, 12.5f});
    EXPECT_EQ(step(game, {beside_pot, 0, 12.5f}).y, 0) << "nor on what they came down beside";
}

TEST(StandingTest, WhoeverStandsOnAThingIsWithinReach) {
    const engine::FolderPackage baked({BAKED_DATA, "data"});
    const game::Places places = *game::Places::load(baked);
    const engine::ManualClock clock;
    World world(clock);
    const Ways ways(places);
    const Movement::Data data = *Movement::Data::load(baked);
    const Movement movement(world, ways, data);
    const auto is_airborne = [&](Point at) {
        world.transact([&] { world.tables.players.put({.actor = "Fern", .place = at}); });
        return movement.is_airborne("Fern");
    };
    EXPECT_FALSE(is_airborne({-20000, 0.2f, 9}));
    EXPECT_TRUE(is_airborne({-20000, 0.5f, 9}));
    const Json physical = *baked.read_json("ports/king-slime-v1/physical-v1.json");
    int low = 0;
    for (const Json& hull : physical["hulls"]) {
        Point on{hull["x"], hull["top"], hull["z"]};
        if (on.y > 1) continue;
        ++low;
        EXPECT_FALSE(is_airborne(on)) << hull["id"];
        on.y += 1.5f;  // what stands close beside it may be higher
        EXPECT_TRUE(is_airborne(on)) << hull["id"];
    }
    EXPECT_GT(low, 0);
}

TEST_F(MovementTest, WhoeverStandsIsLaidOntoTheFloor) {
    Game& game = join({-20000, 0, 2});
    const game::Places places = *game::Places::load(engine::FolderPackage({BAKED_DATA, "data"}));
    game::HullSweep::Hulls things;
    places[0].solids->find({-20000, 0, 2}, {-20000, 0, 2}, 60, things);
    int low = 0;
    for (const game::Hull* thing : things) {
        if (!thing->support || thing->top < 0.4 || thing->top > 1) continue;
        ++low;
        const Point top = Point::at({thing->x, thing->top, thing->z});
        for (const float inside : {0.1f, 0.2f, top.y}) {
            stand(game, top);
            EXPECT_EQ(step(game, {top.x, top.y - inside, top.z}).y, top.y) << thing->id << ", " << inside;
        }
    }
    EXPECT_GT(low, 0);
}

TEST_F(MovementTest, ANewConnectionWalksNoFaster) {
    constexpr Point start{-20015, 0, 5};
    Game* game = &join(start);
    const std::int64_t account = game->visitor->account;
    for (int connection = 0; connection < 10; ++connection) {
        step(*game, {place(*game).x + 4.5f, 0, 5});
        game = &join_as(account);
        frame_ = 0;
    }
    EXPECT_LT(place(*game).x, start.x + 25) << "in half a second";
    pass(1'000);
    EXPECT_TRUE(believes(*game, {place(*game).x + 3, 0, 5})) << "a slow line may bring a second at once";
}

// What a stalled line may deliver at once is the way of its silence.
TEST_F(MovementTest, WhoIsHeardAllTheTimeSavesUpNoWay) {
    Game& game = join({-20020, 0, 5});
    const auto goes = [&](int steps, float metres) {  // all in one beat
        const std::uint32_t revision = world_.tables.players.find(game.visitor->actor)->motion_revision;
        const Point from = place(game);
        for (int i = 1; i <= steps; ++i)
            (void)call(game, "move_intent",
                       movement(++frame_, {from.x + metres * static_cast<float>(i), 0, 5}, revision));
        beat();
        return place(game).x - from.x;
    };
    for (int i = 0; i < 100; ++i) EXPECT_TRUE(believes(game, place(game)));
    EXPECT_LT(goes(5, 4), 6);
    for (int i = 0; i < 10; ++i) {
        EXPECT_EQ(act(game, "guard_end"), "");  // without a pose
        pass(500);
    }
    EXPECT_LT(goes(5, 4), 6);
    world_.tables.corrections.erase(game.visitor->actor);

    const float pace = 3.7f, step = pace / 20;
    for (const int silence : {3000, 1000, 2000}) {
        pass(silence);
        EXPECT_NEAR(goes(silence / 50, step), pace * static_cast<float>(silence) / 1000, 0.01) << silence;
        for (int i = 0; i < 10; ++i) EXPECT_NEAR(goes(1, step), step, 0.01);
    }
}

TEST_F(MovementTest, NobodyAppearsInsideSomebodyElse) {
    std::vector<Game*> games;
    for (int i = 0; i < 30; ++i) games.push_back(&join({-20001.5f, 0, 9.2f}));
    const auto nearest = [&] {
        float least = 100;
        for (const Game* one : games)
            for (const Game* other : games)
                if (one != other) least = std::min(least, distance_between(place(*one), place(*other)));
        return least;
    };
    EXPECT_GT(nearest(), 0.8f);
    EXPECT_LT(distance_between(place(*games.back()), place(*games.front())), 4);
    for (Game* game : games) {
        stand(*game, {-20000, 0, -28});
        EXPECT_EQ(go(*game, "android-tamrik-entry-v1"), "");
    }
    EXPECT_GT(nearest(), 0.8f) << "behind a door";
}

TEST_F(MovementTest, OnlyWhoHasJumpedIsInTheAirAndNotForLong) {
    Game& game = join({-20000, 0, 2});
    EXPECT_EQ(step(game, {-20000, 0.9f, 2}).y, 0) << "without a jump";
    step(game, {-20000, 0, 2});

    EXPECT_EQ(act(game, "jump"), "");
    constexpr float speed = 5.8f, gravity = 17;
    for (float t = 0.05f; t < 2 * speed / gravity; t += 0.05f) {
        const float height = speed * t - gravity * t * t / 2;
        EXPECT_EQ(step(game, {-20000, height, 2}).y, height) << t;
    }
    step(game, {-20000, 0, 2});

    EXPECT_EQ(act(game, "jump"), "");
    EXPECT_EQ(step(game, {-20000, 0.9f, 2}).y, 0.9f);
    pass(600);
    EXPECT_EQ(place(game).y, 0.9f) << "the network may be slow";
    pass(1000);
    EXPECT_EQ(place(game).y, 0) << "who says nothing more has come down";
    EXPECT_EQ(step(game, {-20000, 0.9f, 2}).y, 0);
    EXPECT_EQ(world_.tables.corrections.find(game.visitor->actor), nullptr);
}

TEST_F(MovementTest, ABlowComesOutOfTheAirOnlyFromUpThere) {
    Game& game = join({-20000, 0, 2});
    world_.transact([&] {
        PlayerRow row = *world_.tables.players.find(game.visitor->actor);
        row.clip = "jump_loop";  // as a game may say from the ground
        world_.tables.players.put(row);
    });
    EXPECT_EQ(act(game, "light"), "");
    EXPECT_EQ(state(game)["action"]["environment"], "ground");
    pass(1000);

    EXPECT_EQ(act(game, "jump"), "");
    step(game, {-20000, 0.9f, 2});
    EXPECT_EQ(act(game, "light"), "");
    EXPECT_EQ(state(game)["action"]["environment"], "air");
}

TEST_F(MovementTest, WingsCarryAsFarAsTheyDo) {
    Game& game = join({-20005, 0, 5}, {{"wings", "white_levitation_wings", true}});
    ASSERT_EQ(ask(game, "/api/inventory", {{"action", "toggle_mount"}}).status, 200);
    for (int i = 1; i < 100; ++i) ASSERT_TRUE(believes(game, {-20005 + 0.1f * i, std::min(1.1f, 0.15f * i), 5})) << i;
    ASSERT_EQ(ask(game, "/api/inventory", {{"action", "toggle_mount"}}).status, 200);
    EXPECT_TRUE(believes(game, {-19995, 1, 5})) << "falls from where it flew";
}

}  // namespace
}  // namespace local_world
