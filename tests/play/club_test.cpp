// The club in whole games: in by its door, onto the floor, and out again, whatever becomes of the prices on its wall.
#include "tests/play/adventurer.h"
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

// Its front faces away from where one comes: the view turns there, and the key leads on to the door.
TEST_F(Club, OnFootOverTheMeadowAndOntoTheFloor) {
    reach_world();
    test::ProgramHands hands(player());
    test::Adventurer ada(hands, *server, clock, 1);
    for (const engine::Vec2 corner : {engine::Vec2{-20000, 0}, {-20010, 5}, {-20028, 5}}) {
        for (const double latest = clock.seconds() + 60; !ada.is_at(corner) && clock.seconds() < latest;)
            ada.walk_to(corner);
    }
    ada.rest();
    player().press(engine::Key::s);
    player().wait_for("Enter Zizuvevor Iver");
    player().release(engine::Key::s);
    player().tap(engine::Key::e);
    player().wait_for("Exit Zizuvevor Iver");
    player().press(engine::Key::w);
    EXPECT_TRUE(player().wait_until([&] { return !player().sees("Exit Zizuvevor Iver"); }));
    player().wait(2);
    player().release(engine::Key::w);
    player().press(engine::Key::s);
    player().wait_for("Exit Zizuvevor Iver");
    player().release(engine::Key::s);
    player().tap(engine::Key::e);
    player().wait_for("Enter Zizuvevor Iver");
}

TEST_F(Club, InOntoTheFloorAndOut) {
    reach_world();
    go_in();
    stand_at({-650, 0, -394});
    player().wait_until([&] { return !player().sees("Exit Zizuvevor Iver"); });
    player().wait(1);
    player().picture(folder / "floor.png");
    stand_at({-646.75, 0, -367});
    take("Exit Zizuvevor Iver");
    player().wait_for("Enter Zizuvevor Iver");
}

}  // namespace
