// From the first picture into a world that the test stands in for, against services that the test plays.
#include "game/boot/boot.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "tests/support/headless_game.h"
#include "tests/support/scripted_wallet.h"

namespace game {
namespace {

using engine::HttpReply;
using engine::HttpRequest;
using engine::ScriptedHttp;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

struct StandInWorld final : ConnectedScene {
    explicit StandInWorld(std::string& seen) : seen_(seen) {}
    void enter() override { seen_ = startup_connection ? startup_connection->origin() : "no connection"; }
    std::string& seen_;
};

struct BootTest : testing::Test {
    BootTest() {
        game.http.rule = [this](const HttpRequest& request) { return answer(request); };
        heard = engine::printed().connect([this](std::string_view line) { lines.emplace_back(line); });
        game.services().stage.add_loader("scenes/starting-area", [this](engine::SceneLoad& load) -> engine::Task<> {
            while (held) co_await game.scheduler.next_frame();
            if (broken)
                load.fail("no such place");
            else
                load.finish(std::make_unique<StandInWorld>(world));
        });
    }

    ~BootTest() override {
        game.services().stage.show(nullptr);
        game.services().stage.end_frame();
    }
    void start() {
        game.show<Boot>(Boot::Surroundings{game.services(), *interface, entry_flow, sounds, lasting,
                                           "https://game.test", build, wallet});
    }
    void open_sign_in() {
        start();
        game.player.click("Continue");
        game.player.wait_for("Sign in or register");
        game.player.frame();
    }

    std::optional<HttpReply> answer(const HttpRequest& request) {
        const std::string path = request.url.substr(std::string_view("https://game.test").size());
        requests.push_back(path + " " + request.body);
        const auto known = replies.find(path);
        if (known == replies.end()) return {};  // it waits
        return known->second;
    }

    std::map<std::string, HttpReply> replies{
        {"/api/session",
         ScriptedHttp::answer(200, R"({"id":"u1","role":"guest","registered":false,"saveMode":"browser"})",
                              {"Set-Cookie: __Host-mirevane_session=s1; Path=/; Secure; HttpOnly; Max-Age=9000"})},
        {"/api/sign-out", ScriptedHttp::answer(200)},
    };
    std::vector<std::string> requests, lines;
    std::string world;  // whose connection it was given
    bool held = false, broken = false;
    Build build;
    WalletPlugin* wallet = nullptr;  // of the device

