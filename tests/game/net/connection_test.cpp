#include "tests/game/net/scripted_world.h"

namespace game {
namespace {

using testing::ElementsAre;

using ConnectionTest = ScriptedWorld;

TEST_F(ConnectionTest, EntersTheWorldInOrder) {
    enter();
    EXPECT_EQ(line().options.url, "wss://world.test/v1/database/the%20town/subscribe?compression=None");
    EXPECT_THAT(log, ElementsAre("Connecting to shared world…", "completed join_android_room_v1 true",
                                 "Connected · shared web + Android world", "admitted", "snapshot",
                                 "Connected · Android starting room"));
    EXPECT_EQ(connection->actor_id(), actor);
}

}  // namespace
}  // namespace game
