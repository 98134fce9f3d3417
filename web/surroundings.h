#pragma once
// What a program in a browser page stands on, for as long as the page does.
#include <algorithm>
#include <deque>

#include "engine/app/application.h"
#include "engine/base/browser.h"
#include "engine/files/pack.h"
#include "engine/net/clients.h"
#include "engine/web/browser_files.h"
#include "engine/web/web_host.h"
#include "engine/web/web_speaker.h"

struct Surroundings {
    // `shipped` is the pack that the page has fetched: see take_package().
    explicit Surroundings(std::unique_ptr<engine::PackedPackage> shipped, engine::ThemeRef theme = {})
        : package(std::move(shipped)),
          http(engine::make_http(scheduler)),
          web_sockets(engine::make_web_sockets()),
          application({clock, random, scheduler, *package, user_files, *http, *web_sockets, host, speaker},
                      std::move(theme)) {
        host.on_act = [this] { application.take_input(); };
        tasks.start(deliver());
    }

    static engine::Result<std::unique_ptr<engine::PackedPackage>> take_package() {
        engine::Bytes pack(static_cast<std::size_t>(browser_package(nullptr)));
        browser_package(pack.data());
        return engine::PackedPackage::open(std::move(pack));
    }

    std::string server() { return host.page()->get("location.origin").get<std::string>(); }

    // Another pack of the package, tried until it comes.
    engine::Task<> fetch(std::string path) {
        for (double pause = 1; !co_await add(path, 600); pause = std::min(2 * pause, longest_pause))
            co_await scheduler.seconds(pause);
    }
    engine::Task<bool> add(std::string path, double patience) {
        engine::HttpRequest request{.url = server() + path,
                                    .headers = {{"Cache-Control", "max-age=0"}},
                                    .timeout_seconds = patience,
                                    .largest_reply = 64u << 20};
        const engine::HttpReply reply = co_await http->send(std::move(request));
        const engine::ByteView pack = engine::as_bytes(reply.body);
        co_return reply.status == 200 && package->add({pack.begin(), pack.end()});
    }

    // What is read and lies in another pack comes: one after the other, or on a slow line the world would get nothing
    // of it, and no question to the world a connection. Places and clothes come first, as nobody is seen without them;
    // how people fight and rest can wait.
    engine::Task<> deliver() {
        const auto can_wait = [](const std::string& pack) {
            return pack.ends_with("-deeds.pack") || pack.ends_with("-rests.pack");
        };
        std::deque<std::string> wanted;
        for (double pause = 1;;) {
            for (std::string& pack : package->take_orders())
                wanted.insert(can_wait(pack) ? wanted.end() : std::ranges::find_if(wanted, can_wait), std::move(pack));
            if (wanted.empty()) {
                co_await scheduler.next_frame();
                continue;
            }
            std::string pack = std::move(wanted.front());
            wanted.pop_front();
            if (co_await add("/" + pack, 120)) {
                pause = 1;
                continue;
            }
            wanted.push_back(std::move(pack));  // the others first
            co_await scheduler.seconds(pause);
            pause = std::min(2 * pause, longest_pause);
        }
    }
    static constexpr double longest_pause = 15;  // seconds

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
    engine::Tasks tasks;
};