    test::HeadlessGame game;
    const std::unique_ptr<Interface> interface = *Interface::open(game.services());
    EntryFlow entry_flow{game.services(), *interface, [this](EntryFlow::Opening) { start(); }};
    Preferences preferences{game.user_files};
    Sounds sounds{game.services(), preferences};
    engine::Tasks lasting;
    engine::Connection heard;
};

TEST_F(BootTest, LeadsAGuestIntoTheWorld) {
    held = true;
    open_sign_in();
    EXPECT_TRUE(game.player.sees("New? Your email is enough."));
    game.player.click("Explore as guest");
    game.player.wait_for("ENTERING BRACKENFOLD");
    EXPECT_FALSE(game.player.sees("Email"));
    game.player.wait_for("Loading your world…");
    held = false;
    game.player.wait_for("Building your starting area…");
    game.player.wait(0.2);

    EXPECT_EQ(world, "https://game.test");
    ASSERT_THAT(lines,
                ElementsAre(StartsWith("RESIDENT_BOOT_READY {\"bootReadyTicks\":"), "STARTING_AREA_ENTRY_REQUEST",
                            "STARTING_AREA_ENTERED", StartsWith("RESIDENT_STARTUP_MEASURED {")));
    const auto record = engine::parse_json(std::string_view(lines[3]).substr(26));
    ASSERT_TRUE(record);
    EXPECT_EQ(record->size(), 10u) << lines[3];
}

TEST_F(BootTest, LetsInWhoeverAskedWhileTheAccountWasRestored) {
    const HttpReply session = replies.extract("/api/session").mapped();
    open_sign_in();
    game.player.click("Explore as guest");
    game.player.wait_for("One moment, we're still at it…");
    EXPECT_THAT(lines, testing::Not(Contains("STARTING_AREA_ENTRY_REQUEST")));
    game.http.calls.back().reply.resolve(session);
    game.player.wait(0.5);
    EXPECT_EQ(world, "https://game.test");
}

TEST_F(BootTest, KnowsThePlayerAsSoonAsTheWorldIsBack) {
    replies["/api/session"] = HttpReply{};
    open_sign_in();
    game.player.wait_for("Connection unavailable");
    EXPECT_TRUE(game.player.sees("Explore as guest"));
    game.player.click("Email address");
    game.player.type("mira");
    replies["/api/session"] =
        ScriptedHttp::answer(200, R"({"id":"u2","role":"player","registered":true,"saveMode":"account"})");
    game.player.wait(6);
    EXPECT_TRUE(game.player.sees("Explore as guest")) << "nobody is disturbed in writing";
    for (int i = 0; i < 4; ++i) game.player.tap(engine::Key::backspace);
    game.player.wait_for("Enter world");
    EXPECT_TRUE(game.player.sees("Your account is ready."));
    const std::size_t asked = requests.size();
    game.player.wait(6);
    EXPECT_EQ(requests.size(), asked);
}

TEST_F(BootTest, AnEarlierBuildLoadsTheWorldLateAndWithoutABar) {
    build = *Build::choose(game.package, "web-startup-v1");
    held = true;
    open_sign_in();
    EXPECT_THAT(lines, testing::IsEmpty());
    game.player.click("Explore as guest");
    game.player.wait_for("Entering the pixel starting area…");
    EXPECT_FALSE(game.player.sees("ENTERING BRACKENFOLD"));
    held = false;
    game.player.wait(0.2);
    EXPECT_EQ(world, "https://game.test");
}

TEST_F(BootTest, SaysWhyItCantStart) {
    build.policy = "nowhere.json";
    start();
    EXPECT_TRUE(game.player.sees("Startup policy unavailable")) << game.player.screen_text();
    game.player.wait(1);
}

TEST_F(BootTest, WaitsForThePlayerOnceTheSignInWasClosed) {
    start();
    game.player.wait(6);  // the intro ends by itself
    EXPECT_TRUE(game.player.sees("Email"));
    game.player.tap(engine::Key::escape);  // a choice has to be made
    EXPECT_TRUE(game.player.sees("Choose how to enter Brackenfold."));
    game.player.click("Music: On");
    EXPECT_TRUE(game.player.sees("Music: Off")) << "also beside the dialog";
    game.player.click("Close login terminal");
    game.player.wait(20);
    EXPECT_FALSE(game.player.sees("Email"));
    game.player.click("Continue");
    game.player.wait_for("Email");
}

TEST_F(BootTest, OffersAnotherTryWhenTheWorldCantBeLoaded) {
    broken = true;
    open_sign_in();
    game.player.click("Explore as guest");
    game.player.wait_for("Unable to load the world. Try again.");
    EXPECT_THAT(lines, testing::Contains("no such place")) << "the output says why";
    EXPECT_FALSE(game.player.sees("ENTERING BRACKENFOLD"));

    broken = false;
    game.player.click("Explore as guest");
    game.player.wait(1);
    EXPECT_EQ(world, "https://game.test");
}

TEST_F(BootTest, RefusesADamagedRouteTableEachTime) {
    const auto folder = std::filesystem::temp_directory_path() / "brackenfold-damaged-routes";
    const auto table = folder / "ports/atlas-residency-v1/routes-v1.json";
    std::filesystem::create_directories(table.parent_path());
    std::ofstream(table) << "{}";
    game.package = engine::FolderPackage({folder, BAKED_DATA, "data"});
    start();
    for (int i = 0; i < 2; ++i) {
        game.player.wait_for("Unable to load the world. Try again.");
        game.player.click("Explore as guest");
        game.player.wait(1);
    }
    EXPECT_EQ(world, "");
    std::filesystem::remove_all(folder);
}

TEST_F(BootTest, SaysWhyASignInFailed) {
    struct Case {
        std::string address;
        std::optional<HttpReply> reply;
        const char* notice;
    };
    const Case cases[] = {
        {"mira", {}, "Enter a valid email address."},
        {"mira@meadow", {}, "Enter a valid email address."},
        {"mira@meadow.example", ScriptedHttp::answer(401, R"({"error":"Wrong email or password."})"),
         "Wrong email or password."},
        {"mira@meadow.example", HttpReply{}, "Connection unavailable"},
        {"mira@meadow.example", ScriptedHttp::answer(200, R"({"stage":"verify_email","nonce":"short"})"),
         "Invalid sign-in response."},
    };
    for (const Case& the : cases) {
        if (the.reply) replies["/api/email/entry"] = *the.reply;
        open_sign_in();
        game.player.click("Email address");
        game.player.type(the.address);
        game.player.tap(engine::Key::enter);
        game.player.type("a secret");
        game.player.tap(engine::Key::enter);
        game.player.wait(0.1);
        EXPECT_TRUE(game.player.sees(the.notice)) << the.notice << "\n" << game.player.screen_text();
    }
}

TEST_F(BootTest, SignsInAlsoWhereTheLastSessionHasEnded) {
    const HttpReply guest = std::exchange(
        replies["/api/session"],
        ScriptedHttp::answer(200, R"({"id":"u2","role":"player","registered":true,"saveMode":"account"})",
                             {"Set-Cookie: __Host-mirevane_session=s2; Path=/; Secure; HttpOnly; Max-Age=9000"}));
    open_sign_in();
    replies["/api/session"] = guest;
    game.player.click("Email address");
    game.player.type("mira@meadow.example");
    game.player.click("Sign in or register");
    game.player.wait_for("Checking your sign-in…");
    const HttpRequest& last = game.http.calls.back().request;
    EXPECT_EQ(last.url, "https://game.test/api/email/entry");
    EXPECT_THAT(last.headers, Contains(testing::Pair("Cookie", "__Host-mirevane_session=s1")));
}

TEST_F(BootTest, RegistersWithACode) {
    const std::string nonce(36, 'n');
    const HttpReply code_sent = ScriptedHttp::answer(200, R"({"stage":"verify_email","nonce":")" + nonce + "\"}");
    replies["/api/email/entry"] = code_sent;
    replies["/api/register/email/finish"] = ScriptedHttp::answer(400, R"({"error":"That code is not right."})");
    open_sign_in();
    game.player.click("Email address");
    game.player.type("mira@meadow.example");
    game.player.click("Sign in or register");
    game.player.wait_for("Check your email. Enter the code and choose a password.");
    game.player.type("1234567x");
    game.player.tap(engine::Key::enter);
    EXPECT_TRUE(game.player.sees("Enter the eight-digit code and a password of 12–128 characters."));

