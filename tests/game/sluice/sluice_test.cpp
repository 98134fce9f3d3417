#include "game/sluice/sluice.h"

#include "game/live/whereabouts.h"
#include "tests/game/live/live_session.h"
#include "tests/support/headless_game.h"
#include "tests/support/land.h"

namespace game {
namespace {

using engine::Vec2;
using engine::Vec3;
using testing::Contains;
using testing::HasSubstr;

// ---- The run

TEST(ExpeditionTest, SaysHowFarItIs) {
    struct Case {
        const char *state, *progress, *company;
    };
    for (const Case& c : std::vector<Case>{
             {R"({"id":"1"})", "SAKURA SLUICE  ·  PACK 1 / 3  ·  0 slimes left", ""},
             {R"({"stage":1,"remaining":4,"roster":[{"name":"Ada","online":true},{"name":"Rowan","online":false}]})",
              "SAKURA SLUICE  ·  PACK 2 / 3  ·  4 slimes left", "Ada  /  Rowan · offline"},
             {R"({"stage":3,"bossHealth":7,"bossMaxHealth":9,"roster":5})", "SAKURA SLUICE  ·  FOREMAN  7 / 9 HP", ""},
             {R"({"stage":3,"completed":true})", "SAKURA SLUICE  ·  CLEAR — loot received!", ""}}) {
        const auto run = Expedition::read(engine::JsonText(c.state).root());
        ASSERT_TRUE(run) << c.state;
        EXPECT_EQ(run->progress(), c.progress);
        EXPECT_EQ(run->company(), c.company);
    }
    for (const char* none : {"{}", "[]", "null", "3"}) EXPECT_FALSE(Expedition::read(engine::JsonText(none).root()));
}

// ---- In the game

struct SluiceTest : LiveSession {
    SluiceTest() {
        enter();
        say("SubscribeApplied", applied(2));
        go(-20000, 0);
    }

    // The own character is put there, and the world tells how its expedition is.
    void go(double x, double z, const char* run = nullptr) {
        const engine::Bytes now =
            row("world_players", {{"actorId", actor}, {"x", x}, {"z", z}, {"motionRevision", ++revision}});
        say("TransactionUpdate", change("world_players", now, std::exchange(stands, now)));
        if (run) {
            const engine::Bytes state = row("world_sluice_v1", {{"actorId", actor}, {"state", run}});
            say("TransactionUpdate", change("world_sluice_v1", state, std::exchange(told, state)));
        }
        frame();
        const Tables& tables = connection->tables();
        if (where.read(tables, actor)) live.go_to(where.place()), passage.arrive();
        sluice.read(tables, where.place());
        live.read(tables);
        self = where.place().local({x, 0, z});
        look();
    }
    void look() {
        view.focus = self;
        const ScreenMapping screen(view, {0, 0, 1280, 720}, {640, 430});
        const Moment now{.dt = 0.1,
                         .seconds = 0,
                         .world_ms = 0,
                         .screen = screen,
                         .place = where.place(),
                         .self = self,
                         .height = height,
                         .occupied = occupied};
        sluice.update(now, fighting);
        prompt.update(now);
        game.player.frame();
    }

    void ride(bool mounted) {
        const engine::Bytes now = row("world_mounts_v1", {{"actorId", actor}, {"mounted", mounted}});
        say("TransactionUpdate", change("world_mounts_v1", now, std::exchange(mount, now)));
        frame();
        live.read(connection->tables());
        look();
    }
    std::string sign() const { return sluice.markers().empty() ? "" : sluice.markers().front().kind; }

    engine::Bytes stands = own_player(0), told, mount;
    int revision = 1;
    bool fighting = false;
    Vec2 self;
    double height = 0;
    bool occupied = false;

