// Races in which something goes wrong: one is back in the race or back in the world, and has read why.
#include "tests/play/racing.h"

namespace {

using game::Pedal;

class RaceFaults : public test::Racing {
protected:
    void reach_match() {
        me.join();
        player().wait_for("Leave race", 30);
        ASSERT_TRUE(player().wait_until([&] { return me.match()->state().has_value(); }));
    }
    void cut() {
        server->inside([](const auto& workings) { workings.faults.cut(); });
    }
    void leave() {
        me.press("Leave race");
        EXPECT_TRUE(me.back_in_world());
    }
};

TEST_F(RaceFaults, TheLobbyGoesOnWhereARequestFailed) {
    const auto refuse = [&](const char* path) {
        server->inside([&](const auto& workings) {
            workings.faults.answers.clear();
            if (*path) workings.faults.answers[path] = {503, R"({"error": "The track is being swept."})"};
        });
    };
    running->reach_world();
    me.press("Menu");
    me.press("Racing");
    player().wait_for("Join online race", 30);
    refuse("/api/minigames/join");
    me.press("Join online race");
    player().wait_for("The track is being swept.");
    refuse("");
    me.press("Join online race");
    player().wait_for("Cancel queue");
    refuse("/api/minigames/status");
    player().wait_for("The track is being swept.");
    refuse("");
    player().wait_for("Leave race", 30);
    leave();
}

TEST_F(RaceFaults, WhoJoinsJustAsTheLineBreaksIsInTheRace) {
    running->reach_world();
    me.press("Menu");
    me.press("Racing");
    player().wait_for("Join online race", 30);
    const auto delay = [&](int msec) {
        server->inside([&](const auto& workings) { workings.faults.delay = std::chrono::milliseconds(msec); });
    };
    delay(300);
    me.press("Join online race");
    cut();
    player().wait(1);
    delay(0);
    player().wait_for("Leave race", 30);
    leave();
}

TEST_F(RaceFaults, WhoTurnsBackAtOnceIsHeard) {
    running->reach_world();
    me.press("Menu");
    me.press("Racing");
    player().wait_for("Join online race", 30);
    player().wait(0.5);
    server->inside([&](const auto& workings) { workings.faults.delay = std::chrono::milliseconds(300); });
    me.press("Join online race");
    me.press("Back to starting area");
    me.press("Back to starting area");
    EXPECT_TRUE(me.back_in_world());
}

TEST_F(RaceFaults, ALostLineComesBackInEveryPhase) {
    reach_match();
    const auto survives = [&](const char* phase) {
        cut();
        player().wait_for("Match offline · reconnecting…");
        const std::int64_t known = me.match()->state()->server_time;
        EXPECT_TRUE(player().wait_until([&] { return me.match()->state()->server_time > known + 500; })) << phase;
        EXPECT_FALSE(player().sees("Match offline · reconnecting…")) << phase;
    };
    survives("countdown");
    ASSERT_TRUE(player().wait_until([&] { return me.races(); }));
    me.hold(Pedal::throttle, true);
    survives("race");
    EXPECT_TRUE(player().wait_until([&] { return me.match()->own_car()->forward > 5; })) << "the key is still down";
    me.let_go();
    leave();
}

TEST_F(RaceFaults, ALineLostAtTheResultsComesBackToThem) {
    replace_in_world("local-world/racing.json", [](engine::Json& rules) { rules["raceMsec"] = 1500; });
    stop_world();
    start_world();
    reach_match();
    player().wait_for("TIME'S UP", 30);
    cut();
    player().wait_for("Match offline · reconnecting…");
    EXPECT_TRUE(player().sees("TIME'S UP"));
    EXPECT_TRUE(player().wait_until([&] { return !player().sees("Match offline · reconnecting…"); }));
    player().tap(engine::Key::enter);  // as its button
    EXPECT_TRUE(me.back_in_world());
}

TEST_F(RaceFaults, WhoTurnsBackJustAsTheRaceBeginsIsNotKeptInIt) {
    replace_in_world("local-world/racing.json", [](engine::Json& rules) { rules["queueMsec"] = 200; });
    stop_world();
    start_world();
    running->reach_world();
    me.queue();
    player().wait_for("Cancel queue");
    player().wait(1);  // it has begun, and the lobby hasn't asked yet
    player().tap(engine::Key::escape);
    EXPECT_TRUE(me.back_in_world());
}

TEST_F(RaceFaults, AMatchThatIsGoneLeadsHome) {
    reach_match();
    stop_world();
    player().wait_for("Match offline · reconnecting…");
    me.press("Leave race");
    EXPECT_TRUE(player().wait_until([&] { return player().sees("Leave race"); })) << "nobody hears it yet";
    start_world();
    player().wait(1);
    leave();
}

TEST_F(RaceFaults, WhoseSessionIsOverLeavesAllTheSame) {
    reach_match();
    server->inside([](const auto& workings) {
        workings.faults.answers["/api/minigames/leave"] = {401, R"({"error": "Sign in first."})"};
    });
    me.press("Leave race");
    player().wait_for("Session expired · sign in again", 30);
    player().click("Back to sign in");
    player().wait_for("Continue", 30);
}

TEST_F(RaceFaults, AnotherCourseThanTheWorldsIsSaid) {
    replace("ports/pixel-racing-v1/definition-v1.json",
            [](engine::Json& definition) { definition["rules"]["courseRevision"] = 99; });
    me.join();
    player().wait_for("Course changed · leave and update the game", 30);
    leave();
}

TEST_F(RaceFaults, ADamagedCourseIsNotDriven) {
    replace("ports/pixel-racing-v1/definition-v1.json",
            [](engine::Json& definition) { definition["course"]["sha256"] = "0"; });
    running->reach_world();
    me.press("Menu");
    me.press("Racing");
    player().wait_for("Room unavailable. Return to welcome to retry.", 30);
    me.press("Welcome");
    player().wait_for("Continue", 30);
}

TEST_F(RaceFaults, WhoLooksElsewhereLetsGo) {
    reach_match();
    ASSERT_TRUE(player().wait_until([&] { return me.races(); }));
    me.hold(Pedal::throttle, true);
    const auto throttle = [&] { return me.match()->state()->self().car.controls.throttle; };  // as the world knows it
    ASSERT_TRUE(player().wait_until([&] { return throttle() == 1; }));
    running->host->push(engine::HostNotice::unfocused);
    EXPECT_TRUE(player().wait_until([&] { return throttle() == 0; }));
    running->host->push(engine::HostNotice::focused);
    player().wait(0.3);
    EXPECT_EQ(throttle(), 0);
    me.let_go();
    me.hold(Pedal::throttle, true);
    EXPECT_TRUE(player().wait_until([&] { return throttle() == 1; }));
    player().tap(engine::Key::escape);
    EXPECT_TRUE(player().wait_until([&] { return throttle() == 0; }));
    me.let_go();
    leave();
}

TEST_F(RaceFaults, ASecondWindowOfTheSamePlayerTakesOver) {
    create_account();
    me.queue();
    ASSERT_TRUE(player().wait_until([&] { return me.races(); }, 30));

    engine::MemoryUserFiles files;
    const auto second = start_program(files);
    give_address(second->player);
    second->player.type(password);
    second->player.tap(engine::Key::enter);
    second->player.wait_for("You have an active minigame. Return to the city to continue here.", 30);
    second->player.click("Return to city");
    const auto told = [&] {  // while both go on
        second->player.frame();
        return player().sees("This match is open in another client");
    };
    EXPECT_TRUE(player().wait_until(told, 30));
    second->player.wait_for_line("ENTRY_CHARACTER_READY", 30);
    me.press("Leave race");
    EXPECT_TRUE(player().wait_until([&] { return !me.match(); }, 30));
}

}  // namespace
