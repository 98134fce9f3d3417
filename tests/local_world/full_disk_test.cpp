// What players keep when nothing can be written.
#include <fcntl.h>
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "tests/local_world/server_test.h"

namespace local_world {
namespace {

// For as long as it lives no file grows, nor does the log, which is one of them.
class FullDisk {
public:
    explicit FullDisk(const std::filesystem::path& log)
        : signal_(std::signal(SIGXFSZ, SIG_IGN)), errors_(dup(STDERR_FILENO)) {
        const int file = open(log.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
        dup2(file, STDERR_FILENO);
        close(file);
        getrlimit(RLIMIT_FSIZE, &before_);
        const rlimit full{0, before_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &before_);
        dup2(errors_, STDERR_FILENO);
        close(errors_);
        std::signal(SIGXFSZ, signal_);
    }

private:
    void (*signal_)(int);
    int errors_;
    rlimit before_{};
};

using FullDiskTest = ServerTest;

TEST_F(FullDiskTest, TheWorldGoesOnAndWhatCannotBePutIntoTheBagStaysOnTheGround) {
    Player& ann = player_in_the_world();
    server_->inside([&](const Server::Workings& inside) {
        inside.world.transact([&] {
            inside.world.tables.ground_loot.put({.id = "drop:1",
                                                 .kind = "mana_potion",
                                                 .place = inside.world.tables.players.find(ann.actor)->place,
                                                 .expires_at = inside.world.now() + 60'000});
        });
    });
    const auto pick_up = [&] { return run(ann.call_and_hear("pickup_ground_loot_v1", text_argument("drop:1"))).error; };
    {
        const FullDisk full(state_ / "log");
        for (int beats = 0; beats < 100; ++beats) server_->beat();  // it saves now and then
        EXPECT_EQ(pick_up(), "It can't be kept now. Try again in a minute");
    }
    EXPECT_EQ(pick_up(), "");
    EXPECT_EQ(pick_up(), "Somebody was faster. Try the next");
    const engine::Json items = run(ann.ask("/api/inventory", {{"action", "list"}})).body["items"];
    EXPECT_EQ(std::ranges::count(items, "mana_potion", [](const engine::Json& item) { return item["kind"]; }), 1);
}

TEST_F(FullDiskTest, WhoseLineIsCutMeanwhileComesBackAsTheyWere) {
    Player& ann = player_in_the_world();
    const std::int64_t account = account_of(ann);
    const auto mana = [&] {
        return engine::number_or(*engine::parse_json(ann.tables.combat_actors[ann.actor].state), "mana", 0);
    };
    const auto leave = [&] {
        ann.leave();
        for (bool there = true; there; std::this_thread::yield())
            server_->inside([&](const Server::Workings& inside) { there = inside.world.visitor_of(account); });
    };
    EXPECT_EQ(mana(), 100);
    server_->inside([&](const Server::Workings& inside) {
        EXPECT_TRUE(inside.store.put_item(account, {.id = "tea", .kind = "mana_potion"}));
    });
    double left = 0;
    {
        const FullDisk full(state_ / "log");
        EXPECT_EQ(run(ann.call_and_hear("combat_action_v_1", combat_action("skill:pulse", 0))).error, "");
        left = mana();
        EXPECT_LT(left, 100);
        const Player::Answer drunk = run(ann.ask("/api/inventory", {{"action", "consume"}, {"itemId", "tea"}}));
        EXPECT_EQ(drunk.body["error"], "It won't open. Try again in a minute.");
        for (const double away : {0, 300}) {
            leave();
            pass(away);
            run(ann.enter());
            EXPECT_EQ(mana(), left) << away << " s later";
        }
        leave();
    }
    for (int beats = 0; beats < 100; ++beats) server_->beat();
    server_->inside([&](const Server::Workings& inside) {
        EXPECT_EQ(inside.store.condition(account)->value().mana, left) << "written as soon as there is room";
    });
}

}  // namespace
}  // namespace local_world
