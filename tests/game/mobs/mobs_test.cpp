/*
 * Feeds rows of the world's tables to mobs and checks what they show. The first fixture drives one
 * mob by hand: each row is told to the connection, read back and given to the mob, whose clock
 * moves only as the test says. The second drives the whole collection, which has to read the
 * tables and update before its list or drawing can be checked, and counts vertices and indices
 * instead of looking at pictures. In both, a row older than the last one known changes nothing.
 */
#include "game/mobs/mobs.h"

#include "game/ui/interface.h"
#include "tests/support/feature_test.h"
#include "tests/support/land.h"

namespace game {
namespace {

using engine::Vec3;

struct MobTest : FeatureTest {
    // The row of the one slime, as the world would write it next.
    void say_row(Json changes) {
        // Changes pile up in the state, so a column stays as last told, and the time grows by 50
        // with each row to keep it news. The first row makes the mob; later ones are taken by it.
        for (const auto& [column, value] : changes.items()) state[column] = value;
        state["updatedAt"] = state["updatedAt"].get<int>() + 50;
        tell("world_mobs", {state});
        const MobRow next(*connection->tables()["world_mobs"].begin());
        if (mob)
            mob->take(next);
        else
            mob.emplace(next, 0);
    }
    void pass(double seconds) {
        // Seconds and world milliseconds advance in step, 0.01 against 10. There has to be a mob
        // already, so say_row() comes first.
        for (double left = seconds; left > 0; left -= 0.01) mob->update(0.01, at += 10, player);
    }

    Json state = {{"mobId", "meadow:green:7"}, {"x", 5},    {"health", 30},
                  {"maxHealth", 30},           {"life", 1}, {"updatedAt", 50}};
    std::optional<Mob> mob;
    double at = 0;  // world milliseconds
    Vec3 player;
};

TEST_F(MobTest, ShowsWhatHappensToIt) {
    enter();
    say_row({});
    EXPECT_EQ(mob->row().profile, "green");
    EXPECT_EQ(mob->clip(), "hop");

    say_row({{"health", 20}, {"hitAt", 100}});
    EXPECT_EQ(mob->clip(), "hit");
    EXPECT_TRUE(mob->flashes());
    pass(0.2);
    EXPECT_FALSE(mob->flashes());
    pass(0.3);
    EXPECT_EQ(mob->clip(), "hop");

    // Long enough without a hop that the next one counts as the first again.
    pass(4);  // in peace
    say_row({{"rotation", -1.5}, {"hopAt", 200}});
    pass(0.02);
    EXPECT_EQ(mob->clip(), "notice") << "its first hop toward somebody";
    pass(0.6);
    say_row({{"x", 4}, {"hopAt", 300}});
    pass(0.02);
    EXPECT_EQ(mob->clip(), "chase");
    // The player hasn't moved, so the turn from -1.5 to 1.5 alone makes the hop lead away from
    // them.
    say_row({{"rotation", 1.5}, {"hopAt", 400}});
    pass(0.02);
    EXPECT_EQ(mob->clip(), "flee");

    say_row({{"health", 0}, {"hitAt", 500}});
    EXPECT_EQ(mob->clip(), "death") << "a blow that kills is no wound";
    const MobClip death{.duration = 0.65, .frames = {}};
    pass(0.5);
    EXPECT_FALSE(mob->gone(death));
    pass(0.3);
    EXPECT_TRUE(mob->gone(death));
    say_row({{"health", 30}, {"life", 2}, {"x", 9}});
    EXPECT_EQ(mob->clip(), "rebirth");
    EXPECT_FALSE(mob->flashes());
    EXPECT_EQ(mob->place().x, 9) << "it doesn't slide there";
}

TEST_F(MobTest, ThreatensAsLongAsTheWorldWarns) {
    enter();
    say_row({});
    tell("world_combat_enemies_v1",
         {{{"id", "meadow:green:7"}, {"state", R"({"action":{"startedAt":1000,"activeAt":2000}})"}}});
    const MobWarning warning(*connection->tables()["world_combat_enemies_v1"].begin());
    const MobClip clip{.duration = 0.6, .frames = {{.starts = 0}, {.starts = 0.3}, {.starts = 0.5}}};

    at = 1000;
    mob->warn(&warning, at);
    EXPECT_EQ(mob->clip(), "wind_up");
    // The warning lasts 1000 ms and the clip 0.6 s. After 0.4 s that is 0.4 × 0.6 = 0.24 into the
    // clip, still before the picture at 0.3; after 0.99 s it is 0.594, past the one at 0.5.
    pass(0.4);
    EXPECT_EQ(mob->frame(clip).starts, 0) << "stretched over the whole warning";
    say_row({{"hitAt", 1300}, {"health", 25}});
    EXPECT_EQ(mob->clip(), "wind_up") << "a wound doesn't hide the warning";
    pass(0.59);
    EXPECT_EQ(mob->frame(clip).starts, 0.5);
    at = 2000;
    mob->warn(nullptr, at);
    EXPECT_EQ(mob->clip(), "strike");
    pass(0.4);
    EXPECT_EQ(mob->clip(), "rest");

    // This warning ends at 1500, before its activeAt of 2000, so no strike follows.
    mob->warn(&warning, 1000);
    mob->warn(nullptr, 1500);
    EXPECT_EQ(mob->clip(), "rest") << "broken before it struck";
}

TEST_F(MobTest, OldNewsChangeNothing) {
    enter();
    say_row({{"updatedAt", 1000}});
    // say_row() adds 50 each time, so the mob stands at 1050 and this row comes with 950.
    state["updatedAt"] = 900;
    say_row({{"health", 1}});
    EXPECT_EQ(mob->row().health, 30);
    EXPECT_FALSE(mob->flashes());
}

struct MobsTest : FeatureTest {
    std::size_t seen() {
        mobs.read(connection->tables());
        mobs.update(moment());
        return mobs.list().size();
    }

    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    const std::unique_ptr<Landscape> landscape = load_land(package);
    Mobs mobs{package, scheduler, *landscape, interface->theme.fonts(), *MobPolicy::load(package)};

