#include "local_world/rules/fighters.h"
#include "tests/local_world/duel_test.h"

namespace local_world {
namespace {

// Fights with the King, told from the players' own rows, as a game is.
class KingTest : public DuelTest {
protected:
    Json king(const Game& game) const {
        return *engine::parse_json(world_.tables.king.find(game.visitor->actor)->state);
    }

    bool drinks(const Game& game) {
        const Json items = ask(game, "/api/inventory", {{"action", "list"}}).body["items"];
        const auto potion = std::ranges::find_if(items, [](const Json& item) { return item["kind"] == "hp_potion"; });
        if (potion == items.end()) return false;
        return ask(game, "/api/inventory", {{"action", "consume"}, {"itemId", (*potion)["id"]}}).status == 200;
    }

    struct Outcome {
        double minutes = 0;
        int falls = 0, potions = 0, openings = 0;
        bool won = false;
    };
    // Until he has fallen, or has only that share of his health left.
    Outcome fight(const std::vector<Game*>& players, test::Person person, std::uint64_t seed, double down_to = 0) {
        constexpr float pace = 3.4f * beat_msec / 1000;
        std::vector<test::KingWatcher> watchers;
        for (std::size_t i = 0; i < players.size(); ++i) watchers.emplace_back(person, seed + i);
        std::vector<std::int64_t> drinks_at(players.size());
        Outcome outcome;
        bool open = false, began = false;
        const std::int64_t start = clock_.unix_msec();
        for (; clock_.unix_msec() - start < 9 * 60'000; beat()) {
            const Json boss = king(*players[0])["boss"];
            began |= boss["phase"] != "idle";
            outcome.won = boss["phase"] == "dead";
            if (outcome.won || (began && boss["phase"] == "idle")) break;
            if (boss["health"].get<double>() < down_to * boss["maxHealth"].get<double>()) break;
            const bool now_open = boss["vulnerableUntil"] > clock_.unix_msec();
            outcome.openings += now_open && !std::exchange(open, now_open);
            open = now_open;
            for (std::size_t i = 0; i < players.size(); ++i) {
                Game& game = *players[i];
                const Json body = state(game), news = king(game);
                const double health = body["health"];
                if (health <= 0) {
                    outcome.falls += body["recoverAt"].get<std::int64_t>() - clock_.unix_msec() <= beat_msec;
                    continue;
                }
                const Point here = place(game);
                const auto wish = watchers[i].look({.now = clock_.unix_msec(),
                                                    .self = here,
                                                    .health = health / body["maxHealth"].get<double>(),
                                                    .king = news});
                if (wish.walk)
                    stand(game, ahead(here, *wish.walk, pace));
                else if (wish.strike)
                    (void)act(game, body["energy"] >= 50 ? "burst" : "light", *wish.strike);
                if (wish.drink && clock_.unix_msec() >= drinks_at[i]) {
                    drinks_at[i] = clock_.unix_msec() + 2000;
                    outcome.potions += drinks(game);
                }
            }
        }
        outcome.minutes = static_cast<double>(clock_.unix_msec() - start) / 60'000;
        return outcome;
    }
    Game& join_seasoned(Point place, int level = 5) {
        const auto people = Fighters::Data::load(engine::FolderPackage({BAKED_DATA, "data"}));
        std::int64_t experience = 0;
        for (int passed = 1; passed < level; ++passed) experience += people->experience_after(passed);
        const bool veteran = level >= 6;
        std::vector<Item> items = {{"sword", "tamrik", true, 1, 0, veteran ? "rare" : "uncommon"},
                                   {"potion", "hp_potion", false, 6}};
        for (const char* worn : {"verdant_coat", "verdant_trousers", "verdant_boots"})
            items.push_back({worn, worn, true, 1, 0, veteran ? "uncommon" : "common"});
        return join(place, items, experience);
    }
};

// Two who hardly watch him beat him with somebody of the square at the second or third try; alone it takes an eye for
// him, and the force of a seasoned fighter.
TEST_F(KingTest, WinsAgainstTheCarelessOnly) {
    if (!std::getenv("WHOLE_RUN")) GTEST_SKIP() << "takes three minutes";
    struct Case {
        test::Person person;
        int level, players, companions;
        int least, most;  // victories of ten
    };
    for (const Case& c : std::vector<Case>{{test::careless, 4, 2, 1, 2, 7},
                                           {test::middling, 4, 2, 1, 8, 10},
                                           {test::middling, 4, 1, 0, 0, 0},
                                           {test::middling, 10, 1, 0, 0, 3},
                                           {test::good, 4, 1, 0, 0, 0},
                                           {test::good, 6, 1, 0, 0, 4},
                                           {test::good, 8, 1, 0, 4, 10},
                                           {test::good, 10, 1, 0, 8, 10}}) {
        const std::string name =
            fmt::format("{}, level {}, {} with {}", c.person.name, c.level, c.players, c.companions);
        int won = 0, falls = 0, potions = 0;
        double minutes = 0;
        for (std::uint64_t round = 0; round < 10; ++round) {
            std::vector<Game*> players;
            for (int i = 0; i < c.players; ++i) players.push_back(&join_seasoned({-20003, 0, 11}, c.level));
            for (int i = 0; i < c.companions; ++i)
                EXPECT_EQ(meet(*players[0], "invite_party", i == 0 ? "demo:tank" : "demo:healer"), "");
            pass(500);
            const Json boss = king(*players[0])["boss"];
            for (Game* game : players) stand(*game, {boss["x"].get<float>(), 0, boss["z"].get<float>() + 6});
            pass(500);
            const Outcome outcome = fight(players, c.person, 100 * round + 7);
            won += outcome.won, falls += outcome.falls, potions += outcome.potions, minutes += outcome.minutes;
            for (Game* game : players) world_.disconnect(*game->visitor);
            pass(200'000);
        }
        fmt::print("{}: {} of 10, {:.1f} minutes, {:.1f} falls, {:.1f} potions\n", name, won, minutes / 10,
                   falls / 10.0, potions / 10.0);
        EXPECT_TRUE(won >= c.least && won <= c.most) << name;
    }
}

TEST_F(KingTest, AloneOnlyTheSeasonedBeatHim) {
    for (const auto& [level, wins] : {std::pair{4, false}, {10, true}}) {
        Game& game = join_seasoned({-20023, 0, -10}, level);
        beat();
        EXPECT_EQ(fight({&game}, test::good, 7).won, wins) << "level " << level;
        world_.disconnect(*game.visitor);
        pass(200'000);
    }
}

TEST_F(KingTest, TwoWhoWatchHimBeatHim) {
    const std::vector<Game*> players = {&join_seasoned({-20023, 0, -10}), &join_seasoned({-20026, 0, -10})};
    beat();
    EXPECT_EQ(king(*players[0])["boss"]["phase"], "idle");
    const Outcome outcome = fight(players, test::middling, 12);
    fmt::print("the King: {:.1f} minutes, {} falls, {} potions\n", outcome.minutes, outcome.falls, outcome.potions);
    EXPECT_TRUE(outcome.won);
    EXPECT_GT(outcome.openings, 0);
    const Json boss = king(*players[1])["boss"];
    EXPECT_EQ(boss["mine"], true);
    EXPECT_EQ(boss["maxHealth"], 7200);
    EXPECT_GE(ask(*players[1], "/api/inventory", {{"action", "list"}}).body["progress"]["experience"], 2150);
    pass(181'000);
    EXPECT_EQ(king(*players[1])["boss"]["phase"], "idle");
    EXPECT_GT(distance_between({king(*players[1])["boss"]["x"], 0, 0}, {-20023, 0, 0}), 30);
}

TEST_F(KingTest, WhoHasNotDoneTheirPartLatelyNeitherStrengthensHimNorIsPaid) {
    Game &ann = join_seasoned({-20023, 0, -10}, 20), &bob = join_seasoned({-20026, 0, -10}, 4),
         &cat = join_seasoned({-20029, 0, -10}, 4), &eve = join_seasoned({-20032, 0, -10}, 4);
    const auto boss = [&] { return king(ann)["boss"]; };
    const auto left = [&] { return boss()["health"].get<double>() / boss()["maxHealth"].get<double>(); };
    const auto strike = [&](Game& game) {
        const auto hit_at = [&] { return world_.tables.mobs.find("meadow:king")->hit_at; };
        for (const std::int64_t before = hit_at(); hit_at() == before; beat()) {
            const Point there{boss()["x"], 0, boss()["z"]};
            stand(game, ahead(there, 0, 3));
            (void)act(game, "light", yaw_between(place(game), there));
        }
        pass(300);
    };
    const auto fights = [&](Game& game) {  // until he feels it
        for (int blows = 0; blows < 12 && boss()["maxHealth"] == 4000; ++blows) strike(game);
    };
    const auto experience = [&](const Game& game) {
        return ask(game, "/api/inventory", {{"action", "list"}}).body["progress"]["experience"].get<int>();
    };
    beat();
    strike(ann);
    (void)fight({&ann}, test::good, 3, 0.8);
    const double before = left();
    fights(bob);  // and goes
    stand(bob, {-20003, 0, 11});
    EXPECT_EQ(boss()["maxHealth"], 7200);
    EXPECT_NEAR(left(), before, 0.03) << "he undoes nothing that she has done";
    (void)fight({&ann}, test::good, 3, 0.2);
    EXPECT_EQ(boss()["maxHealth"], 4000);
    EXPECT_EQ(meet(eve, "king_role", "healer"), "");
    EXPECT_EQ(act(eve, "king:mend"), "");  // nobody who needs it
    strike(eve);
    EXPECT_EQ(boss()["maxHealth"], 4000);
    const int owned[] = {experience(ann), experience(bob), experience(cat), experience(eve)};
    EXPECT_TRUE(fight({&ann, &cat}, test::good, 3).won);
    EXPECT_EQ(experience(ann), owned[0] + 250);
    EXPECT_EQ(experience(bob), owned[1]);
    EXPECT_EQ(experience(cat), owned[2] + 250);
    EXPECT_EQ(experience(eve), owned[3]);
    EXPECT_EQ(king(ann)["boss"]["mine"], true);
    EXPECT_EQ(king(bob)["boss"]["mine"], false);
    EXPECT_EQ(king(eve)["boss"]["mine"], false) << "there is nothing for her in her bag";
    const auto come_back = [&](const Game& last) -> Game& {
        const std::int64_t account = last.visitor->account;
        world_.disconnect(*last.visitor);
        Game& again = join_as(account);
        beat();
        return again;
    };
    const Game& again = come_back(ann);
    EXPECT_EQ(king(again)["boss"]["mine"], true) << "her line may have been cut before she heard of it";
    pass(7'000);
    EXPECT_EQ(king(come_back(again))["boss"]["mine"], false) << "she knows";
}

TEST_F(KingTest, WhoseLineIsCutAsHeFallsIsPaidOnComingBack) {
    Game &ann = join_seasoned({-20023, 0, -10}, 20), &bob = join_seasoned({-20026, 0, -10}, 10);
    beat();
    (void)fight({&ann, &bob}, test::good, 3, 0.1);
    const std::int64_t account = bob.visitor->account;
    world_.disconnect(*bob.visitor);
    const std::int64_t before = store_->condition(account)->value().experience;
    EXPECT_TRUE(fight({&ann}, test::good, 3).won);
    for (int times = 0; times < 2; ++times) {
        const Game& back = join_as(account);
        EXPECT_EQ(ask(back, "/api/inventory", {{"action", "list"}}).body["progress"]["experience"], before + 250);
    }
}

TEST_F(KingTest, EverybodySeesWhomHeIsAfterAndWhoCalledHim) {
    Game &tank = join_seasoned({-20023, 0, -6}), &friendly = join_seasoned({-20023, 0, -10});
    EXPECT_EQ(meet(tank, "king_role", "tank"), "");
    beat();
    EXPECT_FALSE(king(friendly)["boss"].contains("after"));
    const Json boss = king(friendly)["boss"];
    stand(friendly, {boss["x"], 0, boss["z"].get<float>() + 2.8f});
    EXPECT_EQ(act(friendly, "light", yaw_between(place(friendly), {boss["x"], 0, boss["z"]})), "");
    pass(3'000);
    EXPECT_EQ(king(tank)["boss"]["after"], friendly.visitor->actor) << "the nearest";
    EXPECT_EQ(king(tank)["boss"]["calledAt"], 0);
    const std::int64_t called_at = clock_.unix_msec();
    EXPECT_EQ(act(tank, "king:provoke"), "");
    beat();
    EXPECT_EQ(king(friendly)["boss"]["after"], tank.visitor->actor);
    EXPECT_EQ(king(friendly)["boss"]["calledAt"], called_at);
    const std::string gone = tank.visitor->actor;
    world_.disconnect(*tank.visitor);
    pass(300);
    EXPECT_NE(king(friendly)["boss"].value("after", ""), gone);
}

TEST_F(KingTest, HeKeepsToHisClearing) {
    struct Case {
        const char* name;
        Point place;  // where somebody goes after a blow
        bool fought;
    };
    for (const Case& c : std::vector<Case>{{"in his clearing", {-20023, 0, -3}, true},
                                           {"among the first slimes", {-20001.4f, 0, -14.4f}, false},
                                           {"where one gets up", {-20000, 0, -23}, false}}) {
        Game& ann = join_seasoned({-20023, 0, -10});
        const auto boss = [&] { return king(ann)["boss"]; };
        beat();
        while (boss()["phase"] == "idle") {
            const Point there{boss()["x"], 0, boss()["z"]};
            stand(ann, ahead(there, 0, 3));
            (void)act(ann, "light", yaw_between(place(ann), there));
            beat();
        }
        stand(ann, c.place);
        pass(4'500);  // he has forgotten the blow
        bool fought = false;
        for (int i = 0; i < 130; ++i, beat())
            if (const Json now = boss(); now.contains("cast")) {
                const Json& marker = now["cast"]["marker"];
                fought |= distance_between({marker["x"], 0, marker["z"]}, c.place) < 1;
            }
        EXPECT_EQ(fought, c.fought) << c.name;
        EXPECT_EQ(boss()["phase"] != "idle", c.fought) << c.name;
        world_.disconnect(*ann.visitor);
        pass(6'000);
    }
}

TEST_F(KingTest, HeCalmsDownWhenNobodyIsLeftToFight) {
    struct Case {
        const char* name;
        double health;  // the share at which they go
        bool by_falling;
    };
    for (const Case& c :
         std::vector<Case>{{"awake, away", 0.9, false}, {"angry, away", 0.59, false}, {"furious, fallen", 0.2, true}}) {
        Game &ann = join_seasoned({-20023, 0, -10}), &bob = join_seasoned({-20026, 0, -10});
        const auto boss = [&] { return king(ann)["boss"]; };
        beat();
        (void)fight({&ann, &bob}, test::good, 5, c.health);
        EXPECT_EQ(meet(ann, "king_role", "tank"), "Change roles after the fight") << c.name;
        world_.disconnect(*bob.visitor);  // one goes without a word
        pass(1000);
        EXPECT_NE(boss()["phase"], "idle") << c.name;
        if (c.by_falling)
            while (health(ann) > 0) beat();
        else
            stand(ann, {-20001, 0, 9});
        pass(c.by_falling ? 6000 : 11'000);
        EXPECT_EQ(boss()["phase"], "idle") << c.name;
        EXPECT_EQ(boss()["health"], 4000) << c.name;
        EXPECT_FALSE(boss().contains("cast")) << c.name;
        EXPECT_EQ(boss()["mine"], false) << c.name;
        world_.disconnect(*ann.visitor);
    }
}

TEST_F(FightTest, ThePeopleOfTheSquareJoinWhoeverAsksAndFightBesideThem) {
    Game& ann = join({-20003, 0, 11});
    EXPECT_EQ(meet(ann, "invite_party", "demo:dps"), "");
    EXPECT_EQ(meet(ann, "invite_party", "demo:tank"), "");
    EXPECT_EQ(meet(ann, "invite_party", "demo:healer"), "Party full. Someone must leave first");
    stand(ann, {first_slime.x, 0, first_slime.z + 2});
    pass(8'000);
    const auto thimble = [&] { return world_.tables.players.find("demo:dps")->place; };
    EXPECT_LT(distance_between(thimble(), place(ann)), 3.5f);
    const std::string mob = provoke(ann);
    stand(ann, {first_slime.x, 0, first_slime.z + 7});
    for (int i = 0; i < 300 && world_.tables.mobs.find(mob)->health > 0; ++i) beat();
    EXPECT_EQ(world_.tables.mobs.find(mob)->health, 0);
    for (const float floor : {0.f, 8.f}) {
        stand(ann, {-21006, floor + 1, -22});  // she jumps
        pass(500);
        EXPECT_EQ(thimble().y, floor) << "of the tower";
    }
    EXPECT_EQ(meet(ann, "leave_party"), "");
    pass(15'000);
    EXPECT_LT(distance_between(thimble(), {-20004.8f, 0, 13.8f}), 0.5f);  // back at their camp
}

}  // namespace
}  // namespace local_world
