// The game in a browser page. The page has fetched the package; the browser calls for each frame.
#include <emscripten.h>

#include <algorithm>
#include <cstdio>

#include "engine/app/application.h"
#include "engine/files/pack.h"
#include "engine/net/clients.h"
#include "engine/web/browser.h"
#include "engine/web/browser_files.h"
#include "engine/web/web_host.h"
#include "engine/web/web_speaker.h"
#include "game/game.h"

namespace {

engine::Result<std::unique_ptr<engine::PackedPackage>> take_package() {
    engine::Bytes pack(static_cast<std::size_t>(browser_package(nullptr)));
    browser_package(pack.data());
    return engine::PackedPackage::open(std::move(pack));
}

// Everything that lives as long as the page.
struct Program {
    explicit Program(std::unique_ptr<engine::PackedPackage> shipped)
        : package(std::move(shipped)),
          http(engine::make_http(scheduler)),
          web_sockets(engine::make_web_sockets()),
          application({clock, random, scheduler, *package, user_files, *http, *web_sockets, host, speaker}),
          game(game::Game::start(application.services(), {.server = server()})) {
        if (game) tasks.start(fetch_others());
    }

    std::string server() { return host.page()->get("location.origin").get<std::string>(); }

    // How people fight, and then the clothes, weapons and mounts that nobody has at the start, come while the player
    // looks around.
    engine::Task<> fetch_others() {
        co_await fetch("/next.pack");
        co_await fetch("/rest.pack");
    }

    engine::Task<> fetch(std::string path) {
        for (double pause = 1;; pause = std::min(2 * pause, 60.0)) {
            engine::HttpRequest request{.url = server() + path,
                                        .headers = {{"Cache-Control", "max-age=0"}},
                                        .timeout_seconds = 600,
                                        .largest_reply = 64u << 20};
            const engine::HttpReply reply = co_await http->send(std::move(request));
            const engine::ByteView pack = engine::as_bytes(reply.body);
            if (reply.status == 200 && package->add({pack.begin(), pack.end()})) co_return;
            co_await scheduler.seconds(pause);
        }
    }

    engine::SystemClock clock;
    engine::Random random = engine::Random::unseeded();
    engine::Scheduler scheduler{clock};
    std::unique_ptr<engine::PackedPackage> package;
    engine::BrowserUserFiles user_files;
    std::unique_ptr<engine::Http> http;
    std::unique_ptr<engine::WebSockets> web_sockets;
    engine::WebHost host;
    engine::WebSpeaker speaker;
    engine::Application application;
    engine::Result<std::unique_ptr<game::Game>> game;
    engine::Tasks tasks;
};

// A fast display asks more often than 60 times a second.
bool is_frame_due() {
    static double due = 0;  // milliseconds
    const double now = emscripten_get_now();
    if (now < due) return false;
    due = std::max(due + 16, now);
    return true;
}

void fail(const std::string& problem) {
    std::fprintf(stderr, "%s\n", problem.c_str());
    browser_call("BrackenfoldBoot.fail", engine::write_json(engine::Json::array({problem})).c_str());
}

}  // namespace

int main() {
    auto package = take_package();
    if (!package) return fail(package.error()), 1;
    static Program program(*std::move(package));
    if (!program.game) return fail(program.game.error()), 1;
    emscripten_set_main_loop(
        [] {
            if (is_frame_due()) program.application.frame();
        },
        0, false);
}
