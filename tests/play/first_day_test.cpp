// A newcomer's first day in the city, with nothing but keys and a mouse: an errand, the tower up to its roof and back,
// the club and the radio.
#include "tests/play/adventurer.h"
#include "tests/play/whole_game.h"

namespace {

using engine::Key;
using engine::Vec2;

class FirstDay : public test::WholeGame {
protected:
    // Every place has 60 seconds of its own. Missing one fails the test but doesn't end it, and
    // she sets out for the next from where she is.
    void walk(test::Adventurer& ada, std::initializer_list<Vec2> way) {
        for (const Vec2 place : way) {
            const double latest = clock.seconds() + 60;
            while (!ada.is_at(place, 0.8) && clock.seconds() < latest) ada.walk_to(place);
            EXPECT_TRUE(ada.is_at(place, 0.8)) << "on the way to " << place.x << ", " << place.y;
        }
        ada.rest();
    }
    // The first text has to be on the screen before the key is tapped, and the second proves that
    // the key did something. It also names the picture.
    void take(const char* offer, const char* then) {  // what is offered where one stands
        player().wait_for(offer);
        player().tap(Key::e);
        player().wait_for(then);
        player().wait(0.5);
        photograph(then);
    }
};

TEST_F(FirstDay, AnErrandTheTowerTheClubAndTheRadio) {
    if (!whole_run()) GTEST_SKIP() << "takes minutes";
    reach_world();
    if (takes_pictures()) player().resize(1280, 720);
    test::ProgramHands hands(player());
    test::Adventurer ada(hands, *server, clock, 1);

    walk(ada, {{-20001.6, 5.3}});
    take("Talk to Fennel [E]", "Sticky business");
    player().click("Accept quest");
    player().wait_for("Check progress");
    player().tap(Key::escape);
    // She fights until the screen says the errand is done, however many slimes that takes; after
    // 300 seconds the test ends, since no reward could follow.
    for (const double latest = clock.seconds() + 300; !player().sees("Fennel is waiting.");) {
        ASSERT_LT(clock.seconds(), latest);
        ada.fight();
    }
    photograph("beaten");
    walk(ada, {{-20000, 0}, {-20001.4, 2.4}});
    take("Talk to Fennel [E]", "Receive reward");
    player().click("Receive reward");
    player().wait_for("Thank you");

    walk(ada, {{-20000, 0}, {-20000, -26}});
    take("Enter Tamrik Corp", "Exit Tamrik Corp");
    walk(ada, {{-21000, -12}, {-21006, -21}});
    // Up to the roof and back down to the lobby, because the exit to the city is reached from
    // there.
    for (const char* floor : {"5 · Roof garden", "1 · Lobby"}) {
        take("Tamrik Corp · Elevator", floor);
        player().click(floor);
        // The choice counts as made when the elevator's window has closed.
        EXPECT_TRUE(player().wait_until([&] { return !player().sees("TAMRIK · ELEVATOR"); }));
        player().wait(1);
        photograph(floor);
    }
    ada.look_from(2);  // out of the elevator one sees the floor, and out of the tower the meadow
    walk(ada, {{-21000, -12}, {-21000, 37}});
    take("Exit Tamrik Corp", "Enter Tamrik Corp");

    walk(ada, {{-20000, 0}, {-20010, 5}, {-20028, 5}});
    // The last metres go by key and not by coordinates: she walks on until the door is offered,
    // and then lets go.
    player().press(Key::w);
    player().wait_for("Enter Zizuvevor Iver");
    player().release(Key::w);
    photograph("Enter Zizuvevor Iver");
    take("Enter Zizuvevor Iver", "Exit Zizuvevor Iver");
    ada.look_from(0);
    walk(ada, {{-650, -388}});
    photograph("dance floor");
    player().click("Menu");
    player().click("Radio · Tune in");
    player().click("Tune in");
    player().wait_for("SANCTUARY RADIO · ON AIR");
    photograph("radio");
}

}  // namespace
