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
#include "tests/support/machine.h"

namespace test {

inline std::shared_ptr<engine::Font> test_font() {
    static const std::shared_ptr<engine::Font> font = [] {
        std::ifstream file("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", std::ios::binary);
        return *engine::Font::load(engine::Bytes(std::istreambuf_iterator<char>(file), {}));
    }();
    return font;
}

// The screen alone, for a test that has a machine already.
struct HeadlessScreen {
    explicit HeadlessScreen(Machine& around, const engine::Screen& screen = {}, engine::ThemeRef theme = {})
        : host(*engine::HeadlessHost::create(screen)),
          application({around.clock, around.random, around.scheduler, around.package, around.user_files, around.http,
                       around.sockets, *host, around.speaker},
                      theme ? theme : std::make_shared<const engine::Theme>(engine::plain_theme(test_font()))),
          player(application, around.clock) {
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

    std::unique_ptr<engine::HeadlessHost> host;
    engine::Application application;
    engine::Player player;
};

struct HeadlessGame : Machine, HeadlessScreen {
    explicit HeadlessGame(const engine::Screen& screen = {}, engine::ThemeRef theme = {})
        : HeadlessScreen(*this, screen, std::move(theme)) {}
};

}  // namespace test
