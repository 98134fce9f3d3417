#pragma once
// A player without a game: signs in, joins, walks and talks over real connections. For tests and for load.
#include <boost/asio/awaitable.hpp>
#include <boost/asio/io_context.hpp>
#include <filesystem>
#include <memory>

#include "engine/base/json.h"
#include "local_world/messages.h"
#include "local_world/player/arguments.h"
#include "local_world/player/world_message.h"

namespace local_world {

struct WorldAddress {
    std::string origin;               // "https://localhost:7443"
    std::filesystem::path authority;  // ca.pem
};

class Player {
public:
    struct Answer {
        int status = 0;
        engine::Json body;
        std::string content;  // the same as it came
        std::string cookie;   // the Set-Cookie line, empty without one
    };
    template <class T = void>
    using Task = boost::asio::awaitable<T>;

    Player(boost::asio::io_context& io, WorldAddress address);
    ~Player();
    Player(Player&&) noexcept;

    Task<Answer> ask(std::string path, engine::Json body = nullptr, std::string method = "POST");
    Task<Answer> send(std::string path, std::string body, std::string type, std::string method = "POST");

    // Up to the first message of the world; fails where the connection is refused.
    Task<> connect();
    Task<std::string> ticket();
    // From a new session to rows on the screen: query set 1 with the players, and set 4 with the party.
    Task<> enter();

    Task<WorldMessage> hear();  // the next message
    Task<> say(ByteView message);
    Task<std::uint32_t> call(std::string reducer, Bytes arguments);
    Task<WorldMessage> call_and_hear(std::string reducer, Bytes arguments);  // past all other messages, into the tables
    Task<> subscribe(std::uint32_t query_set, std::vector<std::string> tables);
    Task<std::uint32_t> walk(Point place);
    void leave();  // without a word

    std::string cookie;      // "name=value"; empty for a player who comes for the first time
    std::string invitation;  // the same, as a friend's link gives it; not needed at the world's own machine
    std::string known_by;    // the same, of a browser that has signed in before
    std::string identity, actor;
    PlayerTables tables;       // what hear() has brought
    bool keeps_tables = true;  // else only the own row: reading all of a crowd's is most of a player's work

private:
    std::string cookies() const;

    struct Connections;
    std::unique_ptr<Connections> connections_;
    WorldAddress address_;
    std::uint32_t request_ = 0, frame_ = 0;
};

}  // namespace local_world
