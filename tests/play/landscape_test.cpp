// Game masters paint the land, and find their work again.
#include "tests/play/whole_game.h"

namespace {

using engine::Json;

struct LandscapePlay : test::WholeGame {
    // Each test starts with the studio open; open_studio() is separate because a restarted program
    // has to go there again.
    LandscapePlay() {
        play_as_master();
        open_studio();
    }
    void open_studio() {
        reach_world();
        player().click("Landscape");
        player().wait_for("GM  /  LANDSCAPE STUDIO");
    }

    // The map as whoever takes it along has it.
    Json exported() {
        // Goes by the clipboard, the way a player gets the map out. OK closes the window again, so
        // that the next click reaches the tools; a map that can't be read fails the test and comes
        // back as null.
        player().click("Map JSON / import / export");
        player().click("Copy JSON");
        player().click("OK");
        const auto map = engine::parse_json(running->host->clipboard());
        EXPECT_TRUE(map) << map.error();
        return map ? *map : Json();
    }
    int paved() {
        int cells = 0;
        Json map = exported();
        for (const Json& tile : map["ground"]) cells += tile == "ground-2";
        return cells;
    }
};

TEST_F(LandscapePlay, PaintsUndoesKeepsAndExportsAMap) {
    const int before = paved();
    player().click("Paving");
    // 440 pixels in a tenth of a second: the pointer skips cells, and the stroke has to fill them
    // in.
    player().drag({560, 610}, {1000, 660}, 0.1);
    const int painted = paved();
    EXPECT_GE(painted, before + 4) << "a fast stroke leaves no gap";
    player().click("Save");
    EXPECT_TRUE(player().sees("Save complete"));

    // One Undo takes back the whole stroke, yet the saved draft keeps it, as Load shows.
    player().click("Undo");
    EXPECT_EQ(paved(), before);
    player().click("Load");
    EXPECT_TRUE(player().sees("Load complete"));
    EXPECT_EQ(paved(), painted);

    play();  // the draft outlives the program
    open_studio();
    EXPECT_EQ(paved(), before);
    player().click("Load");
    EXPECT_EQ(paved(), painted);
}

TEST_F(LandscapePlay, ASecondFingerDoesNotMoveTheLand) {
    // Paves the cell under a fixed place on the screen, notes the ground and undoes it. Had the
    // view moved, the same place would pave another cell and the two maps would differ.
    const auto paved_here = [this] {
        player().click("Paving");
        player().click({700, 600});
        Json map = exported();
        player().click("Undo");
        return map["ground"];
    };
    const Json before = paved_here();
    player().click("Pan");
    player().touch(0, {700, 500});
    player().touch(1, {1100, 650});
    // The first finger moves by one pixel. Were that measured from the second finger, the land
    // would jump by some 400.
    player().slide(0, {701, 500});
    player().lift(1), player().lift(0);
    EXPECT_EQ(paved_here(), before);
}

}  // namespace
