/*
 * Plays a server's answers to a StartAreaMusic and records each track it announces, to show that
 * repeats, failed requests and early polls announce nothing.
 */
#include "extras/reserve/start_area_music.h"

#include "tests/support/scripted_world.h"

namespace reserve {
namespace {

struct StartAreaMusicTest : game::ScriptedWorld {
    StartAreaMusicTest() {
        enter();
        music.emplace(*connection);
        music->on_change = [this](const StartAreaMusic::Choice& choice) { heard_.push_back(choice.track); };
    }
    void pass(double seconds) {
        for (int i = 0; i < 3; ++i) {  // the question, the answer, what follows
            // Time passes in the first round only; the other two let the answer arrive without
            // bringing the next question nearer.
            music->update(i == 0 ? seconds : 0);
            scheduler.run();
        }
    }
    std::optional<StartAreaMusic> music;
    std::vector<std::string> heard_;
};

TEST_F(StartAreaMusicTest, TellsOnceWhatTheServerNames) {
    replies["/api/map-music"] = ok(R"({"music":{"track":"meadow","gainDb":-6}})");
    pass(0);
    pass(15);
    EXPECT_THAT(heard_, testing::ElementsAre("meadow")) << "the same again is no news";
    replies["/api/map-music"] = refused(500);
    pass(15);
    replies["/api/map-music"] = ok(R"({"music":{"track":"silence"}})");
    // Five seconds are too few for a new question; the ten that follow make up the fifteen.
    pass(5);
    EXPECT_EQ(heard_.size(), 1u) << "not yet";
    pass(10);
    EXPECT_EQ(heard_.back(), "silence");
}

}  // namespace
}  // namespace reserve
