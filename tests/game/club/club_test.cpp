#include "game/club/club.h"

#include "tests/support/feature_test.h"

namespace game {
namespace {

struct ClubTest : FeatureTest {
    ClubTest() {
        place = {.id = "android-club-interior-v1", .origin = {-650, -400}};
        enter();
        for (int i = 0; i < 200; ++i) pass(0.02);  // its pictures are read meanwhile
    }
    void pass(double seconds) {
        clock.advance(seconds);
        scheduler.run();
        club.update(moment(seconds), music);
    }
    const engine::DrawList& look() {
        list.clear();
        club.draw(engine::Painter(list), moment(0), nobody);
        return list;
    }
    void jockey(const char* clip) {
        tell("world_players", {{{"actorId", "vossk:club"}, {"x", -650}, {"y", 1.2}, {"z", -431}, {"clip", clip}}});
        club.read(connection->tables());
    }

    engine::Documents documents{package};
    GameFonts fonts{test::test_font(), test::test_font(), test::test_font()};
    Preferences preferences{user_files};
    SongMarks marks;
    MapPlaylist music{game.services(), *connection, marks};
    Club club{game.services(), fonts, *connection, preferences, Club::Parts::read(documents)};
    engine::DrawList list;
    OwnShape nobody;
};

TEST_F(ClubTest, WhoPlaysTheRecordsIsSeenAsLongAsTheyPlay) {
    const std::size_t alone = look().commands().size();
    jockey("dance_loop");
    EXPECT_EQ(look().commands().size(), alone + 1);
    jockey("walk");
    EXPECT_EQ(look().commands().size(), alone);
}

TEST_F(ClubTest, MovesTwelveTimesASecondUnlessThePlayerWantsNoMotion) {
    for (const bool still : {false, true}) {
        SCOPED_TRACE(still);
        ASSERT_TRUE(preferences.set({.reduced_motion = still}));
        engine::DrawList before;
        int changes = 0;
        for (int frame = 0; frame < 60; ++frame) {
            pass(1.0 / 60);
            engine::DrawList now;
            club.draw(engine::Painter(now), moment(0), nobody);
            changes += frame > 0 && !now.repeats(before);
            std::swap(before, now);
        }
        EXPECT_LE(changes, still ? 0 : 12);
        EXPECT_GE(changes, still ? 0 : 10);
    }
}

}  // namespace
}  // namespace game
