#pragma once
// The two services that the game talks to, on this machine: the HTTP API and the shared world, both on one secure
// port. The world and the API have one thread, so that nothing there needs a lock; the connections, whose encryption is
// most of the work, have others. Tests start as many servers as they like.
#include "local_world/api_settings.h"
#include "local_world/faults.h"
#include "local_world/friends_settings.h"
#include "local_world/races/races.h"
#include "local_world/store.h"

namespace local_world {

class Server {
public:
    struct Options {
        std::filesystem::path state;               // certificates and the database; made where it is missing
        const engine::Package* package = nullptr;  // the game's data; needed at the start only
        std::filesystem::path web;                 // the browser build, empty for none
        std::uint16_t port = 0;                    // 0: any free one
        const engine::Clock* clock = nullptr;      // null: the system's
        std::uint64_t seed = 0;                    // of the companions' ways; secrets are never seeded
        bool beats_by_itself = true;               // else only by beat()
        ApiSettings api;
    };

    // What is inside, for tests: only to be touched within inside().
    struct Workings {
        World& world;
        Store& store;
        Faults& faults;
        Races& races;
    };

    static Result<std::unique_ptr<Server>> start(Options options);
    ~Server();

    void open_to_friends(FriendsSettings settings);  // to the network, until the world ends

    const std::string& origin() const;  // "https://localhost:7443"
    const std::filesystem::path& authority() const;

    void inside(const std::function<void(const Workings&)>& body);  // on the world's thread; returns when it is done
    void beat();

private:
    class Running;  // apart, so that who starts one doesn't read the network's headers
    explicit Server(std::unique_ptr<Running> running);

    std::unique_ptr<Running> running_;
};

}  // namespace local_world