    game.player.tap(engine::Key::backspace);
    game.player.type("8");
    game.player.tap(engine::Key::enter);  // on to what is still missing
    game.player.type("a long password");
    game.player.click("Create my account");
    game.player.wait_for("That code is not right.");
    EXPECT_THAT(requests, Contains(HasSubstr(R"("code":"12345678")")));
    EXPECT_THAT(requests, Contains(HasSubstr(R"("password":"a long password")")));
    game.player.type("87654321");
    game.player.click("Create my account");
    game.player.wait_for("That code is not right.");
    EXPECT_THAT(requests.back(), testing::AllOf(HasSubstr("87654321"), HasSubstr("a long password"))) << "it was right";

    game.player.click("Back to sign in");
    EXPECT_TRUE(game.player.sees("New? Your email is enough."));
    EXPECT_TRUE(game.player.sees("Sign in or register"));
}

TEST_F(BootTest, WhoHadNoAnswerToTheRegistrationIsSignedInByTheNextTry) {
    replies["/api/email/entry"] =
        ScriptedHttp::answer(200, R"({"stage":"verify_email","nonce":")" + std::string(36, 'n') + "\"}");
    replies["/api/register/email/finish"] = {};
    open_sign_in();
    game.player.click("Email address");
    game.player.type("mira@meadow.example");
    game.player.click("Sign in or register");
    const auto finish = [&] {
        game.player.wait_for("Create my account");
        game.player.type("12345678");
        game.player.tap(engine::Key::enter);
    };
    finish();
    game.player.type("a long password");
    game.player.click("Create my account");
    game.player.wait_for("Connection unavailable");

    replies["/api/register/email/finish"] = ScriptedHttp::answer(401, R"({"error":"Session expired"})");  // it is over
    replies["/api/email/entry"] = ScriptedHttp::answer(
        200, R"({"ok":true,"stage":"signed_in","account":{"role":"player","registered":true,"saveMode":"account"}})",
        {"Set-Cookie: __Host-mirevane_session=s2; Path=/; Secure; HttpOnly; Max-Age=9000"});
    finish();
    game.player.wait(1);
    EXPECT_EQ(world, "https://game.test");
    EXPECT_THAT(requests, Contains(R"(/api/email/entry {"email":"mira@meadow.example","password":"a long password"})"));
}

