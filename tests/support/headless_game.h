#pragma once
// A game in a test: no window, no network, and time moves only when the player waits.
//     HeadlessGame game;
//     game.show<Inn>(game.services());
//     game.player.click("Rest"); game.player.wait(2);
//     EXPECT_TRUE(game.player.sees("You feel rested"));
//     game.player.picture("inn.png");
#include <gtest/gtest.h>

#include <fstream>

#include "engine/app/player.h"
#include "engine/host/headless_host.h"
#include "engine/net/scripted.h"

namespace test {

inline engine::FontRef test_font() {
    static const engine::FontRef font = [] {
        std::ifstream file("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", std::ios::binary);
        return *engine::Font::load(engine::Bytes(std::istreambuf_iterator<char>(file), {}));
    }();
    return font;
}

struct HeadlessGame {
    explicit HeadlessGame(const engine::Screen& screen = {}, engine::ThemeRef theme = {})
        : host(*engine::HeadlessHost::create(screen)),
          application({clock, random, scheduler, package, user_files, http, web_sockets, *host},
                      theme ? theme : std::make_shared<const engine::Theme>(engine::plain_theme(test_font()))),
          player(application, clock) {
        player.complain = [](const std::string& problem) { ADD_FAILURE() << problem; };
    }

    engine::Services& services() { return application.services(); }
    template <class Scene, class... Args>
    Scene& show(Args&&... args) {
        auto scene = std::make_unique<Scene>(std::forward<Args>(args)...);
        Scene& shown = *scene;
        services().stage.show(std::move(scene));
        player.frame();
        return shown;
    }

    engine::ManualClock clock;
    engine::Random random{1};
    engine::Scheduler scheduler{clock};
    engine::FolderPackage package{{BAKED_DATA, "data"}};
    engine::MemoryUserFiles user_files;
    engine::ScriptedHttp http{scheduler};
    engine::ScriptedWebSockets web_sockets;
    std::unique_ptr<engine::HeadlessHost> host;
    engine::Application application;
    engine::Player player;
};

}  // namespace test
