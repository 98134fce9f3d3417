// The boot in a browser: a page around the game signs the player in and asks for entry.
#include <gmock/gmock.h>

#include "game/boot/boot.h"
#include "tests/support/headless_game.h"

namespace game {
namespace {

using engine::Json;
using engine::ScriptedHttp;
using testing::ElementsAre;

struct TestPage final : engine::Page {
    bool has(std::string_view) const override { return true; }
    Json call(std::string_view function, const Json& arguments) override {
        calls.push_back(std::string(function.substr(function.find('.') + 1)) + engine::write_json(arguments));
        return {};
    }
    Json get(std::string_view property) const override {
        return property == "BrackenfoldBoot.requestEntry" ? wish
               : property == "BrackenfoldBoot.musicOff"   ? quiet
                                                          : Json();
    }
    void set(std::string_view property, const Json& value) override {
        (property == "BrackenfoldBoot.musicOff" ? quiet : wish) = value;
    }
    void listen(std::string_view, std::function<void()>) override {}

    std::vector<std::string> calls;
    Json wish = false, quiet;
};

// A headless window inside that page.
class PageHost final : public engine::Host {
public:
    explicit PageHost(engine::Page& page) : page_(page) {}
    const engine::Screen& screen() const override { return host_->screen(); }
    std::vector<engine::HostEvent> take_events() override { return host_->take_events(); }
    void present() override { host_->present(); }
    std::string clipboard() override { return host_->clipboard(); }
    void set_clipboard(std::string text) override { host_->set_clipboard(std::move(text)); }
    bool open_link(std::string_view url) override { return host_->open_link(url); }
    engine::Page* page() override { return &page_; }
    void push(engine::HostEvent event) override { host_->push(std::move(event)); }
    engine::Result<void> set_screen(const engine::Screen& screen) override { return host_->set_screen(screen); }

private:
    engine::Page& page_;
    std::unique_ptr<engine::HeadlessHost> host_ = *engine::HeadlessHost::create();
};

struct PageTest : testing::Test {
    PageTest() {
        http.rule = [this](const engine::HttpRequest&) { return ScriptedHttp::answer(200, session); };
        application.services().stage.add_loader("scenes/starting-area",
                                                [this](engine::SceneLoad& load) -> engine::Task<> {
                                                    if (ruined)
                                                        load.finish(std::make_unique<engine::Scene>());
                                                    else
                                                        load.finish(std::make_unique<ConnectedScene>());
                                                    co_return;
                                                });
    }

    engine::ManualClock clock;
    engine::Random random{1};
    engine::Scheduler scheduler{clock};
    engine::FolderPackage package{{BAKED_DATA, "data"}};
    engine::MemoryUserFiles user_files;
    engine::ScriptedHttp http{scheduler};
    engine::ScriptedWebSockets web_sockets;
    TestPage page;
    PageHost host{page};
    engine::SilentSpeaker speaker;
    engine::Application application{{clock, random, scheduler, package, user_files, http, web_sockets, host, speaker}};
    engine::Player player{application, clock};
    bool music() {
        std::vector<float> heard;
        speaker.record_into(&heard);
        player.wait(1);
        speaker.record_into(nullptr);
        return *std::max_element(heard.begin(), heard.end()) > 0.01;
    }
    std::string session = R"({"id":"","role":"guest"})";
    bool ruined = true;  // the scene of the world
};

TEST_F(PageTest, EntersWhenThePageAsksAndTellsItEachStep) {
    engine::Services& services = application.services();
    const auto interface = *Interface::open(services);
    EntryFlow entry_flow(services, *interface, [](EntryFlow::Opening) {});
    Preferences preferences(user_files);
    Sounds sounds(services, preferences);
    engine::Tasks lasting;
    services.stage.show(std::make_unique<Boot>(
        Boot::Surroundings{services, *interface, entry_flow, sounds, lasting, "https://game.test"}));
    player.wait(8);  // there is no start screen to run out
    EXPECT_THAT(page.calls, ElementsAre("setReady[]"));
    EXPECT_EQ(player.screen_text(), "");
    EXPECT_TRUE(music());
    page.quiet = true;
    player.wait(0.1);
    EXPECT_FALSE(music());

    page.calls.clear();
    page.wish = true;
    player.wait(0.2);
    EXPECT_THAT(page.calls,
                ElementsAre(R"(stage[5.0,"Preparing your adventure…"])", R"(stage[60.0,"Preparing your session…"])",
                            R"(fail["Your session is not ready. Return to sign in and try again."])"));
    EXPECT_EQ(page.wish, false);

    session = R"({"id":"u1","role":"guest","uri":"https://world.test/","database":"the town"})";
    page.wish = true;
    player.wait(0.5);
    EXPECT_EQ(page.calls.back(), R"(fail["The world could not open. Please retry."])");
    for (const auto& line : web_sockets.lines)
        EXPECT_EQ(line->state, engine::WebSocket::State::closed) << "nobody stays in a world that isn't shown";

    page.calls.clear();
    ruined = false;
    page.wish = 1;
    player.wait(0.2);
    EXPECT_THAT(page.calls,
                ElementsAre(R"(stage[5.0,"Preparing your adventure…"])", R"(stage[60.0,"Preparing your session…"])",
                            R"(stage[68.0,"Building your starting area…"])", "gameReady[]"));

    page.calls.clear();
    page.wish = true;
    services.stage.show(
        std::make_unique<Boot>(Boot::Surroundings{services, *interface, entry_flow, sounds, lasting,
                                                  "https://game.test", *Build::choose(package, "general-chat-v1")}));
    entry_flow.cancel();
    player.wait(0.2);
    EXPECT_THAT(page.calls, ElementsAre("setReady[]", "gameReady[]")) << "an earlier build tells no steps";
    services.stage.show(nullptr);
    services.stage.end_frame();
}

}  // namespace
}  // namespace game