TEST_F(BootTest, SignsInWithAWalletWhereTheDeviceCan) {
    open_sign_in();
    EXPECT_FALSE(game.player.sees("Connect Solana wallet"));

    ScriptedWallet phone;
    wallet = &phone;
    open_sign_in();
    EXPECT_TRUE(game.player.sees("Wallets only prove it's you."));
    game.player.click("Connect Solana wallet");
    game.player.wait_for("Approve the connection in your wallet");
    phone.ready = true;
    phone.result = R"({"ok":false,"status":"cancelled"})";
    game.player.wait_for("Wallet sign-in cancelled");
    phone.result = R"({"ok":true,"status":"signed-in","headers":[)"
                   R"("Set-Cookie: __Host-mirevane_session=s2; Path=/; Secure; HttpOnly; Max-Age=9000"]})";
    game.player.click("Connect Solana wallet");
    game.player.wait(1);
    EXPECT_EQ(world, "https://game.test");
}

TEST_F(BootTest, KeepsTheSoundButtonsInReachOfTheSignIn) {
    const auto phone = [](int width, int height, double notch = 0) {
        return engine::Screen{
            .width = width, .height = height, .dots_per_inch = 160, .touch = true, .safe_area = {notch, 0, notch, 0}};
    };
    const engine::Screen screens[] = {{.width = 1280, .height = 720},
                                      {.width = 1024, .height = 768},
                                      {.width = 412, .height = 900},
                                      phone(412, 900),
                                      phone(844, 390),
                                      phone(844, 390, 47)};
    for (const engine::Screen& screen : screens) {
        game.services().display.set_base_size({screen.width < screen.height ? 390.0 : 960.0, 720});
        game.player.set_screen(screen);
        open_sign_in();
        for (const std::string button : {"Music: ", "UI sounds: "}) {
            game.player.click(button + "On");
            EXPECT_TRUE(game.player.sees(button + "Off")) << screen.width << "\n" << game.player.screen_text();
            game.player.click(button + "Off");
        }
        const engine::Rect before = game.services().ui.find("Music: On")->global_rect();
        game.player.click("Support");
        game.player.click("The game");
        EXPECT_FALSE(game.player.sees("Music")) << "they would lie over the documents";
        game.player.tap(engine::Key::escape);
        engine::Screen typing = screen;
        typing.keyboard_height = screen.height / 2;
        game.player.set_screen(typing);
        game.player.frame();
        game.player.set_screen(screen);
        game.player.frame();
        EXPECT_EQ(game.services().ui.find("Music: On")->global_rect(), before) << "as before the keyboard came";
        game.player.click("Email address");
        game.player.type("here");
        EXPECT_TRUE(game.player.sees("here")) << screen.width;
    }
}

TEST_F(BootTest, LeadsOnFromTheWelcomeScreen) {
    build = Build().behind_welcome();
    open_sign_in();
    game.player.click("Explore as guest");
    game.player.wait(1);
    EXPECT_EQ(world, "https://game.test");
}

TEST_F(BootTest, OffersWhatThePlatformDoes) {
    const auto folder = std::filesystem::temp_directory_path() / "brackenfold-phone-actions";
    const std::string file = "ports/startup-login-v1/native-entry-policy-v3.json";
    engine::Json policy = *game.package.read_json(file);
    policy["nativeActionsOutsideScroll"] = true;
    std::filesystem::create_directories((folder / file).parent_path());
    std::ofstream(folder / file) << policy;
    game.package = engine::FolderPackage({folder, BAKED_DATA, "data"});
    ScriptedWallet phone;
    wallet = &phone;

    open_sign_in();
    EXPECT_TRUE(game.player.sees("New? Your email is enough.")) << "that is for another platform";
    game.host->platform_name = "Android";
    start();
    game.player.click("Continue");
    game.player.wait_for("Look around as a guest, or sign in with your wallet.");
    EXPECT_FALSE(game.player.sees("Sign in or register"));
    EXPECT_TRUE(game.player.sees("Connect Solana wallet"));
    lines.clear();
    game.player.touch("Explore as guest");
    EXPECT_THAT(lines, ElementsAre("STARTING_AREA_GUEST_TOUCH true", "STARTING_AREA_GUEST_BUTTON_DOWN",
                                   "STARTING_AREA_GUEST_TOUCH false", "STARTING_AREA_ENTRY_REQUEST"));
    std::filesystem::remove_all(folder);
}

TEST_F(BootTest, DropsAnAnswerThatComesAfterTheSignInWasClosed) {
    open_sign_in();
    game.player.click("Email address");
    game.player.type("mira@meadow.example");
    game.player.click("Sign in or register");
    game.player.wait_for("Checking your sign-in…");
    game.player.click("Close login terminal");
    game.http.calls.back().reply.resolve(ScriptedHttp::answer(200, R"({"stage":"signed_in","ok":true})"));
    game.player.wait(1);
    EXPECT_TRUE(game.player.sees("Continue"));
    EXPECT_EQ(world, "");
}

}  // namespace
}  // namespace game
