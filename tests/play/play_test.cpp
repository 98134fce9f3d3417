// What a player meets when things go wrong, in the whole game; and every play script of this folder.
#include "engine/app/play_script.h"
#include "tests/play/whole_game.h"

namespace {

using engine::Key;

class Play : public test::WholeGame {};

TEST_F(Play, TheWorldStopsWhileWalkingAndIsStartedAgain) {
    reach_world();
    player().press(Key::d);
    player().wait(0.5);
    stop_world();
    player().wait_for("Connection interrupted · reconnecting…");
    EXPECT_FALSE(player().sees("ENTERING BRACKENFOLD"));
    player().release(Key::d);
    player().wait(0.3);
    start_world();
    player().wait_for_line("ENTRY_WORLD_READY", 30);
    EXPECT_TRUE(player().wait_until([&] { return !player().sees("Connection interrupted"); }));
}

TEST_F(Play, EachStepOfTheEntryFailsOnceAndTheWayGoesOn) {
    const auto refuse = [&](const char* path) {
        server->inside([&](const auto& workings) {
            workings.faults.answers.clear();
            if (*path) workings.faults.answers[path] = {503, "{}"};
        });
    };
    refuse("/api/multiplayer-config");
    enter_as_guest();
    for (const char* path : {"/api/multiplayer-config", "/api/minigames/status", "/api/world-ticket"}) {
        refuse(path);
        player().wait_for_line(std::string("ENTRY_API_ERROR ") + path + " status=503", 30);
        player().wait_for("Connecting automatically…");
    }
    refuse("");
    player().wait_for_line("ENTRY_CHARACTER_READY", 30);
    EXPECT_FALSE(player().sees("ENTERING BRACKENFOLD"));
}

TEST_F(Play, AnExpiredSessionLeadsBackToTheSignIn) {
    reach_world();
    server->inside([&](const auto& workings) {
        workings.faults.answers["/api/session"] = {401, "{}"};
        workings.faults.cut();
    });
    player().wait_for("Session expired · sign in again");
    EXPECT_FALSE(player().sees("Retry connection"));
    server->inside([&](const auto& workings) { workings.faults.answers.clear(); });
    player().click("Back to sign in");
    reach_world();
}

TEST_F(Play, AWrongPasswordIsSaidAndTheRightOneLeadsIn) {
    create_account();
    play();
    give_address(player());
    player().type("wrong horse battery");
    player().tap(Key::enter);
    player().wait_for("Email or password isn't right.", 30);
    player().click("Password");
    player().type(password);
    player().tap(Key::enter);
    player().wait_for_line("ENTRY_CHARACTER_READY", 60);
}

TEST_F(Play, APhonesKeyboardMakesRoomForTheAnswer) {
    engine::Screen phone{.width = 390, .height = 844, .dots_per_inch = 160, .touch = true};
    player().set_screen(phone);
    give_address(player());
    phone.keyboard_height = 330;
    player().set_screen(phone);
    player().type("a password");
    const engine::Ui& ui = running->application.services().ui;
    EXPECT_TRUE(ui.focus());
    player().tap(Key::enter);
    player().wait_for("Create my account", 30);
    EXPECT_FALSE(ui.focus());
}

TEST_F(Play, AChosenKeyOutlivesTheProgram) {
    const auto open_controls = [&] {
        player().tap(Key::escape);
        player().click("Controls");
        player().wait_for("Restore defaults");
    };
    reach_world();
    open_controls();
    player().click("Listen for Jump");
    player().tap(Key::f);
    player().wait_for("Saved Jump controls");

    play();
    reach_world();
    open_controls();
    player().click("Listen for Run");
    player().tap(Key::f);
    player().wait_for("Key already assigned to Jump");
}

TEST_F(Play, LoggingOutLeadsToTheSignIn) {
    reach_world();
    player().click("Menu");
    player().click("Log out");
    player().wait_for("Continue", 30);
    reach_world();
    player().click("Menu");
    player().click("Start screen");
    player().wait_for("Continue", 30);
}

TEST_F(Play, AtTheStartScreenOneIsStillWhoOneWas) {
    create_account();
    player().click("Menu");
    player().click("Start screen");
    player().click("Continue");
    player().wait_for("Your account is ready.", 30);
    player().click("Use another account");
    player().wait_for("Sign in with another account.");
    EXPECT_TRUE(player().sees("Explore as guest"));
}

TEST_F(Play, BackFromTheTrainingRoomOnesThingsAreThereAtOnce) {
    reach_world();
    player().click("Menu");
    player().click("Training");
    player().wait_for("BRACKENFOLD  /  TRAINING ROOM", 60);
    const auto heard = engine::printed().connect(
        [](std::string_view line) { EXPECT_FALSE(line.starts_with("ENTRY_API_ERROR")) << line; });
    player().click("Menu");
    player().click("Return to starting area");
    player().wait_for_line("ENTRY_CHARACTER_READY", 60);
    player().wait(0.3);
}

TEST_F(Play, DamagedDataIsSaidAndTheWayBackIsOpen) {
    replace("ports/pixel-landscape-v1/live-policy-v1.json", [](engine::Json& policy) { policy.erase("peerLimit"); });
    play();
    enter_as_guest();
    player().wait_for("Unable to load the world. Try again.", 60);
}

TEST_F(Play, AWorldWhoseCertificateNobodySignedIsNotEntered) {
    play("/dev/null");
    enter_as_guest();
    player().wait_for("Connecting automatically…", 60);
    player().click("Back to sign in");
    player().wait_for("Continue", 60);
}

std::vector<std::string> scripts() {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator("tests/play"))
        if (file.path().extension() == ".txt" && file.path().stem() != "CMakeLists")
            names.push_back(file.path().stem());
    std::sort(names.begin(), names.end());
    return names;
}

class PlayScripts : public test::WholeGame, public testing::WithParamInterface<std::string> {};

// Those that begin with "master-" are for game masters.
TEST_P(PlayScripts, Play) {
    if (GetParam().starts_with("master-")) play_as_master();
    const auto script = engine::PlayScript::load("tests/play/" + GetParam() + ".txt");
    ASSERT_TRUE(script) << script.error();
    const auto played = script->play(player(), folder);
    EXPECT_TRUE(played) << played.error();
}

INSTANTIATE_TEST_SUITE_P(All, PlayScripts, testing::ValuesIn(scripts()), [](const auto& script) {
    std::string name = script.param;
    std::replace(name.begin(), name.end(), '-', '_');
    return name;
});

}  // namespace
