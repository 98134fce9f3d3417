// A newcomer's first errand, from the first word to the reward.
#include "tests/play/whole_game.h"

namespace {

using engine::Key;

class Errand : public test::WholeGame {
protected:
    void talk_to_fennel() {
        stand_at({-20001.6f, 0, 5});
        player().wait_for("Talk to Fennel [E]");
        player().tap(Key::e);
        player().wait_for("Sticky business");
    }
    void press_on() {  // the key that opened the dialog goes on with it
        player().wait(0.7);
        player().tap(Key::e);
    }
    std::string living_slime() {
        std::string found;
        server->inside([&](const auto& workings) {
            workings.world.tables.mobs.each([&](const local_world::MobRow& row) {
                if (row.id.starts_with("meadow:green") && row.health > 0) found = row.id;
            });
        });
        return found;
    }
    std::int64_t fallen() {
        std::int64_t count = 0;
        server->inside([&](const auto& workings) {
            const auto quests = workings.store.quests(workings.world.visitor_of(1)->account);
            for (const local_world::QuestProgress& quest : *quests) count += quest.progress;
        });
        return count;
    }
};

TEST_F(Errand, IsTakenDoneAndRewarded) {
    reach_world();
    talk_to_fennel();
    player().wait_for("Accept quest");
    press_on();
    player().wait_for("Check progress");
    press_on();
    EXPECT_FALSE(player().sees("Check progress")) << "there is nothing more to do here";
    while (fallen() < 6 && !HasFailure()) {
        beat(living_slime(), [this] { player().click("Strike with Pump Tamrik"); });
        if (fallen() == 1) player().wait_for("Sticky business · 1 / 6");
    }
    const std::int64_t before = owned("hp_potion");
    talk_to_fennel();
    player().wait_for("Receive reward");
    press_on();
    player().wait_for("Thank you");
    EXPECT_EQ(owned("hp_potion"), before + 2);
}

}  // namespace
