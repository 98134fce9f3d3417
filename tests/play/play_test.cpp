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
    const std::string first = row_of(1).name;
    player().click("Menu");
    player().click("Log out");
    player().click("Log out all the same");
    player().wait_for("Continue", 30);
    player().click("Continue");
    player().wait_for("Explore as guest", 30);
    player().wait_for("New? Your email is enough.", 30);
    player().click("Explore as guest");
    player().wait_for_line("ENTRY_CHARACTER_READY", 60);
    EXPECT_NE(row_of(2).name, first) << "somebody new";
    player().click("Menu");
    player().click("Start screen");
    player().click("Continue");
    player().wait_for("Go on as guest", 30);
}

// By an address, from wherever the player was about to leave.
TEST_F(Play, AGuestWhoIsKeptHasCharacterBagAndName) {
    reach_world();
    const std::string name = row_of().name, keep = "Keep " + name;
    const std::int64_t potions = owned("hp_potion");
    EXPECT_GT(potions, 0);
    player().close_window();
    player().wait_for(name + " is a guest. Without an email address this character can't come back.");
    player().click(keep);
    player().wait_for("Give an email address, and " + name + " stays yours.", 30);
    player().type("ada@example.com");
    player().tap(Key::enter);
    player().wait_for("Create my account", 30);
    player().type(mailed_code());
    player().click("New password (12–128)");
    player().type(password);
    player().tap(Key::enter);
    player().wait_for_line("ENTRY_CHARACTER_READY", 60);
    EXPECT_EQ(row_of().name, name) << "the same account";
    EXPECT_EQ(owned("hp_potion"), potions);

    player().close_window();
    EXPECT_TRUE(player().game_ended()) << "who can come back isn't asked";
}

TEST_F(Play, AGuestIsAskedInEachPlaceAndClosingTwiceEndsItAll) {
    reach_world();
    const std::string question = row_of().name + " is a guest.";
    const auto ask = [&] {
        player().close_window();
        player().wait_for(question);
        player().tap(Key::escape);
        player().wait(0.1);
        EXPECT_FALSE(player().sees(question));
    };
    ask();
    player().tap(Key::i);
    player().wait_for("INVENTORY");
    ask();
    EXPECT_TRUE(player().sees("INVENTORY"));
    player().tap(Key::escape);
    player().click("Menu");
    player().click("Training");
    player().wait_for("BRACKENFOLD  /  TRAINING ROOM", 60);
    ask();
    player().click("Menu");
    player().click("Return to starting area");
    player().wait_for_line("ENTRY_CHARACTER_READY", 60);
    player().click("Menu");
    player().click("Racing");
    player().wait_for("Join online race", 60);
    ask();
    player().close_window();
    player().wait_for(question);
    EXPECT_FALSE(player().game_ended());
    player().close_window();
    EXPECT_TRUE(player().game_ended());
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
    constexpr char greeting[] = "Hello, Davoz.";
    reach_world();
    player().wait_for(greeting);
    player().click("Menu");
    player().click("Training");
    player().wait_for("BRACKENFOLD  /  TRAINING ROOM", 60);
    const auto heard = engine::printed().connect(
        [](std::string_view line) { EXPECT_FALSE(line.starts_with("ENTRY_API_ERROR")) << line; });
    player().click("Menu");
    player().click("Return to starting area");
    player().wait_for_line("ENTRY_CHARACTER_READY", 60);
    player().wait(0.3);
    EXPECT_FALSE(player().sees(greeting)) << "they know each other";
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
    player().wait_for("Is this device online?", 60);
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
