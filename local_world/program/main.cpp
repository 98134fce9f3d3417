// brackenfold_world: the services the game talks to, for playing on one machine.
#include <csignal>
#include <cstdlib>

#include "local_world/report.h"
#include "local_world/server.h"

namespace {

constexpr std::string_view usage =
    "usage: brackenfold_world [--state DIR] [--data DIR] [--web DIR] [--port N]\n"
    "  --state  certificates, accounts and characters (default: local-world-state)\n"
    "  --data   the game's data (default: data)\n"
    "  --web    the browser build, served as pages\n"
    "  --port   default 7443; 0 takes any free one\n";

}  // namespace

int main(int argc, char** argv) {
    local_world::Server::Options options;
    options.state = "local-world-state";
    options.port = 7443;
    std::filesystem::path data = "data";
    for (int i = 1; i < argc; i += 2) {
        const std::string_view name = argv[i];
        const char* value = i + 1 < argc ? argv[i + 1] : nullptr;
        char* end = nullptr;
        const unsigned long port = value ? std::strtoul(value, &end, 10) : 0;
        if (value && name == "--state") {
            options.state = value;
        } else if (value && name == "--data") {
            data = value;
        } else if (value && name == "--web") {
            options.web = value;
        } else if (value && name == "--port" && *value && !*end && port <= UINT16_MAX) {
            options.port = static_cast<std::uint16_t>(port);
        } else {
            fmt::print(stderr, "{}", usage);
            return 2;
        }
    }

    // The signals that end the program are waited for here, and nowhere else.
    sigset_t ending;
    sigemptyset(&ending);
    sigaddset(&ending, SIGINT);
    sigaddset(&ending, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ending, nullptr);

    const engine::FolderPackage package({data});
    options.package = &package;
    options.seed = engine::Random::unseeded().next();
    options.api.send_code = [](std::string_view email, std::string_view code) {
        fmt::print("Verification code for {}: {}\n", email, code);
        std::fflush(stdout);
    };
    const auto server = local_world::Server::start(std::move(options));
    if (!server) {
        local_world::report(server.error());
        return 1;
    }
    fmt::print("Brackenfold's local world is ready: {}\n", (*server)->origin());
    std::fflush(stdout);
    int signal = 0;
    sigwait(&ending, &signal);
    return 0;
}
