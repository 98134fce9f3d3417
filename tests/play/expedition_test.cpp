// People go down into the sluice, alone and together, by everyone's rules. A whole run takes minutes: tools/adventure
// plays it, the other tests open the first gate.
#include "tests/play/adventurer.h"
#include "tests/play/whole_game.h"

namespace {

using engine::Key;
using engine::Vec2;
using test::Adventurer;

// Both numbers lie on the ground: the last test stands at the same entrance with {-19978, 0, -22},
// where height comes between them. The corners are walked in this order before the entrance.
constexpr Vec2 entrance{-19978, -22}, way_there[] = {{-19992, 8}, {-19984, -14}};

// A test strings these steps together: walk() to the entrance, enter by the windows, fight(), and
// after a whole run come_out(). Each step leaves everybody at rest, so that the next can begin
// from a standstill.
class Expedition : public test::WholeGame {
protected:
    using Group = std::vector<Adventurer*>;

    double minutes() const { return (clock.seconds() - begun) / 60; }
    // What each of them sees.
    void photograph(const Group& group, const std::string& what) {
        // Without pictures the loop ends before its first round, so not even a frame passes.
        // Numbers in the names begin at 1: "arrival" of two people gives arrival-1.png and
        // arrival-2.png.
        for (std::size_t i = 0; takes_pictures() && i < group.size(); ++i) {
            group[i]->hands().frame();
            group[i]->hands().picture(std::filesystem::path(std::getenv("TEST_PICTURES")) /
                                      fmt::format("{}-{}.png", what, i + 1));
        }
    }
    // Everybody gets a turn in each round, also those who are there already, until all are within
    // the distance at the same time.
    void walk(const Group& group, Vec2 to, double metres = 1) {
        const double latest = minutes() + 2;
        const auto there = [&](const Adventurer* who) { return who->is_at(to, metres); };
        while (!std::ranges::all_of(group, there) && minutes() < latest)
            for (Adventurer* who : group) who->walk_to(to, metres);
        // Whoever runs out of time leaves the loop with minutes() at or past the limit, which
        // fails here. The test goes on even so, and everyone is still brought to rest.
        EXPECT_LT(minutes(), latest) << "on the way to " << to.x << ", " << to.y;
        for (Adventurer* who : group) who->rest();
    }
    std::string name_of(const Adventurer& who) { return row_of(who.account()).name; }

    // From the arrival to the first gate, or to the end of a whole run.
    void fight(const Group& group) {
        const double from = minutes();
        // Only the first of the group is asked. A short run is done once the stage is above 0, a
        // whole one only when it is completed; a field that is absent counts as not yet.
        const auto done = [&] {
            const engine::Json& run = group[0]->run();
            return run.value("completed", false) || (!whole_run() && run.value("stage", 0) > 0);
        };
        int stage = 0, pictures = 0;
        while (!done() && minutes() - from < 15) {
            for (Adventurer* who : group) who->fight();
            // Four pictures a minute at most: after 0.26 minutes 1.04 is more than the 1 taken so
            // far, so run-002 follows. The count goes up with each picture, so a long round delays
            // pictures but doesn't lose their numbering.
            if (whole_run() && (minutes() - from) * 4 > pictures)
                photograph(group, fmt::format("run-{:03}", ++pictures));
            const int now = group[0]->run().value("stage", 0);
            // The new stage is stored while the old one is compared. From 0 to 1 the comparison
            // fails once and the gate is reported; in the next round both are 1 and the rest is
            // skipped.
            if (now == std::exchange(stage, now)) continue;
            // The gate gets a moment before its picture. Frames of a browser's hands do nothing,
            // so there the time passes only through the program's player.
            for (int i = 0; i < 24; ++i)
                for (Adventurer* who : group) who->hands().frame();
            photograph(group, fmt::format("gate-{}", stage));
            fmt::print("gate {} after {:.1f} minutes\n", stage, minutes() - from);
        }
        for (Adventurer* who : group) {
            who->rest();
            fmt::print("{:.1f} minutes, {} falls\n", minutes() - from, who->falls());
        }
        // Asked only after everyone rests and the falls are printed, so a run that took too long
        // still tells how it went.
        EXPECT_TRUE(done());
    }
    // Out again, with what everybody gets.
    void come_out(const Group& group) {
        player().wait_for("CLEAR — loot received!");
        photograph(group, "clear");
        // The way out lies at -39, and each goes there along the column in which the first one
        // stands now. Four metres are near enough to be offered the exit.
        walk(group, {group[0]->place().x, -39}, 4);
        // Everybody leaves by a key of their own; nobody is taken along by the first.
        for (Adventurer* who : group) who->hands().tap(Key::e);
        // This offer belongs to the entrance in the city, so seeing it shows that the player is
        // out.
        player().wait_for("Enter / Party");
        player().wait(1);
        photograph(group, "out");
        for (Adventurer* who : group) {
            who->walk_to(entrance);
            EXPECT_TRUE(who->is_at(entrance, 4)) << "is outside";
            // What was won is looked up in the world's own store and not on the screen, which
            // works alike for a program and a browser. One item whose kind begins with "stone_" is
            // enough.
            server->inside([&](const auto& workings) {
                const auto items = *workings.store.items(who->account());
                EXPECT_TRUE(
                    std::ranges::any_of(items, [](const auto& item) { return item.kind.starts_with("stone_"); }));
            });
        }
    }

