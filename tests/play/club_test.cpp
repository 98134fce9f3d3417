// The club in whole games: in by its door, onto the floor, and out again, whatever becomes of the prices on its wall.
#include "tests/play/whole_game.h"

namespace {

class Club : public test::WholeGame {
protected:
    void go_in() {
        stand_at({-20028, 0, 12});
        player().wait_for("Enter Zizuvevor Iver");
        player().tap(engine::Key::e);
        player().wait_for("Exit Zizuvevor Iver");
    }
};

TEST_F(Club, InOntoTheFloorAndOut) {
    reach_world();
    go_in();
    stand_at({-650, 0, -394});
    player().wait_until([&] { return !player().sees("Exit Zizuvevor Iver"); });
    player().wait(1);
    player().picture(folder / "floor.png");
    stand_at({-646.75, 0, -367});
    player().wait_for("Exit Zizuvevor Iver");
    player().tap(engine::Key::e);
    player().wait_for("Enter Zizuvevor Iver");
}

}  // namespace
