#include "tests/local_world/duel_test.h"

namespace local_world {
namespace {

class SluiceTest : public DuelTest {
protected:
    static constexpr Point entrance{-19978, 0, -22};

    Json run(const Game& game) const {  // as its members are told
        return *engine::parse_json(world_.tables.sluice.find(game.visitor->actor)->state);
    }
    void befriend(Game& host, Game& guest) {
        EXPECT_EQ(meet(host, "invite_party", guest.visitor->actor), "");
        const Json invited = *engine::parse_json(world_.tables.social.find(guest.visitor->actor)->state);
        EXPECT_EQ(meet(guest, "accept", invited["requests"][0]["id"].get<std::string>()), "");
    }
};

// Also for one who is alone, careless, and has played for a quarter of an hour.
TEST_F(SluiceTest, AnExpeditionOpensThreeGatesAndPaysWhoeverSeesItsEnd) {
    std::vector<Item> items{{"sword", "tamrik", true, 1, 0, "uncommon"}};
    while (items.size() < 199) items.push_back({fmt::format("helmet{}-", items.size()), "metal_helmet"});
    Game& ann = join({first_slime.x, 0, 12}, items, 450);  // there is room for one thing more
    Game& bob = join({-24000, 0, 0});                      // left the game in a place that is no more
    EXPECT_LT(distance_between(place(bob), entrance), 2);
    EXPECT_EQ(go(ann, "rudada-sluice"), "Come closer");
    stand(ann, entrance);
    EXPECT_EQ(run(bob), Json::object());
    befriend(ann, bob);
    EXPECT_EQ(go(ann, "rudada-sluice"), "");
    EXPECT_LT(distance_between(place(ann), {-24000, 0, 39}), 2);
    EXPECT_EQ(run(ann)["remaining"], 15);
    EXPECT_EQ(go(bob, "rudada-sluice-exit"), "");
    EXPECT_EQ(run(bob)["id"], run(ann)["id"]) << "it waits for him";

    engine::Random random(9);
    int falls = 0, stage = 0;
    const std::int64_t start = clock_.unix_msec();
    while (!run(ann)["completed"] && clock_.unix_msec() - start < 10 * 60'000) {
        if (nearest_mob(place(ann), "sluice").id.empty()) beat();
        fight(ann, test::careless, random, "sluice");
        EXPECT_GE(run(ann)["stage"], stage);
        stage = run(ann)["stage"];
        if (health(ann) > 0) continue;
        ++falls;
        pass(4'600);
        EXPECT_LT(place(ann).x, -23000);  // at the last open gate
    }
    fmt::print("the sluice: {:.1f} minutes, {} falls\n", double(clock_.unix_msec() - start) / 60'000, falls);
    EXPECT_EQ(stage, 3);
    EXPECT_EQ(run(bob), Json::object()) << "there is nothing left for him to come back to";
    const Json bag = ask(ann, "/api/inventory", {{"action", "list"}}).body["items"];
    const auto owns = [&](std::string_view kind) {
        return std::ranges::any_of(bag, [&](const Json& item) { return item["kind"] == kind; });
    };
    EXPECT_TRUE(owns("hp_potion"));
    bool found = false;
    world_.tables.ground_loot.each(
        [&](const LootRow& row) { found |= row.kind.starts_with("stone_") && row.reserved_for == ann.visitor->actor; });
    EXPECT_TRUE(found) << "what her bag didn't take lies before her";
    EXPECT_EQ(go(ann, "rudada-sluice-exit"), "");
    EXPECT_LT(distance_between(place(ann), entrance), 2);
    pass(61'000);
    EXPECT_EQ(run(ann), Json::object());
    EXPECT_EQ(nearest_mob(place(ann), "sluice").id, "");
}

TEST_F(SluiceTest, WhoseLineIsCutAsItEndsIsPaidOnComingBack) {
    Game &ann = join(entrance, {{"sword", "tamrik", true, 1, 0, "legendary"}}, 20'000), &bob = join(entrance),
         &eve = join(entrance);
    befriend(ann, bob);
    befriend(ann, eve);
    EXPECT_EQ(go(ann, "rudada-sluice"), "");
    EXPECT_EQ(go(bob, "rudada-sluice"), "") << "she has taken him along, in the moment that he went";
    const std::int64_t bob_account = bob.visitor->account, eve_account = eve.visitor->account;
    world_.disconnect(*eve.visitor);  // has had enough
    engine::Random random(9);
    for (bool cut = false; !run(ann)["completed"];) {
        if (nearest_mob(place(ann), "sluice").id.empty()) beat();
        fight(ann, test::good, random, "sluice");
        if (run(ann)["stage"] == 3 && run(ann)["bossHealth"] == 0 && !std::exchange(cut, true))
            world_.disconnect(*bob.visitor);
        if (health(ann) <= 0) pass(4'600);
    }
    const auto stones = [&](std::int64_t account) {
        const std::vector<Item> items = *store_->items(account);
        return std::ranges::count_if(items, [](const Item& item) { return item.kind.starts_with("stone_"); });
    };
    EXPECT_EQ(stones(bob_account), 0);
    for (int times = 0; times < 2; ++times) {
        Game& back = join_as(bob_account);
        EXPECT_LT(place(back).x, -23000);
        EXPECT_EQ(stones(bob_account), 1);
        EXPECT_GE(store_->condition(bob_account)->value().experience, 0);
    }
    const Game& late = join_as(eve_account);
    EXPECT_EQ(stones(eve_account), 0) << "she wasn't there";
    EXPECT_EQ(run(late), Json::object()) << "nor is she told that she has won";
    EXPECT_LT(distance_between(place(late), entrance), 2);
}

TEST_F(SluiceTest, WhoBringsOneTooManyGoesOnAllTheSame) {
    Game &ann = join(entrance), &bob = join(entrance), &eve = join(entrance);
    befriend(ann, bob);
    befriend(ann, eve);
    EXPECT_EQ(go(ann, "rudada-sluice"), "");
    EXPECT_EQ(meet(eve, "leave_party"), "") << "and stays in there";
    EXPECT_EQ(go(bob, "rudada-sluice-exit"), "");
    Game& kit = join(entrance);
    befriend(bob, kit);
    stand(bob, entrance);
    EXPECT_EQ(go(bob, "rudada-sluice"), "");
    EXPECT_LT(place(bob).x, -23000);
    EXPECT_EQ(run(bob)["id"], run(ann)["id"]);
    EXPECT_EQ(run(kit), Json::object());
}

TEST_F(SluiceTest, WhatWasStruckInTheSluiceStaysStruck) {
    Game& ann = join(entrance);
    EXPECT_EQ(go(ann, "rudada-sluice"), "");
    const std::string mob = provoke(ann, "sluice");
    const int left = world_.tables.mobs.find(mob)->health;
    EXPECT_EQ(go(ann, "rudada-sluice-exit"), "");
    pass(10'000);
    EXPECT_EQ(world_.tables.mobs.find(mob)->health, left);
}

TEST_F(SluiceTest, AnExpeditionWaitsForWhoeverTrainsMeanwhile) {
    Game& ann = join(entrance);
    EXPECT_EQ(go(ann, "rudada-sluice"), "");
    const Json id = run(ann)["id"];
    const std::int64_t account = ann.visitor->account;
    world_.disconnect(*ann.visitor);
    pass_beside(180'000, {{account, "training-room"}});
    Game& back = join_as(account);
    EXPECT_EQ(run(back)["id"], id);
    EXPECT_LT(place(back).x, -23000);
    world_.disconnect(*back.visitor);
    pass(63'000);
    EXPECT_EQ(run(join_as(account)), Json::object());
}

TEST_F(SluiceTest, NobodyIsTakenAlongWhoWaitsForARace) {
    Game &ann = join(entrance), &bob = join(entrance);
    befriend(ann, bob);
    const auto bob_is = [&](std::string_view music) {  // of the place where he is
        pass_beside(1'000, {{bob.visitor->account, std::string(music)}});
        return (*engine::parse_json(world_.tables.parties.find(ann.visitor->actor)->state))["members"][1]["pastime"];
    };
    EXPECT_EQ(bob_is("glasswake"), "Racing");
    EXPECT_EQ(go(ann, "rudada-sluice"), "");
    EXPECT_LT(distance_between(place(bob), entrance), 2);
    pass(1'000);
    const Json told = *engine::parse_json(world_.tables.parties.find(bob.visitor->actor)->state);
    EXPECT_EQ(told["members"][0]["place"], "slime-dungeon-v1:0") << "he can see that she has gone ahead";
    EXPECT_EQ(go(ann, "rudada-sluice-exit"), "");
    EXPECT_EQ(bob_is("android-start-room-v1"), "") << "he didn't want to race after all";
    EXPECT_EQ(go(ann, "rudada-sluice"), "");
    EXPECT_LT(distance_between(place(bob), place(ann)), 3);
}

TEST_F(SluiceTest, AnExpeditionOutlivesWhoeverGoes) {
    const auto slot = [&](const Game& game) { return std::lround((-24000 - place(game).x) / 64); };

    Game &ann = join(entrance), &bob = join(entrance), &eve = join(entrance);
    befriend(ann, bob);
    EXPECT_EQ(go(ann, "rudada-sluice"), "");
    EXPECT_EQ(go(eve, "rudada-sluice"), "");
    EXPECT_EQ(slot(ann), slot(bob));
    EXPECT_NE(slot(ann), slot(eve)) << "two parties at once";
    EXPECT_EQ(nearest_mob(place(ann), "sluice:0:2:0").max_health, 125) << "stronger for two";
    EXPECT_EQ(nearest_mob(place(eve), "sluice:1:1:0").max_health, 66);

    const std::int64_t account = bob.visitor->account;
    world_.disconnect(*bob.visitor);
    pass(2'100);
    EXPECT_EQ(run(ann)["roster"][1]["online"], false);
    EXPECT_EQ(go(ann, "rudada-sluice-exit"), "");
    pass(30'000);  // nobody is in it
    Game& bob_again = join_as(account);
    EXPECT_EQ(slot(bob_again), 0) << "he is where he was";
    EXPECT_EQ(run(bob_again)["id"], run(ann)["id"]);
    EXPECT_EQ(meet(ann, "leave_party"), "");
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

TEST_F(SluiceTest, NobodyLeadsACrowdIntoIt) {
    const auto invite = [&](Game& host, Game& guest) {
        EXPECT_EQ(meet(host, "invite_party", guest.visitor->actor), "");
        const Json state = *engine::parse_json(world_.tables.social.find(guest.visitor->actor)->state);
        EXPECT_EQ(meet(guest, "accept", state["requests"].back()["id"].get<std::string>()), "");
    };
    Game &ann = join(entrance), &bob = join(entrance);
    invite(ann, bob);
    EXPECT_EQ(go(ann, "rudada-sluice"), "");
    int together = 0;
    for (int guests = 0; guests < 4; ++guests) {
        EXPECT_EQ(go(bob, "rudada-sluice-exit"), "");
        EXPECT_EQ(meet(bob, "leave_party"), "");
        pass(10'000);
        Game& guest = join(entrance);
        stand(bob, entrance);
        stand(guest, {entrance.x, 0, entrance.z + 1});
        invite(bob, guest);
        EXPECT_EQ(go(guest, "rudada-sluice"), "");
        together += run(guest)["id"] == run(ann)["id"];
    }
    EXPECT_EQ(together, 1) << "ann, bob and one more are as many as a party has";
}

TEST_F(SluiceTest, WhoeverStandsAboutKeepsNobodyOut) {
    struct Case {
        const char* what;
        bool hop;
        std::int64_t wait_msec;
    };
    for (const Case& c : {Case{"lines without a game", false, 122'000}, Case{"who never fights", true, 181'000}}) {
        std::vector<Game*> idlers;
        for (int i = 0; i < 12; ++i)
            EXPECT_EQ(go(*idlers.emplace_back(&join(entrance)), "rudada-sluice"), "") << c.what;
        Game& ann = join(entrance);
        EXPECT_EQ(go(ann, "rudada-sluice"), "All sluices busy. Try in a minute") << c.what;
        std::uint32_t frame = 0;
        for (std::int64_t waited = 0; waited < c.wait_msec; waited += 2'000) {
            if (c.hop && ++frame)
                for (Game* idler : idlers) {
                    call(*idler, "move_intent", movement(frame, place(*idler), 2));
                    act(*idler, "jump");
                }
            pass(2'000);
        }
        stand(ann, entrance);
        EXPECT_EQ(go(ann, "rudada-sluice"), "") << c.what;
        EXPECT_LT(distance_between(place(*idlers.front()), entrance), 6) << c.what << " stand outside again";
        for (Game* idler : idlers) world_.disconnect(*idler->visitor);
        world_.disconnect(*ann.visitor);
        pass(63'000);
    }
}

TEST_F(SluiceTest, ThePeopleOfTheSquareLeadNobodyToSomebodyElse) {
    const auto enter_with_one = [&](Game& game) {
        stand(game, world_.tables.players.find("demo:tank")->place);
        EXPECT_EQ(meet(game, "invite_party", "demo:tank"), "");
        stand(game, entrance);
        pass(500);
        EXPECT_EQ(go(game, "rudada-sluice"), "");
    };
    Game &ann = join(entrance), &bob = join(entrance);
    enter_with_one(ann);
    EXPECT_EQ(meet(ann, "leave_party"), "");
    pass(2'000);
    enter_with_one(bob);
    EXPECT_NE(run(ann)["id"], run(bob)["id"]);
}

}  // namespace
}  // namespace local_world
