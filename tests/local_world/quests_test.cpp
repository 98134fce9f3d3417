/*
 * Follows two quests from the asking to the reward, one for slimes and one for the sluice. The
 * fights are real ones with a fixed seed, and progress is read from the replies to /api/quests.
 * The first checks when a reward is given and that it is given once, the second that a deed done
 * before the asking can count as well.
 */
#include "tests/local_world/duel_test.h"

namespace local_world {
namespace {

TEST_F(DuelTest, AQuestCountsFromItsAcceptanceAndPaysOnce) {
    constexpr Point fennel{-20001.6f, 0, 3.6f};
    Game& game = join({first_slime.x, 0, 12});
    const auto ask_fennel = [&](std::string_view action) {
        return ask(game, "/api/quests", {{"action", action}, {"npcId", "fennel"}});
    };
    EXPECT_EQ(ask_fennel("accept").status, 409);  // from afar
    stand(game, fennel);
    // Close enough now, but nothing was accepted yet, so there is nothing to complete.
    EXPECT_EQ(ask_fennel("complete").status, 409);
    EXPECT_EQ(ask_fennel("accept").body["quests"][0]["progress"], 0);
    engine::Random random(5);
    for (int slime = 0; slime < 6; ++slime) {
        // Asked with 0 to 5 slimes counted, and refused each time, as six are needed.
        EXPECT_EQ(ask_fennel("complete").status, 409) << slime;
        stand(game, {first_slime.x, 0, first_slime.z + 4});
        fight(game, test::good, random);
        stand(game, fennel);
        pass(25'000);
    }
    // Read after the last fight, so that what the slimes themselves gave is not mistaken for the
    // reward.
    const std::int64_t before = ask(game, "/api/inventory", {{"action", "list"}}).body["progress"]["experience"];
    // Writes 200 items straight into the store. A second call with the same ids and a quantity of
    // 0 clears them away again, which makes room for the reward.
    const auto fill_bag = [&](int quantity) {
        for (int i = 0; i < 200; ++i)
            EXPECT_TRUE(
                store_->put_item(game.visitor->account, {fmt::format("cap {}", i), "cap_pink", false, quantity}));
    };
    fill_bag(1);
    EXPECT_EQ(ask_fennel("complete").status, 409);
    EXPECT_EQ(ask_fennel("list").body["quests"][0]["completedAt"], 0) << "all of the reward, or nothing";
    fill_bag(0);
    // The second request is answered like the first, with 200 and the finished quest, yet the
    // experience may rise by 40 once and the potions stay at two.
    for (int times = 0; times < 2; ++times) {
        const ApiReply reply = ask_fennel("complete");
        ASSERT_EQ(reply.status, 200) << reply.body;
        const Json quest = reply.body["quests"][0];
        EXPECT_EQ(quest["progress"], 6);
        EXPECT_GT(quest["completedAt"], 0);
    }
    const Json bag = ask(game, "/api/inventory", {{"action", "list"}}).body;
    EXPECT_EQ(bag["progress"]["experience"], before + 40);
    // Read from the store as well, since the reply alone would not show that the reward was
    // written down.
    EXPECT_EQ((*store_->condition(game.visitor->account))->experience, before + 40) << "also after a crash";
    EXPECT_EQ(bag["items"].back()["kind"], "hp_potion");
    EXPECT_EQ(bag["items"].back()["quantity"], 2);
}

TEST_F(DuelTest, ASluiceThatWasClearedBeforeAnybodyAskedCounts) {
    constexpr Point ledger{-19997.4f, 0, -25}, entrance{-19978, 0, -22};
    Game& game = join(entrance, {{"sword", "tamrik", true, 1, 0, "legendary"}}, 20'000);
    const auto ask_ledger = [&](std::string_view action) {
        return ask(game, "/api/quests", {{"action", action}, {"npcId", "ledger"}}).body["quests"];
    };
    EXPECT_EQ(go(game, "rudada-sluice"), "");
    engine::Random random(2);
    const auto cleared = [&] {
        return (*engine::parse_json(world_.tables.sluice.find(game.visitor->actor)->state))["completed"] == true;
    };
    // Bounded at 200 fights, so that a sluice which cannot be won fails the check below instead of
    // running on forever.
    for (int fights = 0; fights < 200 && !cleared(); ++fights) {
        // There may be nobody to fight for a moment, and a beat lets the world go on.
        if (nearest_mob(place(game), "sluice").id.empty()) beat();
        fight(game, test::good, random, "sluice");
        // Whoever has fallen waits 4.6 seconds before the next fight.
        if (health(game) <= 0) pass(4'600);
    }
    ASSERT_TRUE(cleared());
    EXPECT_EQ(ask_ledger("list"), Json::array()) << "nobody has asked yet";
    EXPECT_EQ(go(game, "rudada-sluice-exit"), "");
    stand(game, ledger);
    // Accepting shows a progress of 1 at once: the clearing was remembered though no quest was
    // open at the time.
    EXPECT_EQ(ask_ledger("accept")[0]["progress"], 1);
    EXPECT_GT(ask_ledger("complete")[0]["completedAt"], 0);
}

}  // namespace
}  // namespace local_world
