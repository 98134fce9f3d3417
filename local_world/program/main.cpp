// brackenfold_world: the services the game talks to, for playing on one machine.
#include <csignal>
#include <cstdlib>
#include <thread>

#include "local_world/networks.h"
#include "local_world/report.h"
#include "local_world/server.h"
#include "local_world/state_lock.h"

namespace {

constexpr std::string_view usage =
    "usage: brackenfold_world [--state DIR] [--data DIR] [--web DIR] [--port N] [--delay MSEC] [--master]\n"
    "       [--friends [ADDRESS]]\n"
    "  --state  certificates, accounts and characters (default: local-world-state)\n"
    "  --data   the game's data (default: data); of several folders the first that has a file gives it\n"
    "  --web    the browser build, served as pages\n"
    "  --port   default 7443, or any free one while that is taken; 0 takes any\n"
    "  --delay  how late all answers come, to play as if from far away\n"
    "  --master everybody at this machine is a game master, and has their tools\n"
    "  --friends opens the world to others in the same network, who need the link that is printed\n";

void announce(std::string_view address) {
    fmt::print("Brackenfold's local world is ready: {}\n", address);
    std::fflush(stdout);
}

void invite(const engine::Result<std::string>& link) {
    const std::string text =
        link ? fmt::format(
                   "Friends in the same network can join you. Send them this link:\n    {}\n"
                   "Their browser doesn't know this machine, and warns once: choose Advanced, then Proceed.\n"
                   "On an iPhone: Show Details, then visit this website. If it can't connect, see README.md.\n",
                   *link)
             : fmt::format("Friends can't join you yet. {}\n", link.error());
    std::fputs(text.c_str(), stdout);
    std::fflush(stdout);
}

// The address of the world that another program runs in this folder; empty when the folder is ours.
std::string running_world(local_world::StateLock& lock) {
    std::string address;
    while (!lock.take() && (address = lock.address()).empty())
        std::this_thread::sleep_for(std::chrono::milliseconds(50));  // it has just begun
    return address;
}

}  // namespace

int main(int argc, char** argv) {
    local_world::Server::Options options;
    options.state = "local-world-state";
    options.port = 7443;
    std::chrono::milliseconds delay{0};
    std::vector<std::filesystem::path> data;
    std::optional<std::string> friends;  // the address they come to; empty: to be found
    for (int i = 1; i < argc; i += 2) {
        const std::string_view name = argv[i];
        if (name == "--master") {
            options.api.all_masters = true;
            --i;  // it has no value
            continue;
        }
        const char* value = i + 1 < argc ? argv[i + 1] : nullptr;
        if (name == "--friends") {
            friends = value && *value != '-' ? value : "";
            if (friends->empty()) --i;
            continue;
        }
        char* end = nullptr;
        const unsigned long number = value ? std::strtoul(value, &end, 10) : 0;
        if (value && name == "--state") {
            options.state = value;
        } else if (value && name == "--data") {
            data.emplace_back(value);
        } else if (value && name == "--web") {
            options.web = value;
        } else if (value && name == "--port" && *value && !*end && number <= UINT16_MAX) {
            options.port = static_cast<std::uint16_t>(number);
        } else if (value && name == "--delay" && *value && !*end && number <= 10'000) {
            delay = std::chrono::milliseconds(number);
        } else {
            fmt::print(stderr, "{}", usage);
            return 2;
        }
    }

    auto lock = local_world::StateLock::open(options.state);
    if (!lock) {
        local_world::report(lock.error());
        return 1;
    }
    if (const std::string address = running_world(*lock); !address.empty()) {
        fmt::print("This world runs already: --master counts only where it was started.\n");
        if (const std::string link = lock->link(); friends && !link.empty())
            invite(link);
        else if (friends)
            invite(engine::Error{"It was started without --friends: end it there, and this one opens to them."});
        announce(address);
        lock->wait();  // that world has ended: this one takes over, for those who still play
        options.port = static_cast<std::uint16_t>(std::atoi(address.c_str() + address.rfind(':') + 1));
    }

    // The signals that end the program are waited for here, and nowhere else.
    sigset_t ending;
    sigemptyset(&ending);
    sigaddset(&ending, SIGINT);
    sigaddset(&ending, SIGTERM);
    struct sigaction hangup {};
    sigaction(SIGHUP, nullptr, &hangup);
    if (hangup.sa_handler != SIG_IGN) sigaddset(&ending, SIGHUP);  // the terminal closes; nohup has it ignored
    pthread_sigmask(SIG_BLOCK, &ending, nullptr);
    std::signal(SIGPIPE, SIG_IGN);  // whoever reads what is printed may go first

    if (data.empty()) data.emplace_back("data");
    const engine::FolderPackage package(data);
    options.package = &package;
    options.seed = engine::Random::unseeded().next();
    options.api.send_code = [](std::string_view email, std::string_view code) {
        // fmt::print would throw where nobody reads any more.
        std::fputs(fmt::format("Verification code for {}: {}\n", email, code).c_str(), stdout);
        std::fflush(stdout);
    };
    auto server = local_world::Server::start(options);
    if (!server && options.port != 0) {
        options.port = 0;
        server = local_world::Server::start(options);
    }
    if (!server) {
        local_world::report(server.error());
        return 1;
    }
    (*server)->inside([&](const auto& workings) { workings.faults.delay = delay; });
    lock->publish((*server)->origin());
    if (friends)
        (*server)->open_to_friends({.address = [friends] { return local_world::choose_address(*friends); },
                                    .tell =
                                        [&](const auto& link) {
                                            lock->publish((*server)->origin(), link ? *link : "");
                                            invite(link);
                                        }});
    announce((*server)->origin());
    int signal = 0;
    sigwait(&ending, &signal);
    return 0;
}