    // A slime near the player, and how it looks once its page is read.
    void tell_health(int health, int most) {
        place.built = true;  // nothing throws shadows there
        if (!connection->world_ready()) enter();
        tell("world_mobs", {{{"mobId", "meadow:green:7"},
                             {"x", -20010},
                             {"health", health},
                             {"maxHealth", most},
                             {"life", 1},
                             {"updatedAt", updated_at += 50}}});
        ASSERT_EQ(seen(), 1u);
    }
    engine::DrawList drawn(std::string_view aimed_at) {
        engine::DrawList list;
        // The pictures may take several frames to arrive, so drawing is repeated until something
        // shows. If nothing has after 2000 frames, the list is returned empty.
        for (int frame = 0; frame < 2000 && list.indices().empty(); ++frame) {
            captions.begin({});
            mobs.draw(engine::Painter(list), moment(0), own, captions, aimed_at);
            game.player.frame();
        }
        return list;
    }

    OwnShape own;
    Captions captions;
    int updated_at = 0;
};

TEST_F(MobsTest, TheyGoAndComeWithTheWorld) {
    enter();
    Json near = {{"mobId", "meadow:green:7"}, {"x", -20010}, {"health", 30}, {"life", 1}, {"updatedAt", 50}},
         far = near;
    far["mobId"] = "meadow:green:8";
    // Too far from the player to be listed, though the world tells of both.
    far["x"] = -20500;
    tell("world_mobs", {near, far});
    EXPECT_EQ(seen(), 1u);
    mobs.lose_world();
    EXPECT_EQ(seen(), 0u);
    near["updatedAt"] = 100;
    tell("world_mobs", {near, far});
    EXPECT_EQ(seen(), 1u);
}

TEST_F(MobsTest, WhoeverHasNoPicturesIsAPlainDisc) {
    tell_health(30, 30);
    MobPolicy lost = *MobPolicy::load(package);
    lost.atlas = "lost.json";
    lost.pages.clear();
    Mobs plain{package, scheduler, *landscape, interface->theme.fonts(), lost};
    plain.read(connection->tables());
    plain.update(moment());
    const auto drawn = [&](double seconds) {
        engine::DrawList list;
        captions.begin({});
        plain.draw(engine::Painter(list), moment(seconds), own, captions, "");
        return list.indices().size();
    };
    EXPECT_EQ(drawn(0), 0u) << "they may still come";
    EXPECT_GT(drawn(2), 0u);
}

TEST_F(MobsTest, OnlyWhoOneFightsHasAName) {
    tell_health(30, 30);
    const std::size_t body = drawn("").indices().size();
    ASSERT_GT(body, 0u);
    // No mob here has this id, so aiming at it adds nothing to the drawing.
    EXPECT_EQ(drawn("meadow:green:8").indices().size(), body);
    EXPECT_TRUE(mobs.aimed().empty());
    const std::size_t named = drawn("meadow:green:7").indices().size();
    EXPECT_GT(named, body);
    EXPECT_FALSE(mobs.aimed().empty());
    tell_health(12, 30);
    const std::size_t hurt = drawn("").indices().size();
    EXPECT_GT(hurt, body) << "whoever is hurt has a bar";
    // A hurt mob that isn't aimed at gets the bar without the name, so its count lies between the
    // two.
    EXPECT_LT(hurt, named);
}

TEST_F(MobsTest, EachPieceOfABarIsATenthOfItsHealth) {
    // Tenths are rounded down: 7 of 20 is 3.5 and lights 3. A living mob keeps at least one, so 1
    // of 20, which is 0.5, lights 1. A maximum of 0 counts as full.
    const struct { int health, most, lit; } cases[] = {{20, 20, 10}, {7, 20, 3}, {1, 20, 1}, {5, 0, 10}};
    for (const auto& [health, most, lit] : cases) {
        tell_health(health, most);
        constexpr std::uint32_t red = 0xff615ae8;
        const engine::DrawList list = drawn("meadow:green:7");
        // A lit piece is a rectangle with four vertices of this colour, hence the 4.
        EXPECT_EQ(std::ranges::count(list.vertices(), red, &engine::Vertex::color), 4 * lit) << health << " / " << most;
    }
}

}  // namespace
}  // namespace game
