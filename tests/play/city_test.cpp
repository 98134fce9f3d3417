// Through the doors of the city and back, by the key that their prompts name.
#include "tests/play/whole_game.h"

namespace {

using engine::Key;

// Each door is tried from both sides, and each prompt has to give way to the other.
class City : public test::WholeGame {
protected:
    void go_through(local_world::Point before, const char* way_in, const char* way_out) {
        stand_at(before);
        player().wait_for(way_in);
        photograph(way_in);
        take(way_in);
        // Only once the old prompt is gone does the picture show the inside.
        EXPECT_TRUE(player().wait_until([&] { return !player().sees(way_in); })) << way_in;
        player().wait(0.5);
        photograph("inside");
        player().wait_for(way_out);
        // Walking into the wall beside the door must not lose the prompt for the way out.
        player().press(Key::s);  // as far as the wall
        player().wait(1.5);
        player().release(Key::s);
        player().wait_for(way_out);
        photograph(way_out);
        take(way_out);
        player().wait_for(way_in);
        photograph("back");
    }
};

TEST_F(City, ItsDoorsLeadInAndOut) {
    reach_world();
    if (takes_pictures()) player().resize(1280, 720);
    go_through({-20000, 0, -26}, "Enter Tamrik Corp", "Exit Tamrik Corp");
    go_through({-20028, 0, 12}, "Enter Zizuvevor Iver", "Exit Zizuvevor Iver");
}

// The line is cut right after the key, so the step may or may not have reached the world. Either
// side of the door is a good ending, as long as that door still works from there.
TEST_F(City, AConnectionLostAtADoorLeavesNobodyBetweenTwoPlaces) {
    reach_world();
    stand_at({-20000, 0, -26});
    player().wait_for("Enter Tamrik Corp");
    player().tap(Key::e);
    server->inside([](const auto& workings) { workings.faults.cut(); });
    player().wait_for_line("ENTRY_WORLD_READY", 30);
    const auto sees = [this](const char* door) { return player().wait_until([&] { return player().sees(door); }, 5); };
    // Waits up to five seconds for the inside before the outside is asked about.
    const bool inside = sees("Exit Tamrik Corp");
    EXPECT_TRUE(inside || sees("Enter Tamrik Corp"));
    take(inside ? "Exit Tamrik Corp" : "Enter Tamrik Corp");
    player().wait_for(inside ? "Enter Tamrik Corp" : "Exit Tamrik Corp");
}

}  // namespace
