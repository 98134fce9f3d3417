#include <gmock/gmock.h>

#include "tests/support/headless_game.h"

namespace engine {
namespace {

using test::HeadlessGame;

struct Counted : Scene {
    explicit Counted(int& count) : alive(count) { ++alive; }
    ~Counted() override { --alive; }
    int& alive;
};

TEST(Stage, FreesALeftSceneAtTheEndOfTheFrame) {
    struct Leaving : Counted {
        Leaving(int& count, Stage& from) : Counted(count), stage(from) {}
        void update(double) override {
            stage.show(nullptr);
            EXPECT_EQ(alive, 1) << "it is still running";
        }
        Stage& stage;
    };
    HeadlessGame game;
    int alive = 0;
    game.show<Leaving>(alive, game.services().stage);
    EXPECT_EQ(alive, 0);
    EXPECT_EQ(game.services().stage.current(), nullptr);
}

TEST(Stage, LoadsScenesInSlices) {
    HeadlessGame game;
    Stage& stage = game.services().stage;
    int alive = 0;
    stage.add_loader("world", [&](SceneLoad& load) -> Task<> {
        load.report(0.5);
        co_await game.scheduler.seconds(1);
        load.report(0.2);  // a bar never goes back
        co_await game.scheduler.seconds(1);
        load.finish(std::make_unique<Counted>(alive));
    });
    stage.add_loader("ruin", [](SceneLoad& load) -> Task<> {
        load.fail("no map");
        co_return;
    });
    EXPECT_EQ(stage.load("elsewhere"), nullptr);
    EXPECT_EQ(stage.load("ruin")->problem(), "no map");

    auto load = stage.load("world");
    const auto abandoned = stage.load("world").get();  // ends at once, with its holder
    EXPECT_NE(abandoned, load.get());
    game.player.wait(1.5);
    EXPECT_EQ(load->status(), SceneLoad::Status::loading);
    EXPECT_EQ(load->progress(), 0.5);
    game.player.wait(1);
    ASSERT_EQ(load->status(), SceneLoad::Status::ready);
    EXPECT_EQ(load->progress(), 1);
    EXPECT_EQ(alive, 1);
    stage.show(load->take());
    load.reset();
    EXPECT_EQ(alive, 1);
}

}  // namespace
}  // namespace engine
