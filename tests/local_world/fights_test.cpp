#include "tests/local_world/fight_test.h"
#include "tests/support/king_watcher.h"

namespace local_world {
namespace {

constexpr Place first_slime{-20001, 0, -4};

// The ground that a slime is about to strike, from its row of warnings.
std::optional<Patch> warning_of(const World& world, const std::string& mob) {
    const StateRow* row = world.tables.warnings.find(mob);
    if (!row) return {};
    const Json state = *engine::parse_json(row->state);
    const Json& action = state["action"];
    const auto real = [](const Json& value) { return value.get<float>(); };
    return Patch{{real(state["x"]), 0, real(state["z"])},
                 real(action["yaw"]),
                 real(action["range"]),
                 real(action["coneDegrees"]),
                 0};
}

struct Duel {
    int blows = 0;
    double seconds = 0, health_lost = 0;
};

struct Person {
    const char* name;
    double sees;               // how many of the warnings
    std::int64_t reacts_msec;  // to those
    double least_health_lost, most_health_lost, most_seconds;
};

class DuelTest : public FightTest {
protected:
    // Walks up to a slime and fights until it falls, as people do: strikes whenever it can, and leaves the shown ground
    // if it sees it in time.
    Duel fight(Game& game, const Person& person, engine::Random& random, std::string_view profile = "green") {
        constexpr float pace = 3.2f * beat_msec / 1000;
        Duel duel;
        const double before = health(game);
        const int blows = state(game)["sequence"];
        const std::int64_t start = clock_.unix_msec();
        const std::string mob = nearest_mob(place(game), profile).id;
        std::int64_t leaves_at = 0;
        bool warned = false;
        while (world_.tables.mobs.find(mob) && world_.tables.mobs.find(mob)->health > 0 && health(game) > 0) {
            const MobRow slime = *world_.tables.mobs.find(mob);
            const Place here = place(game);
            const std::optional<Patch> shown = warning_of(world_, mob);
            if (shown && !warned)
                leaves_at = random.unit() < person.sees ? clock_.unix_msec() + person.reacts_msec : INT64_MAX;
            warned = shown.has_value();
            const float away = distance_between(here, slime.place), yaw = yaw_between(here, slime.place);
            if (shown && clock_.unix_msec() >= leaves_at) {
                if (shown->covers(here)) stand(game, ahead(here, yaw, -pace));
            } else if (away > 2.2f) {
                stand(game, ahead(here, yaw, pace));
            } else {
                (void)act(game, "light", yaw);
            }
            beat();
            if (clock_.unix_msec() - start > 60'000) break;
        }
        duel.blows = int(state(game)["sequence"]) - blows;
        duel.seconds = double(clock_.unix_msec() - start) / 1000;
        duel.health_lost = before - health(game);
        return duel;
    }
};

TEST_F(DuelTest, TheFirstSlimeFallsAfterFourBlowsAndHardlyKills) {
    const Person people[] = {
        {"careless", 0.4, 480, 1, 14, 5}, {"middling", 0.75, 340, 0, 6, 5}, {"good", 0.94, 250, 0, 2, 5}};
    for (const Person& person : people) {
        SCOPED_TRACE(person.name);
        engine::Random random(7);
        Duel all;
        constexpr int duels = 40;
        for (int i = 0; i < duels; ++i) {
            Game& game = join({first_slime.x, 0, first_slime.z + 4});
            const Duel duel = fight(game, person, random);
            all.blows += duel.blows;
            all.seconds += duel.seconds;
            all.health_lost += duel.health_lost;
            world_.disconnect(*game.visitor);
            pass(25'000);  // until it is back
        }
        EXPECT_GE(all.blows, 4 * duels);
        EXPECT_LE(all.blows, 5.2 * duels);
        EXPECT_LE(all.seconds / duels, person.most_seconds);
        EXPECT_LE(all.health_lost / duels, person.most_health_lost);
        EXPECT_GE(all.health_lost, person.least_health_lost * duels);  // it can hit back
        fmt::print("{}: {:.1f} blows, {:.1f} s, {:.1f} health\n", person.name, double(all.blows) / duels,
                   all.seconds / duels, all.health_lost / duels);
    }
}

TEST_F(DuelTest, TenMinutesBringALevelABetterWeaponAndOneDeathAtMost) {
    const Person people[] = {
        {"careless", 0.4, 480, 0, 0, 0}, {"middling", 0.75, 340, 0, 0, 0}, {"good", 0.94, 250, 0, 0, 0}};
    for (const Person& person : people) {
        SCOPED_TRACE(person.name);
        engine::Random random(5);
        Game& game = join({-20001.5f, 0, 9.2f}, {{"sword", "tamrik", true}, {"potions", "hp_potion", false, 2}});
        int drunk = 0, deaths = 0;
        const std::int64_t start = clock_.unix_msec();
        double better_weapon = 0, second_level = 0;
        const auto minutes = [&] { return double(clock_.unix_msec() - start) / 60'000; };
        while (minutes() < 10) {
            beat();
            if (nearest_mob(place(game)).id.empty()) continue;
            fight(game, person, random);
            if (health(game) <= 0) {
                ++deaths;
                pass(4'600);
            }
            pass(700);
            std::vector<LootRow> mine;
            world_.tables.ground_loot.each([&](const LootRow& row) {
                if (row.reserved_for == game.visitor->actor) mine.push_back(row);
            });
            for (const LootRow& row : mine) {
                stand(game, row.place);
                pass(500);
                EXPECT_EQ(pick_up(game, row.id), "");
            }
            const Json bag = ask(game, "/api/inventory", {{"action", "list"}}).body;
            if (!second_level && bag["progress"]["level"] >= 2) second_level = minutes();
            for (const Json& item : bag["items"]) {
                if (item["kind"] == "hp_potion" && health(game) < 45)
                    drunk += ask(game, "/api/inventory", {{"action", "consume"}, {"itemId", item["id"]}}).status == 200;
                if (item["kind"] != "tamrik" || !item.contains("stats") || better_weapon) continue;
                EXPECT_EQ(ask(game, "/api/inventory", {{"action", "equip"}, {"itemId", item["id"]}}).status, 200);
                better_weapon = minutes();
            }
        }
        fmt::print("{}: level 2 after {:.1f} minutes, a better weapon after {:.1f}; {} potions, {} deaths\n",
                   person.name, second_level, better_weapon, drunk, deaths);
        EXPECT_GT(second_level, 0);
        EXPECT_GT(better_weapon, 0);
        EXPECT_LE(deaths, 1);
        world_.disconnect(*game.visitor);
        pass(30'000);
    }
}

TEST(GroundTest, WhoeverStandsOnAThingIsWithinReach) {
    const engine::FolderPackage baked({BAKED_DATA, "data"});
    const auto ground = Ground::load(baked);
    ASSERT_TRUE(ground) << ground.error();
    EXPECT_FALSE(ground->is_airborne({-20000, 0.4f, 9}));
    EXPECT_TRUE(ground->is_airborne({-20000, 0.5f, 9}));
    const Json physical = *baked.read_json("ports/king-slime-v1/physical-v1.json");
    int low = 0;
    for (const Json& hull : physical["hulls"]) {
        Place on{hull["x"], hull["top"], hull["z"]};
        if (on.y > 1) continue;
        ++low;
        EXPECT_FALSE(ground->is_airborne(on)) << hull["id"];
        on.y += 0.5f;
        EXPECT_TRUE(ground->is_airborne(on)) << hull["id"];
    }
    EXPECT_GT(low, 0);
}

TEST_F(FightTest, ASlimeStrikesTheGroundItHasShownAndNothingElse) {
    struct Case {
        const char* what;
        const char* verb;  // pressed while the warning shows
        std::int64_t before_msec;
        float steps_back, height;
        double share;  // of the damage that is felt
    };
    const Case cases[] = {{"stands there", "", 0, 0, 0, 1},
                          {"has walked away", "", 0, 2.5f, 0, 0},
                          {"jumps", "", 0, 0, 0.5f, 0},
                          {"dashes through", "dodge", 100, 0, 0, 0},
                          {"dashed too early", "dodge", 700, 0, 0, 1},
                          {"guards", "guard", 200, 0, 0, 0.3}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        Game& game = join({first_slime.x, 0, first_slime.z + 2});
        world_.transact([&] {  // looks at the slime
            PlayerRow row = *world_.tables.players.find(game.visitor->actor);
            row.rotation = 3.1415927f - 2.3561945f;
            world_.tables.players.put(row);
        });
        const std::string mob = provoke(game);
        for (int i = 0; i < 200 && !warning_of(world_, mob); ++i) beat();
        const Json warning = *engine::parse_json(world_.tables.warnings.find(mob)->state);
        const std::int64_t lands_at = warning["action"]["activeAt"];
        pass(lands_at - each.before_msec - clock_.unix_msec() - beat_msec);
        if (*each.verb) {
            EXPECT_EQ(act(game, each.verb), "");
        }
        Place there = ahead(place(game), yaw_between(nearest_mob(place(game)).place, place(game)), each.steps_back);
        there.y = each.height;
        stand(game, there);
        pass(lands_at - clock_.unix_msec() + beat_msec);
        EXPECT_EQ(100 - health(game), std::round(8 * each.share));
        EXPECT_FALSE(warning_of(world_, mob));
        world_.disconnect(*game.visitor);
        pass(30'000);
    }
}

TEST_F(FightTest, WhoeverFallsGetsUpWholeBeforeTheTowersDoor) {
    Game& game = join({first_slime.x, 0, first_slime.z + 1.5f});
    provoke(game);
    for (int i = 0; i < 20'000 && health(game) > 0; ++i) {
        const Place slime = nearest_mob(place(game)).place;
        if (distance_between(slime, place(game)) > 2) stand(game, ahead(slime, 0, 1.5f));
        beat();
    }
    ASSERT_EQ(health(game), 0);
    EXPECT_NE(act(game, "light"), "");
    EXPECT_EQ(pick_up(game, "whatever lies there"), "Wait until you're back on your feet");
    EXPECT_EQ(nearest_mob(first_slime).health > 0, true);
    const std::uint32_t moved = world_.tables.players.find(game.visitor->actor)->motion_revision;
    pass(4'600);
    EXPECT_EQ(health(game), 100);
    EXPECT_LT(distance_between(place(game), {-20000, 0, -23}), 0.1f);
    EXPECT_EQ(world_.tables.players.find(game.visitor->actor)->motion_revision, moved + 1);
}

TEST_F(FightTest, ComingBackHealsNobody) {
    Game& game = join({first_slime.x, 0, first_slime.z + 1.5f});
    const std::string mob = provoke(game);
    for (int i = 0; i < 200 && health(game) == 100; ++i) {
        stand(game, ahead(world_.tables.mobs.find(mob)->place, 0, 1.5f));
        beat();
    }
    EXPECT_EQ(health(game), 92);
    Game& again = join_again(game);
    EXPECT_EQ(health(again), 92);
    EXPECT_FALSE(world_.tables.combat_actors.find(game.visitor->actor));
    world_.disconnect(*game.visitor);
    world_.disconnect(*again.visitor);
    EXPECT_EQ(store_->condition(1)->value().health, 92);
}

TEST_F(FightTest, ABlowEndsWithItsConnection) {
    Game& game = join({first_slime.x, 0, first_slime.z + 1.5f});
    const std::string mob = provoke(game);
    const auto health_of_mob = [&] { return world_.tables.mobs.find(mob)->health; };
    pass(1'000);
    const Place slime = world_.tables.mobs.find(mob)->place;
    stand(game, {slime.x, 0, slime.z + 1.6f});
    const int left = health_of_mob();
    EXPECT_EQ(act(game, "light", yaw_between(place(game), slime)), "");
    Game& again = join_again(game);  // before it lands
    pass(500);
    EXPECT_EQ(health_of_mob(), left);
    EXPECT_FALSE(state(again).contains("action"));
    EXPECT_EQ(act(again, "light"), "");
    world_.disconnect(*again.visitor);
    world_.disconnect(*game.visitor);
    pass(30'000);
    EXPECT_EQ(health_of_mob(), world_.tables.mobs.find(mob)->max_health) << "nobody is left to hunt";
}

TEST_F(FightTest, AGameMayAskForSoMuchAndNoMore) {
    Game& game = join({first_slime.x, 0, 9});
    const auto subscribe = [&](std::uint32_t set, std::string query) {
        game.refusal.clear();
        world_.receive(*game.visitor, write_game_message(Subscribe{1, set, {std::move(query)}}));
        return game.refusal;
    };
    EXPECT_EQ(subscribe(1, "SELECT * FROM world_players; DROP TABLE accounts"), "Unknown query");
    EXPECT_EQ(subscribe(1, "SELECT * FROM world_social_v1"), "");
    EXPECT_EQ(subscribe(1, "SELECT * FROM world_party_v1"), "Query set already in use");
    for (std::uint32_t set = 2; set <= 16; ++set) EXPECT_EQ(subscribe(set, "SELECT * FROM world_mobs"), "");
    EXPECT_EQ(subscribe(17, "SELECT * FROM world_mobs"), "Too many query sets");
}

TEST_F(FightTest, TheWorldDecidesWhatAPressMayDo) {
    Game& game = join({first_slime.x, 0, 9});  // nobody near
    EXPECT_EQ(act(game, "light"), "");
    EXPECT_NE(act(game, "light"), "");  // far too early
    pass(300);
    EXPECT_EQ(act(game, "light"), "");  // waits, and starts by itself
    EXPECT_EQ(state(game)["action"]["combo"], 0);
    pass(300);
    EXPECT_EQ(state(game)["action"]["combo"], 1);
    pass(2'000);
    EXPECT_EQ(act(game, "skill:pulse"), "");
    EXPECT_EQ(state(game)["mana"], 75);
    pass(2'000);
    for (const char* verb : {"burst", "skill:zephrane", "skill:gate-of-tamriks", "fire", "nonsense", ""})
        EXPECT_NE(act(game, verb), "") << verb;
    EXPECT_EQ(act(game, "dodge"), "");
    pass(400);
    EXPECT_NE(act(game, "dodge"), "");  // too soon after the last
    pass(2'000);
    EXPECT_EQ(act(game, "light"), "");
    EXPECT_EQ(act(game, "dodge"), "");  // right after the blow, not after the rest
    pass(300);
    EXPECT_EQ(state(game)["action"]["skill"], "dodge");
    EXPECT_EQ(call(game, "combat_action_v_1", [](WireWriter& out) { out.text("light"); }), "Malformed arguments");
}

TEST_F(FightTest, WhatOneHasLeftInThemIsToldToNobodyElse) {
    Game* players[] = {&join({first_slime.x, 0, 9}), &join({first_slime.x, 0, 11})};
    for (Game* game : players)
        world_.receive(*game->visitor, write_game_message(Subscribe{1, 1, {"SELECT * FROM world_combat_actors_v1"}}));
    const std::string ann = players[0]->visitor->actor;
    const auto seen_by = [&](int player) { return players[player]->tables.combat_actors.at(ann).state; };
    for (int strikes = 0; strikes < 3; ++strikes) {
        EXPECT_THAT(seen_by(0), testing::HasSubstr("\"stamina\""));
        EXPECT_THAT(seen_by(1), testing::Not(testing::HasSubstr("\"stamina\"")));
        EXPECT_THAT(seen_by(1), testing::HasSubstr(fmt::format("\"sequence\":{},", strikes)));
        EXPECT_EQ(act(*players[0], "light"), "");
        pass(2'000);
    }
}

TEST_F(FightTest, GamesHearOfThoseAroundTheirCharacter) {
    const Place here{first_slime.x, 0, 9}, far{first_slime.x, 0, 109};
    Game &ann = join(here), &bob = join(far);
    for (Game* game : {&ann, &bob})
        world_.receive(*game->visitor, write_game_message(Subscribe{
                                           1,
                                           1,
                                           {"SELECT * FROM world_players", "SELECT * FROM world_combat_actors_v1",
                                            "SELECT * FROM world_armor_v1"}}));
    const std::string& actor = bob.visitor->actor;
    const auto rows_of_bob = [&] {
        return ann.tables.players.count(actor) + ann.tables.combat_actors.count(actor) + ann.tables.armor.count(actor);
    };
    EXPECT_EQ(bob.tables.players.size(), 1u) << "the own character alone";
    for (int visits = 0; visits < 3; ++visits) {
        EXPECT_EQ(rows_of_bob(), 0u);
        EXPECT_EQ(act(bob, "light"), "") << "out of sight";
        stand(bob, {here.x + 2, 0, here.z});
        pass(250);
        EXPECT_EQ(rows_of_bob(), 3u);
        EXPECT_EQ(ann.tables.combat_actors.at(actor).state, world_.tables.combat_actors.find(actor)->state);
        EXPECT_EQ(act(ann, "light"), "");
        stand(bob, far);
        pass(2'000);
    }

    // Of a crowd only the nearest. Everybody moves, strikes and hears; expect_known() looks whether it fits.
    for (int i = 0; i < 70; ++i) join({here.x + static_cast<float>(i) / 10, 0, here.z + 1});
    stand(bob, {here.x, 0, here.z - 1});
    for (int beats = 0; beats < 40; ++beats) {
        const auto number = static_cast<std::size_t>(beats);
        stand(*games_[2 + number], {here.x + static_cast<float>(beats % 7) * 5, 0, here.z});
        act(*games_[70 - number], "light");
        act(ann, "guard");
        act(bob, beats % 2 ? "guard_end" : "guard");
        beat();
    }
    EXPECT_EQ(rows_of_bob(), 3u);
    EXPECT_EQ(ann.tables.players.count(ann.visitor->actor), 1u);
    EXPECT_LT(ann.tables.players.size(), 60u);
    EXPECT_GT(ann.tables.players.size(), 40u);
}

TEST_F(FightTest, WhatFallsIsItsOwnersUntilItIsAnybodys) {
    Game& ann = join({first_slime.x, 0, first_slime.z + 2});
    Game& bob = join({first_slime.x, 0, 9});
    engine::Random random(3);
    for (int i = 0; i < 300 && world_.tables.ground_loot.size() == 0; ++i) {
        const Place slime = nearest_mob(place(ann)).place;
        (void)act(ann, "light", yaw_between(place(ann), slime));
        if (distance_between(slime, place(ann)) > 2.2f) stand(ann, ahead(slime, 0, 2));
        beat();
    }
    ASSERT_GE(world_.tables.ground_loot.size(), 1u);  // the first victory always leaves a potion
    const LootRow potion = world_.tables.ground_loot.first();
    EXPECT_EQ(potion.kind, "hp_potion");
    stand(ann, {potion.place.x + 6, 0, potion.place.z});
    stand(bob, potion.place);
    EXPECT_NE(pick_up(ann, potion.id), "");  // in the air, and too far away
    pass(1'000);
    EXPECT_EQ(pick_up(ann, potion.id), "Come closer");
    EXPECT_EQ(pick_up(bob, potion.id), "Not yours yet. Wait a little");
    stand(ann, potion.place);
    EXPECT_EQ(pick_up(ann, potion.id), "");
    EXPECT_EQ(pick_up(bob, potion.id), "Somebody was faster. Try the next");

    const Json bag = ask(ann, "/api/inventory", {{"action", "list"}}).body;
    EXPECT_EQ(bag["progress"]["experience"], 8);
    ASSERT_EQ(bag["items"].size(), 2u);
    const std::string id = bag["items"][1]["id"];
    EXPECT_EQ(ask(ann, "/api/inventory", {{"action", "consume"}, {"itemId", id}}).status, 409);  // nothing to heal
    EXPECT_EQ(ask(bob, "/api/inventory", {{"action", "consume"}, {"itemId", id}}).status, 404);
    const Json drop = {{"action", "drop"}, {"itemId", id}, {"commandId", std::string(32, 'a')}};
    EXPECT_EQ(ask(ann, "/api/item-disposition", drop).status, 200);
    EXPECT_EQ(ask(ann, "/api/item-disposition", drop).status, 200);  // told twice, done once
    std::vector<std::string> dropped;
    world_.tables.ground_loot.each([&](const LootRow& row) {
        if (row.id.starts_with("pdrop:")) dropped.push_back(row.id);
    });
    ASSERT_EQ(dropped.size(), 1u);
    pass(2'000);
    EXPECT_EQ(pick_up(bob, dropped[0]), "");
    EXPECT_EQ(ask(bob, "/api/inventory", {{"action", "list"}}).body["items"].size(), 2u);
}

TEST_F(DuelTest, AQuestCountsFromItsAcceptanceAndPaysOnce) {
    constexpr Place fennel{-20001.6f, 0, 3.6f};
    Game& game = join({first_slime.x, 0, 12});
    const auto ask_fennel = [&](std::string_view action) {
        return ask(game, "/api/quests", {{"action", action}, {"npcId", "fennel"}});
    };
    EXPECT_EQ(ask_fennel("accept").status, 409);  // from afar
    stand(game, fennel);
    EXPECT_EQ(ask_fennel("complete").status, 409);
    EXPECT_EQ(ask_fennel("accept").body["quests"][0]["progress"], 0);
    engine::Random random(5);
    for (int slime = 0; slime < 6; ++slime) {
        EXPECT_EQ(ask_fennel("complete").status, 409) << slime;
        stand(game, {first_slime.x, 0, first_slime.z + 4});
        fight(game, {"good", 1, 250, 0, 0, 0}, random);
        stand(game, fennel);
        pass(25'000);
    }
    const std::int64_t before = ask(game, "/api/inventory", {{"action", "list"}}).body["progress"]["experience"];
    const auto fill_bag = [&](int quantity) {
        for (int i = 0; i < 200; ++i)
            EXPECT_TRUE(
                store_->put_item(game.visitor->account, {fmt::format("cap {}", i), "cap_pink", false, quantity}));
    };
    fill_bag(1);
    EXPECT_EQ(ask_fennel("complete").status, 409);
    EXPECT_EQ(ask_fennel("list").body["quests"][0]["completedAt"], 0) << "all of the reward, or nothing";
    fill_bag(0);
    for (int times = 0; times < 2; ++times) {
        const ApiReply reply = ask_fennel("complete");
        ASSERT_EQ(reply.status, 200) << reply.body;
        const Json quest = reply.body["quests"][0];
        EXPECT_EQ(quest["progress"], 6);
        EXPECT_GT(quest["completedAt"], 0);
    }
    const Json bag = ask(game, "/api/inventory", {{"action", "list"}}).body;
    EXPECT_EQ(bag["progress"]["experience"], before + 40);
    EXPECT_EQ((*store_->condition(game.visitor->account))->experience, before + 40) << "also after a crash";
    EXPECT_EQ(bag["items"].back()["kind"], "hp_potion");
    EXPECT_EQ(bag["items"].back()["quantity"], 2);
}

// Also for one who is alone, careless, and has played for a quarter of an hour.
TEST_F(DuelTest, AnExpeditionOpensThreeGatesAndPaysWhoeverSeesItsEnd) {
    constexpr Place entrance{-19978, 0, -22};
    Game& ann = join({first_slime.x, 0, 12}, {{"sword", "tamrik", true, 1, 0, "uncommon"}}, 450);
    Game& bob = join({-24000, 0, 0});  // left the game in a place that is no more
    EXPECT_LT(distance_between(place(bob), entrance), 2);
    const auto go = [&](Game& game, std::string_view portal) {
        return call(game, "enter_portal", [&](WireWriter& out) { out.text(portal); });
    };
    const auto run = [&](const Game& game) {
        return *engine::parse_json(world_.tables.sluice.find(game.visitor->actor)->state);
    };
    EXPECT_EQ(go(ann, "rudada-sluice"), "Come closer");
    stand(ann, entrance);
    EXPECT_EQ(go(ann, "rudada-sluice"), "");
    EXPECT_LT(distance_between(place(ann), {-24000, 0, 39}), 2);
    EXPECT_EQ(run(ann)["remaining"], 15);
    EXPECT_EQ(run(bob), Json::object());

    engine::Random random(9);
    int falls = 0, stage = 0;
    const std::int64_t start = clock_.unix_msec();
    while (!run(ann)["completed"] && clock_.unix_msec() - start < 10 * 60'000) {
        if (nearest_mob(place(ann), "sluice").id.empty()) beat();
        fight(ann, {"careless", 0.4, 480, 0, 0, 0}, random, "sluice");
        EXPECT_GE(run(ann)["stage"], stage);
        stage = run(ann)["stage"];
        if (health(ann) > 0) continue;
        ++falls;
        pass(4'600);
        EXPECT_LT(place(ann).x, -23000);  // at the last open gate
    }
    fmt::print("the sluice: {:.1f} minutes, {} falls\n", double(clock_.unix_msec() - start) / 60'000, falls);
    EXPECT_EQ(stage, 3);
    const Json bag = ask(ann, "/api/inventory", {{"action", "list"}}).body["items"];
    const auto owns = [&](std::string_view kind) {
        return std::ranges::any_of(bag, [&](const Json& item) { return item["kind"] == kind; });
    };
    EXPECT_TRUE(owns("hp_potion") && owns("mana_potion"));
    EXPECT_EQ(go(ann, "rudada-sluice-exit"), "");
    EXPECT_LT(distance_between(place(ann), entrance), 2);
    pass(61'000);
    EXPECT_EQ(run(ann), Json::object());
    EXPECT_EQ(nearest_mob(place(ann), "sluice").id, "");
}

TEST_F(FightTest, WhatWasStruckInTheSluiceStaysStruck) {
    Game& ann = join({-19978, 0, -22});
    const auto go = [&](std::string_view portal) {
        return call(ann, "enter_portal", [&](WireWriter& out) { out.text(portal); });
    };
    EXPECT_EQ(go("rudada-sluice"), "");
    const std::string mob = provoke(ann, "sluice");
    const int left = world_.tables.mobs.find(mob)->health;
    EXPECT_EQ(go("rudada-sluice-exit"), "");
    pass(10'000);
    EXPECT_EQ(world_.tables.mobs.find(mob)->health, left);
}

TEST_F(FightTest, AnExpeditionOutlivesWhoeverGoes) {
    constexpr Place entrance{-19978, 0, -22};
    const auto go = [&](Game& game, std::string_view portal) {
        return call(game, "enter_portal", [&](WireWriter& out) { out.text(portal); });
    };
    const auto social = [&](Game& game, std::string_view action, std::string_view target) {
        return call(game, "social_action_v_1", [&](WireWriter& out) {
            out.text(action);
            out.text(target);
            out.text("");
            out.u32(0);
        });
    };
    const auto run = [&](const Game& game) {
        return *engine::parse_json(world_.tables.sluice.find(game.visitor->actor)->state);
    };
    const auto slot = [&](const Game& game) { return std::lround((-24000 - place(game).x) / 64); };

    Game &ann = join(entrance), &bob = join(entrance), &eve = join(entrance);
    EXPECT_EQ(social(ann, "invite_party", bob.visitor->actor), "");
    const Json invited = *engine::parse_json(world_.tables.social.find(bob.visitor->actor)->state);
    EXPECT_EQ(social(bob, "accept", invited["requests"][0]["id"].get<std::string>()), "");
    EXPECT_EQ(go(ann, "rudada-sluice"), "");
    EXPECT_EQ(go(eve, "rudada-sluice"), "");
    EXPECT_EQ(slot(ann), slot(bob));
    EXPECT_NE(slot(ann), slot(eve)) << "two parties at once";
    EXPECT_EQ(nearest_mob(place(ann), "sluice:0:2:0").max_health, 125) << "stronger for two";
    EXPECT_EQ(nearest_mob(place(eve), "sluice:1:1:0").max_health, 66);

    const std::int64_t account = bob.visitor->account;
    world_.disconnect(*bob.visitor);
    beat();
    EXPECT_EQ(run(ann)["roster"][1]["online"], false);
    EXPECT_EQ(go(ann, "rudada-sluice-exit"), "");
    pass(30'000);  // nobody is in it
    Game& bob_again = join_again(account);
    EXPECT_EQ(slot(bob_again), 0) << "he is where he was";
    EXPECT_EQ(run(bob_again)["id"], run(ann)["id"]);
    EXPECT_EQ(social(ann, "leave_party", ""), "");
    EXPECT_EQ(go(ann, "rudada-sluice"), "") << "she is still expected";
    EXPECT_EQ(slot(ann), 0);

    std::string refusal;
    int more = 0;
    for (; refusal.empty() && more < 20; ++more) refusal = go(join(entrance), "rudada-sluice");
    EXPECT_EQ(refusal, "All sluices busy. Try in a minute");
    EXPECT_EQ(more, 11);
    EXPECT_EQ(go(eve, "rudada-sluice-exit"), "");
    pass(61'000);
    EXPECT_EQ(run(eve), Json::object());
    EXPECT_EQ(go(eve, "rudada-sluice"), "");
}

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
                const Place here = place(game);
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
    std::string ask_party(Game& game, std::string_view action, std::string_view target) {
        return call(game, "social_action_v_1", [&](WireWriter& out) {
            for (const std::string_view word : {action, target, std::string_view()}) out.text(word);
            out.u32(0);
        });
    }
    Game& join_seasoned(Place place) {
        return join(place, {{"sword", "tamrik", true, 1, 0, "uncommon"}, {"potion", "hp_potion", false, 6}}, 2000);
    }
};

// Who watches him beats him with a friend, who is very good also alone, and the people of the square are a help.
TEST_F(KingTest, WinsAgainstTheCarelessOnly) {
    if (!std::getenv("WHOLE_RUN")) GTEST_SKIP() << "takes a minute";
    struct Case {
        const char* name;
        test::Person person;
        int players;
        bool friends;     // two of the square come along
        int least, most;  // victories of ten
    };
    for (const Case& c : std::vector<Case>{{"careless, alone", test::careless, 1, false, 0, 1},
                                           {"middling, alone", test::middling, 1, false, 0, 3},
                                           {"good, alone", test::good, 1, false, 7, 10},
                                           {"middling, two", test::middling, 2, false, 7, 10},
                                           {"good, two", test::good, 2, false, 9, 10},
                                           {"careless, with friends", test::careless, 1, true, 7, 10},
                                           {"middling, with friends", test::middling, 1, true, 8, 10}}) {
        int won = 0, falls = 0, potions = 0;
        double minutes = 0;
        for (std::uint64_t round = 0; round < 10; ++round) {
            std::vector<Game*> players;
            for (int i = 0; i < c.players; ++i) players.push_back(&join_seasoned({-20003, 0, 11}));
            for (const char* friendly : {"demo:tank", "demo:healer"}) {
                if (!c.friends) break;
                EXPECT_EQ(ask_party(*players[0], "invite_party", friendly), "");
            }
            pass(500);
            const Json boss = king(*players[0])["boss"];
            for (Game* game : players) stand(*game, {boss["x"].get<float>(), 0, boss["z"].get<float>() + 6});
            pass(500);
            const Outcome outcome = fight(players, c.person, 100 * round + 7);
            won += outcome.won, falls += outcome.falls, potions += outcome.potions, minutes += outcome.minutes;
            for (Game* game : players) world_.disconnect(*game->visitor);
            pass(200'000);
        }
        fmt::print("{}: {} of 10, {:.1f} minutes, {:.1f} falls, {:.1f} potions\n", c.name, won, minutes / 10,
                   falls / 10.0, potions / 10.0);
        EXPECT_TRUE(won >= c.least && won <= c.most) << c.name;
    }
}

TEST_F(KingTest, TwoWhoWatchHimBeatHim) {
    const std::vector<Game*> players = {&join_seasoned({-20023, 0, -10}), &join_seasoned({-20026, 0, -10})};
    beat();
    EXPECT_EQ(king(*players[0])["boss"]["phase"], "idle");
    const Outcome outcome = fight(players, test::middling, 11);
    fmt::print("the King: {:.1f} minutes, {} falls, {} potions\n", outcome.minutes, outcome.falls, outcome.potions);
    EXPECT_TRUE(outcome.won);
    EXPECT_GT(outcome.openings, 0);
    const Json boss = king(*players[1])["boss"];
    EXPECT_EQ(boss["mine"], true);
    EXPECT_EQ(boss["maxHealth"], 7600);
    EXPECT_GE(ask(*players[1], "/api/inventory", {{"action", "list"}}).body["progress"]["experience"], 2250);
    pass(181'000);
    EXPECT_EQ(king(*players[1])["boss"]["phase"], "idle");
    EXPECT_GT(distance_between({king(*players[1])["boss"]["x"], 0, 0}, {-20023, 0, 0}), 30);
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
        EXPECT_EQ(ask_party(ann, "king_role", "tank"), "Change roles after the fight") << c.name;
        world_.disconnect(*bob.visitor);  // one goes without a word
        pass(1000);
        EXPECT_NE(boss()["phase"], "idle") << c.name;
        if (c.by_falling)
            while (health(ann) > 0) beat();
        else
            stand(ann, {-20001, 0, 9});
        pass(6000);
        EXPECT_EQ(boss()["phase"], "idle") << c.name;
        EXPECT_EQ(boss()["health"], 4000) << c.name;
        EXPECT_FALSE(boss().contains("cast")) << c.name;
        EXPECT_EQ(boss()["mine"], false) << c.name;
        world_.disconnect(*ann.visitor);
    }
}

TEST_F(FightTest, ThePeopleOfTheSquareJoinWhoeverAsksAndFightBesideThem) {
    Game& ann = join({-20003, 0, 11});
    const auto social = [&](std::string_view action, std::string_view target) {
        return call(ann, "social_action_v_1", [&](WireWriter& out) {
            out.text(action);
            out.text(target);
            out.text("");
            out.u32(0);
        });
    };
    EXPECT_EQ(social("invite_party", "demo:dps"), "");
    EXPECT_EQ(social("invite_party", "demo:tank"), "");
    EXPECT_EQ(social("invite_party", "demo:healer"), "Party full. Someone must leave first");
    stand(ann, {first_slime.x, 0, first_slime.z + 2});
    pass(8'000);
    const auto thimble = [&] { return world_.tables.players.find("demo:dps")->place; };
    EXPECT_LT(distance_between(thimble(), place(ann)), 3.5f);
    const std::string mob = provoke(ann);
    stand(ann, {first_slime.x, 0, first_slime.z + 7});
    for (int i = 0; i < 300 && world_.tables.mobs.find(mob)->health > 0; ++i) beat();
    EXPECT_EQ(world_.tables.mobs.find(mob)->health, 0);
    EXPECT_EQ(social("leave_party", ""), "");
    pass(15'000);
    EXPECT_LT(distance_between(thimble(), {-20004.8f, 0, 13.8f}), 0.5f);  // back at their camp
}

TEST_F(FightTest, SkillLayoutsKeepTheLatestThatWasBuiltOnTheLatest) {
    Game& game = join({first_slime.x, 0, 9});
    const auto save = [&](int revision, Json slots) {
        return ask(game, "/api/skill-layout",
                   {{"action", "save"},
                    {"bindingProfile", "keys"},
                    {"expectedRevision", revision},
                    {"slots", std::move(slots)},
                    {"tutorialSeen", true}});
    };
    const Json read = {{"action", "read"}, {"bindingProfile", "keys"}};
    EXPECT_EQ(ask(game, "/api/skill-layout", read).body["revision"], 0);
    const Json slots = Json::array({{{"skill", "kick"}, {"key", "R"}}});
    EXPECT_EQ(save(0, slots).body["revision"], 1);
    EXPECT_EQ(save(0, Json::array()).status, 409);
    EXPECT_EQ(save(1, "kick").status, 400);
    EXPECT_EQ(ask(game, "/api/skill-layout", read).body["slots"], slots);
}

}  // namespace
}  // namespace local_world
