#include "game/places/places.h"
#include "local_world/newcomers.h"
#include "local_world/rules/slimes.h"
#include "tests/local_world/duel_test.h"

namespace local_world {
namespace {

TEST_F(DuelTest, TheFirstSlimeFallsAfterFourBlowsAndHardlyKills) {
    struct Case {
        test::Person person;
        double least_health_lost, most_health_lost;
    };
    for (const auto& [person, least, most] :
         std::vector<Case>{{test::careless, 1, 14}, {test::middling, 0, 6}, {test::good, 0, 2}}) {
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
        EXPECT_LE(all.seconds / duels, 5);
        EXPECT_LE(all.health_lost / duels, most);
        EXPECT_GE(all.health_lost / duels, least) << "it can hit back";
        fmt::print("{}: {:.1f} blows, {:.1f} s, {:.1f} health\n", person.name, double(all.blows) / duels,
                   all.seconds / duels, all.health_lost / duels);
    }
}

TEST_F(DuelTest, TenMinutesBringALevelABetterWeaponAndOneDeathAtMost) {
    for (const test::Person& person : {test::careless, test::middling, test::good}) {
        SCOPED_TRACE(person.name);
        engine::Random random(5);
        Game& game = join({-20001.5f, 0, 9.2f}, {{"sword", "tamrik", true}, {"potions", "hp_potion", false, 2}});
        int drunk = 0, deaths = 0, victories = 0, dressed_after = 0;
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
            } else {
                ++victories;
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
                if (!dressed_after && row.kind != "tamrik" && !row.kind.ends_with("_potion")) dressed_after = victories;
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
        EXPECT_TRUE(dressed_after > 0 && dressed_after <= 6) << dressed_after;
        EXPECT_LE(deaths, 1);
        world_.disconnect(*game.visitor);
        pass(30'000);
    }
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
        for (int i = 0; i < 200 && !warning_of(mob); ++i) beat();
        const Json warning = *engine::parse_json(world_.tables.warnings.find(mob)->state);
        const std::int64_t lands_at = warning["action"]["activeAt"];
        pass(lands_at - each.before_msec - clock_.unix_msec() - beat_msec);
        if (*each.verb) {
            EXPECT_EQ(act(game, each.verb), "");
        }
        Point there = ahead(place(game), yaw_between(nearest_mob(place(game)).place, place(game)), each.steps_back);
        there.y = each.height;
        stand(game, there);
        pass(lands_at - clock_.unix_msec() + beat_msec);
        EXPECT_EQ(100 - health(game), std::round(8 * each.share));
        EXPECT_FALSE(warning_of(mob));
        world_.disconnect(*game.visitor);
        pass(30'000);
    }
}

TEST_F(FightTest, WhoeverStrikesOnHardlyTooEarlyIsUnderstood) {
    constexpr std::int64_t buffer_msec = 300, off_msec = 100;  // by which a game's own clock is wrong
    Game& game = join({first_slime.x, 0, first_slime.z + 20});
    EXPECT_EQ(act(game, "light"), "");
    EXPECT_EQ(act(game, "light"), "Finish this blow first");
    for (int blow = 0; blow < 8; ++blow) {
        const std::int64_t ends_at = state(game)["action"]["endAt"];
        while (clock_.unix_msec() < ends_at - buffer_msec - off_msec) beat();
        EXPECT_EQ(act(game, "light"), "") << blow;
        while (clock_.unix_msec() < ends_at) beat();
        EXPECT_EQ(state(game)["action"]["startedAt"], ends_at) << "it follows at once";
    }
}

TEST_F(FightTest, WhoeverSeesABlowLateIsJudgedByTheirAnswer) {
    struct Case {
        const char* what;
        std::int64_t late_msec, leaves_after_msec;  // the blow
        bool is_hit;
    };
    const Case cases[] = {{"is near", 0, 100, true},
                          {"is far away", 150, 100, false},
                          {"is far away, and stays", 150, 1000, true},
                          {"is on the moon", 3000, 500, true}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        Game& game = join({first_slime.x, 0, first_slime.z + 2});
        game.late = std::chrono::milliseconds(each.late_msec);
        const std::string mob = provoke(game);
        for (int i = 0; i < 200 && !warning_of(mob); ++i) beat();
        const Patch patch = *warning_of(mob);
        while (warning_of(mob)) beat();
        pass(each.leaves_after_msec);
        stand(game, ahead(patch.from, patch.yaw, patch.reach + 1));
        pass(500);
        EXPECT_EQ(health(game) < 100, each.is_hit);
        world_.disconnect(*game.visitor);
        pass(30'000);
    }
}

// Races, training and a browser's hidden page send no poses.
TEST_F(FightTest, NobodyIsStruckWhileTheirGameShowsAnotherPlace) {
    Game& game = join({first_slime.x, 0, first_slime.z + 1.5f});
    auto stay = [&, number = 0u](std::int64_t msec) mutable {
        for (; msec > 0; msec -= 1000) {
            const std::uint32_t revision = world_.tables.players.find(game.visitor->actor)->motion_revision;
            EXPECT_EQ(call(game, "move_intent", movement(++number, place(game), revision)), "");
            pass(1000);
        }
    };
    const std::string mob = provoke(game);
    stay(6'000);
    const double left = health(game);
    EXPECT_LT(left, 100);
    pass(5'000);
    const double gone = health(game);
    EXPECT_GT(gone, 0);
    pass(120'000);
    EXPECT_GE(health(game), gone);
    EXPECT_FALSE(warning_of(mob));

    provoke(game);
    stay(6'000);
    EXPECT_LT(health(game), 100);
}

TEST_F(FightTest, WhoeverStrikesCanBeStruckAlsoWithoutSendingPoses) {
    Game& game = join({first_slime.x, 0, first_slime.z + 1.5f});
    EXPECT_EQ(call(game, "move_intent", movement(1, place(game), 1)), "");
    pass(10'000);
    provoke(game);
    for (int i = 0; i < 10; ++i) {
        (void)act(game, "light");  // not towards the slime, which lives on
        pass(1'000);
    }
    EXPECT_LT(health(game), 100);
}

TEST_F(FightTest, NobodyIsRestedForComingAnew) {
    Game* game = &join({first_slime.x, 0, 9});  // nobody near
    const std::int64_t account = game->visitor->account;
    const auto come_anew = [&] { game = &join_as(account); };
    int dashes = 0;
    for (int i = 0; i < 20; ++i, come_anew()) {
        (void)act(*game, "dodge");
        dashes += state(*game).contains("action");
    }
    EXPECT_EQ(dashes, 1);
    pass(1'500);
    const double tired = state(*game)["stamina"];
    EXPECT_LT(tired, state(*game)["maxStamina"]);
    world_.disconnect(*game->visitor);
    pass(20'000);
    come_anew();
    pass(300);
    EXPECT_EQ(state(*game)["stamina"], state(*game)["maxStamina"]) << "a lost line costs nobody their breath";
    EXPECT_EQ(act(*game, "dodge"), "");
}

struct FallTest : FightTest {
    Game& fallen(std::int64_t late_msec = 0) {
        Game& game = join({first_slime.x, 0, first_slime.z + 1.5f});
        game.late = std::chrono::milliseconds(late_msec);
        provoke(game);
        suffer(game, 0);
        EXPECT_EQ(health(game), 0);
        return game;
    }
    // Beside slimes, until no more health than that is left.
    void suffer(const Game& game, int rest) {
        for (int i = 0; i < 20'000 && health(game) > rest; ++i) {
            const Point slime = nearest_mob(place(game)).place;
            if (distance_between(slime, place(game)) > 2) stand(game, ahead(slime, 0, 1.5f));
            beat();
        }
    }
    bool walks(Game& game) {
        const PlayerRow row = *world_.tables.players.find(game.visitor->actor);
        const Point to{row.place.x + 0.2f, 0, row.place.z};
        EXPECT_EQ(call(game, "move_intent", movement(++frame_, to, row.motion_revision)), "");
        beat();
        return place(game).x == to.x;
    }
    static constexpr Point door{-20000, 0, -23};
    std::uint32_t frame_ = 0;
};

TEST_F(FallTest, WhoeverFallsGetsUpWholeBeforeTheTowersDoor) {
    Game& game = fallen();
    EXPECT_NE(act(game, "light"), "");
    EXPECT_EQ(pick_up(game, "whatever lies there"), "Wait until you're back on your feet");
    EXPECT_EQ(nearest_mob(first_slime).health > 0, true);
    const std::uint32_t moved = world_.tables.players.find(game.visitor->actor)->motion_revision;
    pass(4'600);
    EXPECT_EQ(health(game), 100);
    EXPECT_LT(distance_between(place(game), door), 0.1f);
    EXPECT_EQ(world_.tables.players.find(game.visitor->actor)->motion_revision, moved + 1);
}

TEST_F(FallTest, TheSecondFormEndsWithAFall) {
    Game& game = join({first_slime.x, 0, first_slime.z + 1.5f});
    while (health(game) > 0 && state(game)["energy"] < 50) provoke(game);
    suffer(game, 8);
    ASSERT_EQ(act(game, "burst"), "");
    suffer(game, 0);
    EXPECT_EQ(health(game), 0);
    EXPECT_EQ(state(game)["burstUntil"], 0);
}

TEST_F(FallTest, WhoeverLeavesMeanwhileComesBackThere) {
    Game& again = join_again(fallen());
    EXPECT_EQ(health(again), 100);
    EXPECT_LT(distance_between(place(again), door), 0.1f);
    pass(500);
    EXPECT_TRUE(walks(again));
}

TEST_F(FallTest, WhoeverLiesThereWalksNoMoreOnceTheirGameKnows) {
    for (const std::int64_t late_msec : {0, 250, 60'000}) {
        SCOPED_TRACE(late_msec);
        Game& game = fallen(late_msec);
        pass(std::min<std::int64_t>(late_msec, 300));
        EXPECT_TRUE(walks(game)) << "this step was under way";
        pass(200);
        EXPECT_FALSE(walks(game));
        pass(1'000);
        EXPECT_FALSE(walks(game));
        EXPECT_FALSE(world_.tables.corrections.find(game.visitor->actor)) << "a last step isn't the player's fault";
        pass(4'600);
        EXPECT_TRUE(walks(game));
        world_.disconnect(*game.visitor);
        pass(30'000);
    }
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

TEST_F(FightTest, WhoeverRestsIsToldWhenTheyAreWholeAgain) {
    Game& game = join({first_slime.x + 80, 0, first_slime.z});
    for (int blows = 1; blows < 8; ++blows) {
        for (int i = 0; i < blows; ++i) {
            EXPECT_EQ(act(game, "light"), "");
            pass(1000);
        }
        pass(10'000);
        EXPECT_EQ(state(game)["stamina"], state(game)["maxStamina"]) << "after " << blows;
    }
}

TEST_F(FightTest, ABlowEndsWithItsConnection) {
    Game& game = join({first_slime.x, 0, first_slime.z + 1.5f});
    const std::string mob = provoke(game);
    const auto health_of_mob = [&] { return world_.tables.mobs.find(mob)->health; };
    pass(1'000);
    const Point slime = world_.tables.mobs.find(mob)->place;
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
    pass(2'000);
    for (const char* verb : {"light", "guard", "guard_end"}) EXPECT_EQ(act(game, verb), "");
    pass(1'000);
    EXPECT_EQ(state(game)["guard"], false) << "let go before it went up";
    EXPECT_EQ(call(game, "combat_action_v_1", text_argument("light")), "Malformed arguments");
}

TEST_F(FightTest, AShotHasADirectionHoweverFarItsPlayerHasTurned) {
    Game& game = join({first_slime.x, 0, 9}, {{"gun", "pixel_blaster", true}});
    for (const double yaw : {0.5, -1e6, 1e300}) {
        SCOPED_TRACE(yaw);
        WireWriter shot;
        shot.u32(0);
        shot.f64(yaw);
        shot.f64(0);
        EXPECT_EQ(call(game, "fire_gun", shot.take()), "");
        const auto told = engine::parse_json(world_.tables.combat_actors.find(game.visitor->actor)->own_state);
        ASSERT_TRUE(told) << told.error();
        EXPECT_NEAR((*told)["action"]["yaw"].get<double>(), std::remainder(-yaw, 2 * engine::pi), 1e-4);
        pass(2'000);
    }
}

TEST_F(FightTest, WhatFallsIsItsOwnersUntilItIsAnybodys) {
    Game& ann = join({first_slime.x, 0, first_slime.z + 2});
    Game& bob = join({first_slime.x, 0, 9});
    engine::Random random(3);
    for (int i = 0; i < 300 && world_.tables.ground_loot.size() == 0; ++i) {
        const Point slime = nearest_mob(place(ann)).place;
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
    Game& back = join_again(ann);  // her line was cut
    stand(back, potion.place);
    EXPECT_EQ(pick_up(back, potion.id), "");
    EXPECT_EQ(pick_up(bob, potion.id), "Somebody was faster. Try the next");

    const Json bag = ask(back, "/api/inventory", {{"action", "list"}}).body;
    EXPECT_EQ(bag["progress"]["experience"], 8);
    ASSERT_EQ(bag["items"].size(), 2u);
    const std::string id = bag["items"][1]["id"];
    pass(30'000);  // she may have been struck
    EXPECT_EQ(ask(back, "/api/inventory", {{"action", "consume"}, {"itemId", id}}).status, 409);  // nothing to heal
    EXPECT_EQ(ask(bob, "/api/inventory", {{"action", "consume"}, {"itemId", id}}).status, 404);
    const Json drop = {{"action", "drop"}, {"itemId", id}, {"commandId", std::string(32, 'a')}};
    EXPECT_EQ(ask(back, "/api/item-disposition", drop).status, 200);
    EXPECT_EQ(ask(back, "/api/item-disposition", drop).status, 200);  // told twice, done once
    std::vector<std::string> dropped;
    world_.tables.ground_loot.each([&](const LootRow& row) {
        if (row.id.starts_with("pdrop:")) dropped.push_back(row.id);
    });
    ASSERT_EQ(dropped.size(), 1u);
    pass(2'000);
    EXPECT_EQ(pick_up(bob, dropped[0]), "");
    EXPECT_EQ(ask(bob, "/api/inventory", {{"action", "list"}}).body["items"].size(), 2u);
}

TEST_F(FightTest, NobodyMountsWhileAway) {
    Game& ann = join({first_slime.x, 0, first_slime.z + 2},
                     {{"sword", "tamrik", true}, {"wings", "white_levitation_wings", true}});
    const std::int64_t account = ann.visitor->account;
    const auto mount = [&] {
        return requests_.find("/api/inventory")->at("POST")(*store_->account(account), {{"action", "toggle_mount"}});
    };
    const auto rides = [&](const Game& game) {
        const MountRow* row = world_.tables.mounts.find(game.visitor->actor);
        return row && row->mounted;
    };
    (void)provoke(ann);
    EXPECT_EQ(mount().body["error"], "Too close to a fight. Wait 4 seconds.");
    world_.disconnect(*ann.visitor);
    EXPECT_EQ(mount().body["error"], "Enter the world first.");

    // Whatever the store says of them.
    EXPECT_TRUE(store_->set_mounted(account, true));
    Game& again = join_as(account);
    EXPECT_FALSE(rides(again)) << "in a fight";
    stand(again, {-20003, 0, 9});
    pass(10'000);
    EXPECT_EQ(mount().status, 200);
    world_.disconnect(*again.visitor);
    Game& rested = join_as(account);
    EXPECT_TRUE(rides(rested));
    stand(rested, {-21006, 0, -22});
    world_.disconnect(*rested.visitor);
    EXPECT_FALSE(rides(join_as(account))) << "indoors";
}

TEST_F(FightTest, WhatOneBeginsWithStaysWithOne) {
    auto newcomers = Newcomers::load(engine::FolderPackage({BAKED_DATA, "data"}));
    engine::Random random(1);
    std::vector<Item> items = newcomers->items(random);
    const auto potions = std::ranges::find(items, "hp_potion", &Item::kind);
    potions->id = "potions-";
    for (Item& item : items) item.equipped = false;
    Game& ann = join({-20003, 0, 9}, items);
    const auto drop = [&](const Json& id) {
        static int command = 0;
        const Json wish = {{"action", "drop"}, {"itemId", id}, {"commandId", fmt::format("{:032x}", ++command)}};
        return ask(ann, "/api/item-disposition", wish).status;
    };
    const Json bag = ask(ann, "/api/inventory", {{"action", "list"}}).body;
    for (const Json& item : bag["items"]) {
        EXPECT_EQ(item["bound"], true) << item;
        EXPECT_EQ(drop(item["id"]), 409) << item;
    }
    EXPECT_EQ(world_.tables.ground_loot.size(), 0u);

    // A third one, which was found: that one can go, and it is the last that she drinks.
    const std::vector<Item> owned = *store_->items(ann.visitor->account);
    Item found = *std::ranges::find(owned, "hp_potion", &Item::kind);
    found.quantity = 3;
    EXPECT_TRUE(store_->put_item(ann.visitor->account, found));
    (void)provoke(ann);
    while (health(ann) > 80) beat();
    EXPECT_EQ(ask(ann, "/api/inventory", {{"action", "consume"}, {"itemId", found.id}}).status, 200);
    EXPECT_EQ(drop(found.id), 200);
    EXPECT_EQ(drop(found.id), 409);
}

TEST_F(FightTest, WhatIsPutDownInACornerLiesInTheRoom) {
    constexpr int potions = 8;
    const auto places = *game::Places::load(engine::FolderPackage({BAKED_DATA, "data"}));
    const game::Place& lobby = *places.within({-21006, 0, -22});
    const engine::Rect& room = lobby.bounds;
    Game& ann =
        join(Point::at(engine::Vec2{room.x + 0.4, room.bottom() - 0.4}), {{"potions", "hp_potion", false, potions}});
    const std::string id = ask(ann, "/api/inventory", {{"action", "list"}}).body["items"][0]["id"];
    for (int i = 0; i < potions; ++i)
        EXPECT_EQ(ask(ann, "/api/item-disposition",
                      {{"action", "drop"}, {"itemId", id}, {"commandId", fmt::format("{:032x}", i)}})
                      .status,
                  200);
    EXPECT_EQ(world_.tables.ground_loot.size(), std::size_t{potions});
    const Ground ground(lobby);
    world_.tables.ground_loot.each(
        [&](const LootRow& row) { EXPECT_TRUE(ground.is_free(row.place, 0)) << row.place.x << ", " << row.place.z; });
}

TEST_F(FightTest, SlimesComeBackAlsoWhereSomebodyWaitsForThem) {
    Game& ann = join({first_slime.x, 0, first_slime.z + 2}, {{"sword", "tamrik", true, 1, 0, "legendary"}}, 20'000);
    const std::string mob = provoke(ann);
    const auto alive = [&] { return world_.tables.mobs.find(mob)->health > 0; };
    while (alive()) provoke(ann);
    stand(ann, {first_slime.x, 0, first_slime.z + 2});
    pass(19'000);
    EXPECT_FALSE(alive());
    pass(20'000);
    EXPECT_TRUE(alive());
}

// Slimes on a ground of their own, and nobody else.
struct PushTest : FightTest {
    // How far a blow along x drives it; behind it lies that much ground.
    float driven(const char* kind, float behind, float push) {
        World world(clock_);
        const engine::FolderPackage files({BAKED_DATA, "data"});
        const auto places = *game::Places::load(files);
        const auto steps = *Movement::Data::load(files);
        const auto book = *game::FightBook::load(files);
        const auto people = *Fighters::Data::load(files);
        auto data = *Slimes::Data::load(files);
        data.homes = {{kind, {0, 0, 0}}};
        const Ground ground(engine::Rect{-10, -10, 10 + behind, 20});
        const Ways ways(places);
        Movement movement(world, ways, steps);
        CombatEvents events(world);
        Mobs mobs(world, events);
        Fighters fighters(world, *store_, movement, events, mobs, {ground, book, people});
        const Slimes slimes(world, mobs, fighters, ground, data, engine::Random(1));
        world.transact([&] {
            std::vector<std::string> hit;
            const Patch patch{{-1, 0, 0}, engine::pi / 2, 3, 90, 0};
            EXPECT_EQ(mobs.strike({.actor = "ann", .patch = patch, .damage = 1, .push = push}, hit), 1);
        });
        return world.tables.mobs.first().place.x;
    }
};

TEST_F(PushTest, BlowsDriveSlimesBackAsFarAsThereIsRoom) {
    EXPECT_NEAR(driven("green", 10, 0.6f), 0.6, 0.001);
    EXPECT_NEAR(driven("green", 0.7f, 0.6f), 0.15, 0.001) << "half a metre before the wall";
    EXPECT_EQ(driven("green", 0.5f, 0.6f), 0);
    EXPECT_EQ(driven("foreman", 10, 0.6f), 0) << "bosses stand";
}

}  // namespace
}  // namespace local_world