    // Set when the fixture is made, so minutes() also counts the way into the world. Limits are
    // therefore always taken relative to a moment read before.
    const double begun = clock.seconds();
};

TEST_F(Expedition, OneAloneClearsTheSluice) {
    if (!whole_run()) GTEST_SKIP() << "tools/adventure plays it";
    reach_world();
    // Hands is abstract, so an Adventurer can only refer to one. Declared first, the hands outlive
    // whoever uses them.
    test::ProgramHands hands(player());
    Adventurer ada(hands, *server, clock, 1);
    for (const Vec2 corner : way_there) walk({&ada}, corner);
    walk({&ada}, entrance);
    player().tap(Key::e);
    player().click("Enter solo");
    player().wait_for("PACK 1 / 3");
    photograph({&ada}, "arrival");
    fight({&ada});
    come_out({&ada});
}

// Unless a whole run is asked for, fight() returns at the first gate, and the test ends inside
// without coming out.
TEST_F(Expedition, TwoMeetAndGoDownTogether) {
    reach_world();
    // Declared before the second program, so these files are destroyed after it.
    engine::MemoryUserFiles files;
    const auto second = start_program(files);
    second->reach_world();
    test::ProgramHands hands(player()), other_hands(second->player);
    Adventurer ada(hands, *server, clock, 1), rowan(other_hands, *server, clock, 2);
    for (const Vec2 corner : way_there) walk({&ada, &rowan}, corner, 2);
    walk({&ada, &rowan}, entrance, 2);

    // The order of the two screens matters: the guest can accept only what has been sent, and the
    // first player waits for "Enter together" before clicking it.
    player().tap(Key::e);
    player().click("Invite " + name_of(rowan));
    second->player.wait_for("Enter / Party");
    second->player.tap(Key::e);
    second->player.wait_for("Accept");
    second->player.click("Accept " + name_of(ada) + "'s invite");
    player().wait_for("Enter together");
    second->player.click("Close");
    player().click("Enter together");
    // Both have to arrive, each on their own screen, before the fight begins.
    for (engine::Player* who : {&player(), &second->player}) who->wait_for("PACK 1 / 3");
    fight({&ada, &rowan});
}

// One at the game, one in a browser.
TEST_F(Expedition, TwoMeetTalkAndClearTheSluice) {
    if (!whole_run()) GTEST_SKIP() << "tools/adventure plays it";
    // The page is set while nothing runs, and the world is started again after it. The browser
    // comes later still, because it needs the origin of the new server.
    stop_playing();
    stop_world();
    page = "build/web/page";
    start_world();
    play();
    player().resize(1280, 720);
    reach_world();
    test::ProgramHands hands(player());
    test::BrowserHands browser(server->origin());
    // A browser's hands can't tell what the page shows, so the world is asked whether the second
    // visitor is there.
    const auto has_come = [&] {
        bool come = false;
        server->inside([&](const auto& workings) { come = workings.world.visitor_of(2) != nullptr; });
        return come;
    };
    // Nothing below makes sense without the guest, so the test ends here if nobody comes within
    // 120 seconds.
    ASSERT_TRUE(player().wait_until(has_come, 120));
    Adventurer ada(hands, *server, clock, 1), rowan(browser, *server, clock, 2);
    for (const Vec2 corner : way_there) walk({&ada, &rowan}, corner, 2);

    browser.tap(Key::enter);
    // Nothing can be awaited on the page itself, so fixed pauses stand between its steps. The
    // proof comes from the other screen, which has to show the sentence with the speaker's name.
    player().wait(0.5);
    browser.type("Shall we go down?");
    player().wait(0.5);
    browser.tap(Key::enter);
    player().wait_for(name_of(rowan) + ": Shall we go down?");
    player().tap(Key::enter);
    player().type("After you");
    player().tap(Key::enter);
    player().wait(1);
    photograph({&ada, &rowan}, "talk");

    walk({&ada, &rowan}, entrance, 2);
    player().tap(Key::e);
    player().click("Invite " + name_of(rowan));
    player().wait(0.5);
    browser.tap(Key::e);
    player().wait(1);
    photograph({&ada, &rowan}, "invite");
    // The page is 1280 wide, so this is the middle across and 40 below the middle in height. That
    // the invitation was accepted shows in the next line, on the first player's screen.
    browser.click({640, 400});
    player().wait_for("Enter together");
    browser.tap(Key::escape);
    player().click("Enter together");
    player().wait_for("PACK 1 / 3");
    photograph({&ada, &rowan}, "arrival-together");
    fight({&ada, &rowan});
    come_out({&ada, &rowan});
}

TEST_F(Expedition, WhoIsInsideWhenTheWorldStopsStandsOutsideAndReadsWhy) {
    reach_world();
    stand_at({-19978, 0, -22});
    player().wait_for("Enter / Party");
    player().tap(Key::e);
    player().click("Enter solo");
    player().wait_for("PACK 1 / 3");
    stop_world();
    // The loss has to be noticed before the world returns, or the test would start it again
    // without a break having been seen.
    player().wait_for("reconnecting…");
    start_world();
    player().wait_for("The sluice was shut. You are outside again.", 30);
    // The message alone would not prove the place; the offer of the entrance does.
    player().wait_for("Enter / Party");
}

}  // namespace
