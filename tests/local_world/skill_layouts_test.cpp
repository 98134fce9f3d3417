#include "tests/local_world/fight_test.h"

namespace local_world {
namespace {

TEST_F(FightTest, SkillLayoutsKeepTheLatestThatWasBuiltOnTheLatest) {
    Game& game = join({first_slime.x, 0, 9});
    const auto save = [&](int revision, Json slots, std::string profile = "keyboard-v1") {
        return ask(game, "/api/skill-layout",
                   {{"action", "save"},
                    {"bindingProfile", profile},
                    {"expectedRevision", revision},
                    {"slots", std::move(slots)},
                    {"tutorialSeen", true}});
    };
    const Json read = {{"action", "read"}, {"bindingProfile", "keyboard-v1"}};
    EXPECT_EQ(ask(game, "/api/skill-layout", read).body["revision"], 0);
    const Json slots = Json::array({{{"skill", "kick"}, {"key", "R"}}});
    EXPECT_EQ(save(0, slots).body["revision"], 1);
    EXPECT_EQ(save(0, Json::array()).status, 409);
    EXPECT_EQ(save(1, "kick").status, 400);
    EXPECT_EQ(ask(game, "/api/skill-layout", read).body["slots"], slots);
    EXPECT_EQ(save(0, slots, "made up").status, 400) << "there would be no end to them";
}

}  // namespace
}  // namespace local_world
