// From one scene to another with the connection that the player has.
#include "game/entry/scene_hand_over.h"

#include "engine/app/stage.h"
#include "game/entry/entry_flow.h"
#include "tests/support/headless_game.h"
#include "tests/support/scripted_world.h"

namespace game {
namespace {

struct Arrival final : ConnectedScene {};

struct SceneHandOverTest : ScriptedWorld {
    void travel(const std::string& target) {
        enter();
        carried = connection.get();
        flow.hand_over(target, std::move(connection));
        for (int i = 0; i < 5; ++i) game.player.frame();
    }

    test::HeadlessScreen game{*this};
    std::vector<EntryFlow::Opening> openings;
    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    EntryFlow flow{game.services(), *interface, [this](EntryFlow::Opening opening) {
                       openings.push_back(opening);
                       game.services().stage.show(nullptr);
                   }};
    WorldConnection* carried = nullptr;
};

TEST_F(SceneHandOverTest, GivesTheConnectionToTheNextScene) {
    game.services().stage.add_loader("scenes/beside", [](engine::SceneLoad& load) -> engine::Task<> {
        load.finish(std::make_unique<Arrival>());
        co_return;
    });
    travel("scenes/beside");
    const auto* arrival = dynamic_cast<Arrival*>(game.services().stage.current());
    ASSERT_TRUE(arrival);
    EXPECT_EQ(arrival->startup_connection.get(), carried);
    EXPECT_TRUE(carried->world_ready()) << "nothing was interrupted";
}

TEST_F(SceneHandOverTest, LeadsBackToTheStartWhereNoSceneCanBeLoaded) {
    travel("scenes/nowhere");
    EXPECT_TRUE(game.player.sees("Room unavailable. Return to welcome to retry."));
    EXPECT_TRUE(carried->world_ready()) << "as long as one hasn't left";
    game.player.click("Welcome");
    game.player.frame();
    EXPECT_THAT(openings, testing::ElementsAre(EntryFlow::Opening::welcome));
    EXPECT_EQ(line().state, engine::WebSocket::State::closed);
}

}  // namespace
}  // namespace game