    const SluicePlan plan = *SluicePlan::load(shipped());
    const double inside = plan.origin(1);
    Whereabouts where{places};
    test::HeadlessScreen game{*this};
    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    std::unique_ptr<Landscape> land = load_land(shipped());
    Company company;
    Toasts toasts{game.application.services().ui, interface->theme};
    Prompt prompt{game.application.services().ui, interface->theme};
    Passage passage{*connection, live, prompt};
    std::vector<std::string> news;
    const ItemParts items{.catalog = *ItemCatalog::load(shipped()),
                          .cards = *CardPolicy::load(shipped()),
                          .painter = *CardStyle::load(shipped())};
    Sluice sluice{{game.services(), *interface, toasts, prompt}, *connection, *land, company, passage,
                  {places, *Clipper::load(shipped()), items}};
    engine::Connection announced = sluice.announced.connect([this](const std::string& text) { news.push_back(text); });
    engine::Connection won = sluice.won.connect([this](const Victory& victory) { news.push_back(victory.line); });
};

TEST_F(SluiceTest, OneStandsOnWhatLiesThere) {
    const Hull thing = plan.props(inside).front();
    const Vec3 top{thing.x, thing.top, thing.z};
    EXPECT_EQ(places[places.find(top)].solids->floor(top), thing.top);
}

constexpr char way_in[] = "Rudada Sluice · Enter / Party [E]", way_out[] = "Leave dungeon [E]";

TEST_F(SluiceTest, OffersTheWayInAndOutWhereTheyAre) {
    const Vec2 entry = plan.entry.place;
    go(entry.x + plan.entry.radius, entry.y);
    EXPECT_TRUE(game.player.sees(way_in));
    go(entry.x + plan.entry.radius + 0.01, entry.y);
    EXPECT_FALSE(game.player.sees(way_in));
    go(entry.x, entry.y);
    height = 0.4;
    look();
    EXPECT_FALSE(game.player.sees(way_in)) << "in the air";
    EXPECT_FALSE(prompt.take());
    ride(true);
    EXPECT_TRUE(game.player.sees(way_in));
    heard_by_world();
    game.player.click(way_in);
    EXPECT_THAT(heard_by_world(), Contains("enter_portal")) << "the world says that nobody rides there";
    EXPECT_FALSE(game.player.sees("Enter solo"));
    passage.refuse("Get off first");
    ride(false);
    height = 0;
    look();
    heard_by_world();
    game.player.click("Get off first");
    const engine::Json pay = (*package.read_json("local-world/fights.json"))["sluice"];
    EXPECT_TRUE(game.player.sees(fmt::format("Your own loot: {} HP + {} MP potion, an elemental stone and {} XP.",
                                             pay["items"]["hp_potion"].get<int>(),
                                             pay["items"]["mana_potion"].get<int>(), pay["experience"].get<int>())))
        << "as the world has it";
    EXPECT_EQ(pay["items"].size(), 2u) << "and nothing that isn't told";
    EXPECT_THAT(pay["stones"], Contains("stone_ember")) << "it stands for whichever stone one gets";
    game.player.click("Enter solo");
    EXPECT_THAT(heard_by_world(), Contains("enter_portal"));
    EXPECT_FALSE(game.player.sees("Enter solo"));

    go(inside, plan.spawn_z, R"({"id":"7"})");
    EXPECT_TRUE(game.player.sees(way_out));
    EXPECT_TRUE(game.player.sees("SAKURA SLUICE  ·  PACK 1 / 3  ·  0 slimes left"));
    fighting = true;
    look();
    EXPECT_FALSE(game.player.sees(way_out)) << "who strikes with E wants to stay";
    EXPECT_FALSE(prompt.press_key());
    EXPECT_TRUE(game.player.sees("Leave dungeon")) << "but can go";
    fighting = false;
    go(inside, plan.spawn_z + 3);
    EXPECT_FALSE(game.player.sees(way_out));
    go(inside, plan.foreman.z);
    EXPECT_FALSE(game.player.sees(way_out)) << "there is work to do";
    EXPECT_EQ(sign(), "boss");

    go(inside, plan.foreman.z + 5.9, R"({"id":"7","completed":true,"stage":3})");
    EXPECT_TRUE(game.player.sees("Leave dungeon"));
    EXPECT_FALSE(prompt.press_key()) << "one may be striking still, and loot lies there";
    for (int i = 0; i < 50; ++i) look();
    EXPECT_TRUE(game.player.sees(way_out));
    EXPECT_EQ(sign(), "portal");
    EXPECT_TRUE(prompt.take());
    EXPECT_THAT(heard_by_world(), Contains("enter_portal"));
    go(entry.x, entry.y);
    game.player.click(way_in);
    EXPECT_TRUE(game.player.sees("Rejoin your expedition"));
    go(entry.x, entry.y, "{}");
    EXPECT_TRUE(game.player.sees("Enter solo")) << "the others have left meanwhile";
}

TEST_F(SluiceTest, OneReadsWhoWouldStayOutside) {
    const Vec2 entry = plan.entry.place;
    go(entry.x, entry.y);
    game.player.click(way_in);
    struct Case {
        const char* ben;  // as the party knows him
        double away;
        bool rides;
        const char* says;
    };
    const char here[] = R"("online":true,"health":9)";
    for (const Case& c :
         std::vector<Case>{{here, 5.9, false, ""},
                           {here, 6.1, false, "Stays outside: Ben · too far away"},
                           {R"("online":true,"health":9,"place":"slime-dungeon-v1:2")", 99, false, ""},
                           {here, 1, true, "Stays outside: Ben · riding"},
                           {R"("online":true,"health":0)", 1, false, "Stays outside: Ben · down"},
                           {R"("online":true,"health":9,"pastime":"Racing")", 1, false, "Stays outside: Ben · racing"},
                           {R"("online":false)", 1, false, "Stays outside: Ben · offline"}}) {
        tell("world_players", {{{"actorId", "b"}, {"name", "Ben"}, {"x", entry.x + c.away}, {"z", entry.y}}});
        tell("world_mounts_v1", {{{"actorId", "b"}, {"mounted", c.rides}}});
        tell("world_party_v1",
             {{{"actorId", actor},
               {"state", fmt::format(R"({{"members":[{{"name":"Ada","self":true}},{{"name":"Ben",{}}}]}})", c.ben)}}});
        company.read(connection->tables(), actor);
        look();
        EXPECT_EQ(game.player.sees("Stays outside"), *c.says != 0) << c.says;
        EXPECT_TRUE(game.player.sees(c.says)) << game.player.screen_text();
    }
}

TEST_F(SluiceTest, WhoIsKeptOutOrPutOutReadsWhy) {
    go(plan.entry.place.x, plan.entry.place.y);
    game.player.click(way_in);
    game.player.click("Enter solo");
    passage.refuse("All sluices busy. Try in a minute");
    look();
    EXPECT_TRUE(game.player.sees("All sluices busy. Try in a minute"));
    for (int i = 0; i < 41; ++i) look();
    EXPECT_TRUE(game.player.sees(way_in));

    go(inside, plan.spawn_z, R"({"id":"7"})");
    go(plan.entry.place.x, plan.entry.place.y, "{}");
    EXPECT_THAT(news, testing::ElementsAre("The sluice was shut. You are outside again."));
    go(inside, plan.spawn_z, R"({"id":"8"})");
    game.player.click(way_out);
    go(plan.entry.place.x, plan.entry.place.y);
    EXPECT_EQ(news.size(), 1u) << "that was wanted";
}

TEST_F(SluiceTest, AClearedRunIsAnnouncedOnce) {
    go(inside, 0, R"({"id":"6","completed":true,"stage":3})");
    EXPECT_EQ(news.size(), 1u) << "the game was started anew as it ended";
    Sluice again{{game.services(), *interface, toasts, prompt}, *connection, *land, company, passage,
                 {places, *Clipper::load(shipped()), items}};
    const auto hears = again.won.connect([this](const Victory& victory) { news.push_back(victory.line); });
    again.read(connection->tables(), where.place());
    EXPECT_EQ(news.size(), 1u) << "one comes back from elsewhere";
    news.clear();
    go(inside, 0, R"({"id":"7","stage":3})");
    go(inside, 0, R"({"id":"7","completed":true})");
    go(inside, 1, R"({"id":"7","completed":true,"stage":3})");
    EXPECT_THAT(news, testing::ElementsAre("Rudada Sluice cleared! Personal loot received."));
    go(inside, 0, R"({"completed":true})");
    EXPECT_EQ(news.size(), 1u) << "nobody knows which one";
    go(inside, 0, R"({"id":"8"})");
    go(inside, 0, R"({"id":"8","completed":true})");
    EXPECT_EQ(news.size(), 2u);
}

TEST_F(SluiceTest, GatesAreInTheWayUntilTheyOpen) {
    const double gate = plan.packs[1].gate_z;
    const auto walk = [&](Vec3 from, Vec3 by) {
        for (int i = 0; i < 40; ++i) from = live.contact().move(from, from + by * 0.05, false).position;
        return from;
    };
    go(inside, gate + 1, R"({"stage":1})");
    EXPECT_GT(walk({inside, 0, gate + 1}, {0, 0, -1}).z, gate + 0.4);
    go(inside, gate + 1, R"({"stage":2})");
    EXPECT_LT(walk({inside, 0, gate + 1}, {0, 0, -1}).z, gate - 0.9);
    EXPECT_NEAR(walk({inside + 12.5, 0, gate + 1}, {1, 0, 0}).x, inside + 13.2, 0.01) << "the wall";
    EXPECT_NEAR(walk({inside, 0, 42.5}, {0, 0, 1}).z, 43.2, 0.01);
}

TEST_F(SluiceTest, TheForemanIsAsWideAsHeLooksAndLetsOneLeave) {
    const std::string id = "run:foreman:1:sluice:1:1:3";
    say("TransactionUpdate", change("world_mobs", row("world_mobs", {{"mobId", id}, {"health", 9}, {"x", inside}})));
    go(inside, 5, R"({"stage":3})");
    const double reach = plan.foreman.body_radius + live.contact().radius(actor);
    Vec3 at{inside, 0, reach + 0.5};
    for (int i = 0; i < 20; ++i) at = live.contact().move(at, at - Vec3{0, 0, 0.05}, false).position;
    EXPECT_NEAR(at.z, reach, 0.02);
    at.z = 0.3;  // he hopped onto somebody
    for (int i = 0; i < 60; ++i) at = live.contact().move(at, at + Vec3{0, 0, 0.05}, false).position;
    EXPECT_GT(at.z, reach);
}

}  // namespace
}  // namespace game
