#pragma once
// The two services that the game talks to, on this machine: the HTTP API and the shared world, both on one secure
// port. The world and the API have one thread, so that nothing there needs a lock; the connections, whose encryption is
// most of the work, have others. Tests start as many servers as they like.
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>
#include <thread>

#include "local_world/api.h"
#include "local_world/certificates.h"
#include "local_world/faults.h"
#include "local_world/master_pages.h"
#include "local_world/onward_clock.h"
#include "local_world/price_chart.h"
#include "local_world/races/races.h"
#include "local_world/radio.h"
#include "local_world/rules/rules.h"
#include "local_world/socket_line.h"
#include "local_world/song_uploads.h"
#include "local_world/static_files.h"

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
        Api::Settings api;
    };

    // What is inside, for tests: only to be touched within inside().
    struct Workings {
        World& world;
        Api& api;
        Store& store;
        Faults& faults;
        Races& races;
    };

    static Result<std::unique_ptr<Server>> start(Options options);
    ~Server();

    const std::string& origin() const { return origin_; }  // "https://localhost:7443"
    const std::filesystem::path& authority() const { return certificates_.authority; }

    void inside(const std::function<void(const Workings&)>& body);  // on the world's thread; returns when it is done
    void beat();

private:
    using HttpRequest = boost::beast::http::request<boost::beast::http::string_body>;
    using HttpReply = boost::beast::http::response<boost::beast::http::string_body>;

    Server(Options options, Store store, Newcomers newcomers, Rules::Data rules, Music music, PriceChart prices,
           Radio::Data radio, Certificates certificates);

    Result<void> listen(std::uint16_t port);
    boost::asio::awaitable<void> accept();
    boost::asio::awaitable<void> keep_beating();
    boost::asio::awaitable<void> serve(boost::asio::ip::tcp::socket socket);
    boost::asio::awaitable<HttpReply> answer(const HttpRequest& request);
    boost::asio::awaitable<HttpReply> answer_api(const HttpRequest& request);
    std::optional<StaticFile> find_file(const HttpRequest& request) const;
    bool may_speak(const HttpRequest& request) const;
    struct Talk {  // what somebody has asked for a socket for
        SocketLine::Manner manner;
        SocketLine::Meet meet;
    };
    std::optional<Talk> find_talk(const HttpRequest& request);

    // The network goes before the world that it serves: members are destroyed from the last to the first.
    engine::SystemClock system_clock_;
    OnwardClock clock_;
    Store store_;
    Tickets tickets_;
    World world_;
    Requests requests_;
    Rules rules_;
    Music music_;
    PriceChart prices_;
    Radio radio_;
    Faults faults_;
    Certificates certificates_;
    const MasterPages master_pages_;
    std::optional<StaticFiles> web_;
    std::string origin_, numeric_origin_;

    boost::asio::io_context io_{1};  // the world's thread
    boost::asio::executor_work_guard<boost::asio::io_context::executor_type> running_{io_.get_executor()};
    Api api_;
    SongUploads uploads_;
    boost::asio::ssl::context tls_{boost::asio::ssl::context::tls_server};
    boost::asio::ip::tcp::acceptor acceptor_{io_};
    boost::asio::steady_timer beats_{io_};
    boost::asio::thread_pool connection_threads_;
    SocketLine::Post post_{connection_threads_.get_executor()};
    std::multiset<int> sockets_;  // of all connections; a number may be taken again before its last user has gone
    bool stopping_ = false;
    std::thread thread_;
};

}  // namespace local_world
