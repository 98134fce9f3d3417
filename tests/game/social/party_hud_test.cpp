#include "game/social/party_hud.h"

#include "tests/support/feature_test.h"

namespace game {
namespace {

struct PartyHudTest : FeatureTest {
    PartyHudTest() {
        enter();
        heard_by_world();
    }
    void tell_party(const std::vector<std::string>& friends) {
        Json members = Json::array();
        if (!friends.empty()) members.push_back({{"name", "Ada"}, {"self", true}});
        for (const std::string& name : friends) members.push_back({{"name", name}, {"online", true}});
        tell("world_party_v1", {{{"actorId", actor}, {"state", Json{{"members", members}}.dump()}}});
        company.read(connection->tables(), connection->actor_id());
        toasts.update(10);  // the last one has been read
        hud.read(company);
        game.player.frame();
    }

    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    Toasts toasts{game.services().ui, interface->theme};
    Prompt prompt{game.services().ui, interface->theme};
    PortraitPolicy policy = *PortraitPolicy::load(engine::FolderPackage({"data"}));
    Company company;
    PartyHud hud{Foreground{game.services(), *interface, toasts, prompt}, policy, [] {}};
};

TEST_F(PartyHudTest, TellsWhoLeaves) {
    tell_party({"Juniper", "Vesper"});
    EXPECT_FALSE(game.player.sees("left your party"));
    tell_party({"Vesper"});
    EXPECT_TRUE(game.player.sees("Juniper left your party")) << game.player.screen_text();
    tell_party({});
    EXPECT_TRUE(game.player.sees("You're on your own again")) << game.player.screen_text();
}

}  // namespace
}  // namespace game
