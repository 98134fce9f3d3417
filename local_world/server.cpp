/*
 * Serves a world over HTTP and WebSockets. One thread runs io_, where the world, its rules and the
 * bookkeeping of the connections live; four others run the connections, which hand their work over
 * to io_ and wait for it. accept() gives each connection to serve(), which checks who calls, how
 * much they send and where from, before it chooses a socket, the API or a file. start() loads what
 * is needed before it listens, and the destructor takes things down in the opposite direction:
 * doors, connections, then the world's thread.
 */
#include "local_world/server.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif
#include <sys/socket.h>
#include <sys/stat.h>

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/strand.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/detect_ssl.hpp>
#include <boost/beast/http.hpp>
#include <future>
#include <thread>

#include "engine/base/digest.h"
#include "local_world/api.h"
#include "local_world/certificates.h"
#include "local_world/friends.h"
#include "local_world/master_pages.h"
#include "local_world/onward_clock.h"
#include "local_world/price_chart.h"
#include "local_world/radio.h"
#include "local_world/report.h"
#include "local_world/rules/rules.h"
#include "local_world/socket_line.h"
#include "local_world/song_uploads.h"
#include "local_world/static_files.h"

namespace local_world {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;
using HttpReply = http::response<http::string_body>;

namespace {

constexpr std::chrono::milliseconds beat_time(beat_msec);
constexpr std::chrono::milliseconds accept_pause(100);
constexpr std::chrono::seconds handshake_time(10), quiet_time(60), between_looks(5);
constexpr std::size_t connection_threads = 4;
constexpr std::uint32_t longest_header = 16 * 1024;
// Browsers keep a cookie with the prefix __Host- only if it is Secure, has the path / and names no
// domain. cookie() has to go on writing it that way.
constexpr std::string_view cookie_name = "__Host-mirevane_session", known_name = "__Host-brackenfold_signed_in";
constexpr std::string_view subprotocol = "v2.bsatn.spacetimedb";

std::string session_token(const HttpRequest& request) { return cookie_of(request, cookie_name); }

// What the header alone tells about a call. serve() has it admitted in this form before a long
// body is read, and read_and_answer() fills in `body` or `raw` afterwards.
ApiRequest without_body(const HttpRequest& request, bool at_home) {
    return {.method = std::string(view(request.method_string())),
            .path = std::string(path_of(request)),
            .origin = "https://" + std::string(view(request[http::field::host])),
            .token = session_token(request),
            .known_by = cookie_of(request, known_name),
            .at_home = at_home,
            .body = {},
            .raw = {}};
}

// An empty value gets a Max-Age of 0, which makes the browser drop the cookie. Otherwise
// milliseconds become seconds: 90'000 turns into 90.
std::string cookie(std::string_view name, std::string_view value, std::int64_t life_msec) {
    return fmt::format("{}={}; Path=/; Secure; HttpOnly; SameSite=Strict; Max-Age={}", name, value,
                       value.empty() ? 0 : life_msec / 1000);
}

template <class Body>
http::response<Body> reply_with(const HttpRequest& request, http::status status, typename Body::value_type body,
                                std::string_view type) {
    http::response<Body> reply(status, request.version());
    reply.set(http::field::content_type, beast::string_view(type.data(), type.size()));
    reply.set("X-Content-Type-Options", "nosniff");
    reply.set("Referrer-Policy", "no-referrer");
    reply.keep_alive(request.keep_alive());
    reply.body() = std::move(body);
    // Works out Content-Length from the body, so the body has to be in place by now.
    reply.prepare_payload();
    return reply;
}

HttpReply plain_reply(const HttpRequest& request, http::status status, std::string body, std::string_view type) {
    return reply_with<http::string_body>(request, status, std::move(body), type);
}

HttpReply not_found(const HttpRequest& request) {
    return plain_reply(request, http::status::not_found, "Not found\n", "text/plain");
}

HttpReply json_reply(const HttpRequest& request, int status, const engine::Json& body) {
    HttpReply reply =
        plain_reply(request, static_cast<http::status>(status), engine::write_json(body), "application/json");
    reply.set(http::field::cache_control, "no-store");
    return reply;
}

HttpReply wrong_origin(const HttpRequest& request) { return json_reply(request, 403, {{"error", "Wrong origin"}}); }

// For whoever isn't a known friend yet. The word goes from the address into a cookie, so that nobody sees it there.
HttpReply answer_at(const Door& door, Door::Caller caller, const HttpRequest& request) {
    const auto answer = [&](http::status status, std::string body, std::string_view type) {
        HttpReply reply = plain_reply(request, status, std::move(body), type);
        reply.set(http::field::cache_control, "no-store");
        // serve() leaves its loop after this answer, and the header has to announce that.
        reply.keep_alive(false);
        return reply;
    };
    if (caller == Door::Caller::stranger) return answer(http::status::forbidden, "Ask for the link\n", "text/plain");
    if (caller == Door::Caller::installing)
        return answer(http::status::ok, door.authority(), "application/x-x509-ca-cert");
    // Strangers and those who install are dealt with above, and serve() doesn't call this for the
    // welcome. Whoever is left gets the door's cookie and comes back to / with it.
    HttpReply reply = answer(http::status::see_other, "", "text/plain");
    reply.set(http::field::location, "/");
    reply.set(http::field::set_cookie, door.cookie());
    return reply;
}

// Piece by piece: whoever reads slowly has time for each, and whoever stops is let go. True if the connection goes on.
template <class Body>
asio::awaitable<bool> send(Stream& stream, http::response<Body> reply, bool head_only = false) {
    // The serializer only refers to the reply. As the reply is taken by value, it lives in this
    // coroutine until the last piece is out.
    http::response_serializer<Body> pieces(reply);
    // For HEAD the serializer stops after the header, which still gives the length of the body
    // that isn't sent.
    pieces.split(head_only);
    while (!(head_only ? pieces.is_header_done() : pieces.is_done())) {
        // Set anew for each piece, so a long file may take longer than quiet_time as a whole. A
        // piece that doesn't get away in time ends the connection with an exception.
        beast::get_lowest_layer(stream).expires_after(quiet_time);
        co_await http::async_write_some(stream, pieces, asio::use_awaitable);
    }
    co_return reply.keep_alive();
}

// Whoever is refused while they still send would see the connection break, and not the answer.
asio::awaitable<void> hear_out(Stream& stream, std::uint64_t bytes) {
    std::array<char, 4096> forgotten;
    // One deadline for all that is still to come, not one for each read as in send().
    beast::get_lowest_layer(stream).expires_after(handshake_time);
    // No more is taken off than is still expected, so the count ends at 0 and can't wrap around.
    while (bytes > 0)
        bytes -= std::min<std::uint64_t>(bytes,
                                         co_await stream.async_read_some(asio::buffer(forgotten), asio::use_awaitable));
}

// A page may run its own scripts and speak to its own origin, and nobody may frame it.
void describe_page(http::response_header<>& head, const StaticFile& file, const std::string& sockets) {
    head.set(http::field::cache_control, "no-cache");  // kept, but asked about each time
    head.set(http::field::etag, file.tag);
    if (file.kept) head.erase(http::field::content_length);  // it would be taken for that of the kept file
    // Packed and plain content share one address, so a cache has to tell them apart by what the
    // browser accepts.
    head.set(http::field::vary, "Accept-Encoding");
    if (file.packed) head.set(http::field::content_encoding, "br");
    // The address for sockets is spelled out because not every browser counts ws and wss as
    // 'self'.
    head.set("Content-Security-Policy",
             fmt::format("default-src 'self'; script-src 'self' 'wasm-unsafe-eval'; style-src 'self' 'unsafe-inline'; "
                         "img-src 'self' data: blob:; connect-src 'self' {}; base-uri 'none'; form-action 'self'; "
                         "frame-ancestors 'none'",
                         sockets));
    head.set("Cross-Origin-Opener-Policy", "same-origin");
    head.set("Cross-Origin-Resource-Policy", "same-origin");
}

// Answers from one of three sources: nothing but a header if the browser's copy still holds,
// memory if the file has no path, and the disk otherwise.
asio::awaitable<bool> send_file(Stream& stream, const HttpRequest& request, const StaticFile& file) {
    const bool head_only = request.method() == http::verb::head;
    if (!head_only && request.method() != http::verb::get)
        co_return co_await send(stream, plain_reply(request, http::status::method_not_allowed, "", "text/plain"));
    const auto send_with = [&](auto reply) {
        // Songs come from find_file() without a tag, and so go out without the headers of a page.
        if (!file.tag.empty())
            describe_page(reply, file,
                          fmt::format("{}://{}", stream.plain ? "ws" : "wss", view(request[http::field::host])));
        return send(stream, std::move(reply), head_only);
    };
    if (file.kept) co_return co_await send_with(plain_reply(request, http::status::not_modified, "", file.type));
    if (file.path.empty()) {
        // The body only points to the content, whose owner has to keep it until the sending is
        // over.
        const beast::span<const char> shared(file.content.data(), file.content.size());
        co_return co_await send_with(
            reply_with<http::span_body<const char>>(request, http::status::ok, shared, file.type));
    }
    http::file_body::value_type opened;
    boost::system::error_code missing;
    // Opened before any header is written: a file that is missing can still be answered with 404.
    opened.open(file.path.c_str(), beast::file_mode::scan, missing);
    if (missing) co_return co_await send(stream, not_found(request));
    co_return co_await send_with(reply_with<http::file_body>(request, http::status::ok, std::move(opened), file.type));
}

// The one address of the world's socket, asked for in the one language it speaks.
bool asks_for_the_world(const HttpRequest& request, const std::string& database) {
    // The whole target is compared, query included, so another compression or one more parameter
    // is not the world's socket.
    return view(request.target()) == fmt::format("/v1/database/{}/subscribe?compression=None", database) &&
           any_piece(view(request[http::field::sec_websocket_protocol]), ',',
                     [](std::string_view offered) { return offered == subprotocol; });
}

}  // namespace

// Holds all that runs behind a Server. What changes while it runs belongs to the thread of io_,
// and others get there through inside(), post, run_on or co_spawn. Among the few things called
// straight from the connection threads are find_file() and requests_.find_below(), so what those
// read must not change without care for other threads.
class Server::Running {
public:
    struct Documents {  // read before anything starts
        Newcomers newcomers;
        Rules::Data rules;
        Music music;
        PriceChart prices;
        Radio::Data radio;
    };

    Running(Options options, Documents read, Store store, Certificates certificates);
    ~Running();

    Result<void> listen(std::uint16_t port);
    void inside(const std::function<void(const Workings&)>& body);
    void open_to_friends(FriendsSettings settings);
    const std::string& origin() const { return door_->origin(); }
    const std::filesystem::path& authority() const { return certificates_.authority; }

private:
    asio::awaitable<void> accept(std::shared_ptr<Door> door);
    void look_for_friends();
    asio::awaitable<void> keep_open_to_friends();
    asio::awaitable<void> keep_beating();
    asio::awaitable<void> serve(asio::ip::tcp::socket socket, std::shared_ptr<Door> door);
    asio::awaitable<HttpReply> read_and_answer(const HttpRequest& request, bool at_home);
    asio::awaitable<HttpReply> answer(const HttpRequest& request, const ApiRequest& call);
    asio::awaitable<void> take_turn();
    void call_next();
    asio::awaitable<HttpReply> answer_api(const HttpRequest& request, const ApiRequest& call);
    std::optional<StaticFile> find_file(const HttpRequest& request, bool at_home) const;
    struct Talk {  // what somebody has asked for a socket for
        SocketLine::Manner manner;
        SocketLine::Meet meet;
    };
    std::optional<Talk> find_talk(const HttpRequest& request);

    // The network goes before the world that it serves: members are destroyed from the last to the first.
    engine::SystemClock system_clock_;
    // Reads system_clock_ if the options bring no clock, and so has to be declared after it.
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
    const std::filesystem::path friends_folder_;

    asio::io_context io_{1};  // the world's thread
    // Keeps io_.run() from returning while there is nothing to do, as when the world doesn't beat
    // by itself and nobody calls.
    asio::executor_work_guard<asio::io_context::executor_type> goes_on_{io_.get_executor()};
    Api api_;
    SongUploads uploads_;
    // Shared with accept() and with each connection, so that it outlasts the last of them.
    std::shared_ptr<Door> door_;  // this machine's own
    std::optional<Friends> friends_;
    asio::steady_timer beats_{io_}, looks_{io_};
    // A deque, because take_turn() holds on to a reference to its timer: adding at the back and
    // removing at the front leaves the other timers where they are.
    std::deque<asio::steady_timer> turns_;  // of requests that wait for theirs
    asio::thread_pool connection_threads_;
    SocketLine::Post post_{connection_threads_.get_executor()};
    std::multiset<int> sockets_;  // of all connections; a number may be taken again before its last user has gone
    // Set and read on the thread of io_ only, and so without a lock.
    bool stopping_ = false;
    std::thread thread_;
};

// Loads whatever can fail first, and returns the first error before a port is taken or a thread
// runs.
Result<std::unique_ptr<Server>> Server::start(Options options) {
    std::error_code error;
    std::filesystem::create_directories(options.state, error);
    // For the owner alone: the folder holds the database and the certificates. chmod also covers a
    // folder that was there before.
    if (error || chmod(options.state.c_str(), S_IRWXU) != 0)
        return Error{fmt::format("{}: this folder can't be used", options.state.string())};
    const engine::SystemClock system_clock;
    const engine::Clock& clock = options.clock ? *options.clock : system_clock;
    auto newcomers = Newcomers::load(*options.package);
    if (!newcomers) return Error{newcomers.error()};
    auto rules = Rules::load(*options.package);
    if (!rules) return Error{rules.error()};
    auto prices = PriceChart::load(*options.package);
    if (!prices) return Error{prices.error()};
    auto radio = Radio::Data::load(*options.package);
    if (!radio) return Error{radio.error()};
    // By the system's clock even if the options bring another one, since browsers check
    // certificates by the real time.
    auto certificates = prepare_certificates(options.state, system_clock.unix_msec());
    if (!certificates) return Error{certificates.error()};
    auto store = Store::open(options.state / "world.sqlite", clock.unix_msec());
    if (!store) return Error{store.error()};
    const auto changed_music = store->document("music");
    if (!changed_music) return Error{changed_music.error()};
    const auto mixed_radio = store->document("radio");
    if (!mixed_radio) return Error{mixed_radio.error()};
    // What the radio stored through its callback in an earlier run takes effect again; the music
    // gets its own changes back in the same way below.
    radio->mixed = *mixed_radio;
    const auto places = game::Places::load(*options.package);
    if (!places) return Error{places.error()};
    auto music = Music::load(*options.package, *places, *changed_music);
    if (!music) return Error{music.error()};

    // Read now, since the options are moved away in the next statement.
    const std::uint16_t port = options.port;
    auto running =
        std::make_unique<Running>(std::move(options),
                                  Running::Documents{std::move(*newcomers), std::move(*rules), std::move(*music),
                                                     std::move(*prices), std::move(*radio)},
                                  std::move(*store), std::move(*certificates));
    if (const Result<void> listening = running->listen(port); !listening) return Error{listening.error()};
    return std::unique_ptr<Server>(new Server(std::move(running)));
}

Server::Server(std::unique_ptr<Running> running) : running_(std::move(running)) {}
// Defined here because the unique_ptr can only destroy a Running where the class is complete.
Server::~Server() = default;

void Server::open_to_friends(FriendsSettings settings) { running_->open_to_friends(std::move(settings)); }
const std::string& Server::origin() const { return running_->origin(); }
const std::filesystem::path& Server::authority() const { return running_->authority(); }
void Server::inside(const std::function<void(const Workings&)>& body) { running_->inside(body); }

// One beat by hand, over when this returns.
void Server::beat() {
    inside([](const Workings& workings) { workings.world.beat(); });
}

// Connects the parts and adds two routes for the music. Nothing runs yet: what is spawned on io_
// waits until listen() starts the thread. The rules draw from the seed and the API from the seed +
// 1, so that the two don't follow the same sequence.
Server::Running::Running(Options options, Documents read, Store store, Certificates certificates)
    : clock_(options.clock ? *options.clock : system_clock_),
      store_(std::move(store)),
      world_(clock_),
      rules_(world_, store_, tickets_, requests_, std::move(read.rules), engine::Random(options.seed)),
      music_(std::move(read.music)),
      prices_(std::move(read.prices)),
      radio_(world_, requests_, music_, std::move(read.radio),
             [this](const engine::Json& mixed) { return store_.put_document("radio", mixed); }),
      certificates_(std::move(certificates)),
      master_pages_(*options.package),
      friends_folder_(options.state / "friends"),
      api_(std::move(options.api), options.clock ? *options.clock : system_clock_,
           {world_, store_, tickets_, requests_}, std::move(read.newcomers), engine::Random(options.seed + 1)),
      uploads_(world_, requests_, music_, options.state / "songs", io_),
      connection_threads_(connection_threads) {
#ifdef __GLIBC__
    // What one beat tells is written, and freed, before the next. Handed back to the system, every page faults again.
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
#endif
    requests_.on("/api/map-playlist", [this](const Account& account, const engine::Json& body) {
        rules_.hear(account.id, engine::text_or(body, "mapId"));
        return music_.playlist(body, rules_.fought_near(account.id));
    });
    requests_.for_masters("/api/playlists",
                          [this](const Account&, const engine::Json& body) { return music_.edit(body); });
    // Stored under the name that start() reads, so changes to the music outlive a restart.
    music_.keep_changes([this](const engine::Json& changes) { return store_.put_document("music", changes); });
    if (!options.web.empty()) web_.emplace(options.web);
    // An exception thrown on from here leaves io_.run() and then the function of thread_, where
    // nothing catches it: the whole process ends.
    const auto ended = [](const std::exception_ptr& fault) {
        if (fault) std::rethrow_exception(fault);  // rather no world than one that stands still
    };
    if (options.beats_by_itself) asio::co_spawn(io_, keep_beating(), ended);
}

// Takes callers on the loopback address only; friends come in by a door from look_for_friends().
// The thread starts last, when the first accept() is already queued.
Result<void> Server::Running::listen(std::uint16_t port) {
    auto door = Door::open(io_, {asio::ip::address_v4::loopback(), port}, certificates_);
    if (!door) return Error{door.error()};
    door_ = std::move(*door);
    asio::co_spawn(io_, accept(door_), asio::detached);
    thread_ = std::thread([this] { io_.run(); });
    return {};
}

// Goes in three steps: on io_ it closes the doors, cancels the timers and cuts the connections;
// then it waits for the connection threads, whose last calls io_ still carries out; then it lets
// io_ run dry.
Server::Running::~Running() {
    // When listen() has failed, no thread runs io_, and inside() would wait forever.
    if (!thread_.joinable()) return;
    inside([this](const Workings&) {
        rules_.save();
        door_->acceptor.close();
        if (friends_) friends_->close();
        // The loops whose timers are cancelled below resume after this function and find the flag
        // set. Without it they would set their timers again and go on.
        stopping_ = true;
        beats_.cancel();
        looks_.cancel();
        // This makes pending reads and writes end but doesn't close the sockets, which still
        // belong to their connections.
        for (const int socket : sockets_) ::shutdown(socket, SHUT_RDWR);
    });
    connection_threads_.join();  // each takes leave of the world, which goes on until then
    // Now io_.run() returns once its queue is empty; with the guard still in place the join would
    // never end.
    goes_on_.reset();
    thread_.join();
}

// Runs `body` on the world's thread and waits for it, which is why `body` can be captured by
// reference. Called from that thread itself it would wait for itself forever. An exception out of
// `body` isn't passed to the caller but leaves io_.run().
void Server::Running::inside(const std::function<void(const Workings&)>& body) {
    std::promise<void> done;
    asio::post(io_, [&] {
        body({world_, store_, faults_, rules_.races()});
        done.set_value();
    });
    done.get_future().wait();
}

// The next beat is counted from when the last one was due, so the time that beats take doesn't add
// up. If they were 50 ms apart, one due at 1000 and done at 1020 would be followed by one at 1050;
// done at 1200, by one at once, and the count would go on from there.
asio::awaitable<void> Server::Running::keep_beating() {
    beats_.expires_after(beat_time);
    while (!stopping_) {
        boost::system::error_code cancelled;
        co_await beats_.async_wait(asio::redirect_error(asio::use_awaitable, cancelled));
        world_.beat();
        // A late beat isn't caught up with.
        beats_.expires_at(std::max(beats_.expiry() + beat_time, std::chrono::steady_clock::now()));
    }
}

// The first look is over when this returns, and the others follow every five seconds. friends_ has
// to be filled before look_for_friends(), which uses it unchecked.
void Server::Running::open_to_friends(FriendsSettings settings) {
    inside([&](const Workings&) {
        friends_.emplace(friends_folder_, std::move(settings));
        look_for_friends();
        asio::co_spawn(io_, keep_open_to_friends(), asio::detached);
    });
}

void Server::Running::look_for_friends() {
    // Each door that comes back gets an accept() of its own, which runs until the acceptor of that
    // door is closed.
    if (std::shared_ptr<Door> door = friends_->look(io_, system_clock_.unix_msec()))
        asio::co_spawn(io_, accept(std::move(door)), asio::detached);
}

asio::awaitable<void> Server::Running::keep_open_to_friends() {
    while (!stopping_) {
        looks_.expires_after(between_looks);
        boost::system::error_code cancelled;
        co_await looks_.async_wait(asio::redirect_error(asio::use_awaitable, cancelled));
        // The wait may have ended because the server stops. friends_ is closed by then, and no new
        // door may open.
        if (!stopping_) look_for_friends();
    }
}

// Runs on io_ for as long as the door is open, and starts a serve() for each caller it lets in.
asio::awaitable<void> Server::Running::accept(std::shared_ptr<Door> door) {
    while (door->acceptor.is_open()) {
        boost::system::error_code error;
        // A strand for each connection: its steps may change threads but never overlap, so serve()
        // needs no lock for its stream.
        const asio::any_io_executor strand = asio::make_strand(connection_threads_);
        tcp::socket socket =
            co_await door->acceptor.async_accept(strand, asio::redirect_error(asio::use_awaitable, error));
        // An accept that fails at once would otherwise be tried again without end and keep the
        // world's thread busy.
        if (error && door->acceptor.is_open()) {  // out of files, most likely: some will be closed soon
            asio::steady_timer pause(io_, accept_pause);
            co_await pause.async_wait(asio::use_awaitable);
        }
        // A caller who is turned away here is cut off without an answer, as the socket closes at
        // the end of its scope.
        if (error || stopping_ || !door->has_room()) continue;
        const int number = socket.native_handle();
        sockets_.insert(number);
        // Counted as silent until serve() has had a first request from somebody who is welcome.
        door->silent.push_back(number);
        ++door->connections;
        // Bound to io_, where these lists live, although serve() ends on a connection thread. The
        // exception is dropped on purpose: a timeout or a broken connection is the end of this
        // connection only.
        const auto ended = [this, number, door](const std::exception_ptr&) {
            // By iterator, which removes a single entry. By value, a newer connection with the
            // same number would go too.
            sockets_.erase(sockets_.find(number));
            std::erase(door->silent, number);
            --door->connections;
        };
        asio::co_spawn(strand, serve(std::move(socket), door), asio::bind_executor(io_, ended));
    }
}

asio::awaitable<void> Server::Running::serve(tcp::socket socket, std::shared_ptr<Door> door) {
    // Small messages leave at once instead of waiting to be sent together with later ones.
    socket.set_option(tcp::no_delay(true));
    Stream stream(std::move(socket), door->tls);
    beast::get_lowest_layer(stream).expires_after(handshake_time);
    beast::flat_buffer buffer;
    // Only looks at the first bytes, which stay in the buffer for the handshake or for the first
    // request.
    stream.plain = !co_await beast::async_detect_ssl(stream.next_layer(), buffer, asio::use_awaitable);
    if (stream.plain && !door->at_home()) co_return;
    if (!stream.plain) {
        const auto greeting = buffer.data();
        // The handshake starts with the bytes that are already here and tells how many it used.
        // What is left over must stay in the buffer for the reads that follow.
        buffer.consume(co_await stream.async_handshake(asio::ssl::stream_base::server, greeting, asio::use_awaitable));
    }

    const int number = beast::get_lowest_layer(stream).socket().native_handle();
    bool silent = true;
    for (bool more = true; more;) {
        http::request_parser<http::string_body> parser;
        parser.header_limit(longest_header);
        // Beast compares Content-Length with the limit as soon as the header is complete. With a
        // lower limit the read would fail here, and admit() could give no answer.
        parser.body_limit(UINT64_MAX);  // until it's known who sends it
        beast::get_lowest_layer(stream).expires_after(quiet_time);
        co_await http::async_read_header(stream, buffer, parser, asio::use_awaitable);
        if (const Door::Caller caller = door->recognise(parser.get()); caller != Door::Caller::welcome) {
            co_await send(stream, answer_at(*door, caller, parser.get()));
            break;
        }
        // Only once for each connection, on the first request of somebody welcome, and posted
        // because the list belongs to io_.
        if (std::exchange(silent, false)) asio::post(io_, [door, number] { std::erase(door->silent, number); });
        // A chunked body doesn't give its length and counts as a usual one; with neither a length
        // nor chunks there is no body.
        const std::uint64_t bytes = parser.content_length().value_or(parser.chunked() ? Api::usual_body : 0);
        if (bytes > Api::unasked_body) {
            ApiReply reply;
            const ApiRequest head = without_body(parser.get(), door->at_home());
            // Asked on io_, where the API lives, and before the body is read, so that nobody sends
            // a long one in vain.
            co_await run_on(io_, [&] { reply = api_.admit(head, bytes); });
            if (reply.status != 200) {
                HttpReply refused = json_reply(parser.get(), reply.status, reply.body);
                refused.keep_alive(false);
                co_await send(stream, std::move(refused));
                // Part of the body may have come along with the header. With 10'000 bytes
                // announced and 3'000 in the buffer, 7'000 are still to be heard out.
                co_await hear_out(stream, bytes - std::min<std::uint64_t>(bytes, buffer.size()));
                break;
            }
        }
        // From here on the body can't outgrow what was admitted, which matters for chunks, whose
        // sum is only known at the end.
        parser.body_limit(std::max(bytes, Api::unasked_body));
        co_await http::async_read(stream, buffer, parser, asio::use_awaitable);
        const HttpRequest request = parser.release();
        // An upgrade for which find_talk() knows no socket isn't refused here, but goes on to be
        // answered like any other request.
        if (beast::websocket::is_upgrade(request) && door->may_speak(request, !stream.plain)) {
            std::optional<Talk> talk;
            co_await run_on(io_, [&] { talk = find_talk(request); });
            if (talk) {
                // The stream now belongs to the line, so the loop can't go on after it and the
                // function ends here.
                const auto line = std::make_shared<SocketLine>(std::move(stream), io_, post_, faults_);
                co_await line->serve(request, talk->manner, talk->meet);
                co_return;
            }
        }
        if (!door->may_speak(request, !stream.plain)) {
            more = co_await send(stream, wrong_origin(request));
        } else if (path_of(request).starts_with("/api/")) {
            HttpReply reply = co_await read_and_answer(request, door->at_home());
            more = co_await send(stream, std::move(reply));
        } else if (const std::optional<StaticFile> file = find_file(request, door->at_home())) {
            more = co_await send_file(stream, request, *file);
        } else {
            more = co_await send(stream, not_found(request));
        }
    }
    // Saying goodbye in TLS takes an answer from the other side, who gets ten seconds for it.
    beast::get_lowest_layer(stream).expires_after(handshake_time);
    if (!stream.plain) co_await stream.async_shutdown(asio::use_awaitable);
}

// The world is for everyone, who then joins it with a ticket. A match is for those who were put into it.
std::optional<Server::Running::Talk> Server::Running::find_talk(const HttpRequest& request) {
    // Normally the answer names the subprotocol that was asked for, but faults_ can put another in
    // its place.
    if (asks_for_the_world(request, api_.settings().database))
        return Talk{{.subprotocol = faults_.subprotocol.empty() ? std::string(subprotocol) : faults_.subprotocol},
                    [this](Line& line) { return world_.meet(line); }};
    constexpr std::string_view before = "/api/minigames/match/", behind = "/socket";
    const std::string_view path = path_of(request);
    if (!path.starts_with(before) || !path.ends_with(behind)) return std::nullopt;
    // The two slashes can be one and the same: /api/minigames/match/socket has 27 characters, and
    // both ends together have 28. The minimum makes the length 0 then, instead of letting it wrap
    // around.
    const std::string match(
        path.substr(before.size(), path.size() - std::min(path.size(), before.size() + behind.size())));
    const Result<std::int64_t> account = api_.account_of(session_token(request));
    if (!account || !rules_.races().invited(*account, match)) return std::nullopt;
    // Number and match are copied into the function, which is called after this one has returned.
    return Talk{{.text = true, .longest_message = 1024, .most_waiting = 1},
                [this, match, id = *account](Line& line) { return rules_.races().meet(id, match, line); }};
}

// On the thread of the connection, which also forgets what was read: the world waits for no long text.
asio::awaitable<HttpReply> Server::Running::read_and_answer(const HttpRequest& request, bool at_home) {
    // A page of another site can neither set this header's value nor leave it out.
    if (request.method() != http::verb::get && request.find(http::field::origin) == request.end())
        co_return wrong_origin(request);
    ApiRequest call = without_body(request, at_home);
    // Paths that find_below() knows get the bytes as they came; for the others a body has to be
    // JSON, or the call ends here with 400.
    if (requests_.find_below(call.path)) {
        call.raw = request.body();
    } else if (!request.body().empty()) {
        auto body = engine::parse_json(request.body());
        if (!body) co_return json_reply(request, 400, {{"error", "Malformed request"}});
        call.body = std::move(*body);
    }
    // Both go over as references. They stay valid because this coroutine, and serve() above it,
    // wait until the answer is there.
    co_return co_await asio::co_spawn(io_, answer(request, call), asio::use_awaitable);
}

// One request after the other, and whatever else there is to do in between: however many ask, the world goes on.
asio::awaitable<void> Server::Running::take_turn() {
    // A call_next() is under way exactly while turns_ isn't empty, so only the first in the queue
    // has to start one.
    if (turns_.empty()) asio::post(io_, [this] { call_next(); });
    // Never runs out by itself: call_next() destroys it, which cancels the wait and so resumes the
    // request. After that the reference must not be used.
    asio::steady_timer& turn = turns_.emplace_back(io_, asio::steady_timer::time_point::max());
    boost::system::error_code called;
    co_await turn.async_wait(asio::redirect_error(asio::use_awaitable, called));
}

// Calls one request and posts itself for the next. With three waiting, it passes three times
// through the queue of io_, where a beat or a message can come in between.
void Server::Running::call_next() {
    turns_.pop_front();
    if (!turns_.empty()) asio::post(io_, [this] { call_next(); });
}

asio::awaitable<HttpReply> Server::Running::answer(const HttpRequest& request, const ApiRequest& call) {
    co_await take_turn();
    const std::string& path = call.path;
    // Only this request waits; the others get their turns meanwhile.
    if (const std::chrono::milliseconds delay = faults_.delay; delay.count() > 0) {
        asio::steady_timer later(io_, delay);
        co_await later.async_wait(asio::use_awaitable);
    }
    const auto in_place = [&](const Faults::Answer& fault) {
        return plain_reply(request, static_cast<http::status>(fault.status), fault.body, "text/html");
    };
    // Asked twice: this time the fault comes instead of the call, which is never carried out.
    // After answer_api() it only replaces the reply, and what the call has done stays done.
    if (const auto* fault = faults_.answer(path, false)) co_return in_place(*fault);
    HttpReply reply = co_await answer_api(request, call);
    if (const auto* fault = faults_.answer(path, true)) co_return in_place(*fault);
    co_return reply;
}

// On the thread of the connection: what files hold doesn't change while the world runs, and a disk may take its time.
std::optional<StaticFile> Server::Running::find_file(const HttpRequest& request, bool at_home) const {
    const std::string_view path = path_of(request), kept = view(request[http::field::if_none_match]);
    // The first source that knows the path wins: songs, uploads, the masters' pages for those at
    // home, then the web folder.
    if (const std::string* song = music_.file(path)) return StaticFile{.content = *song, .type = "audio/ogg"};
    if (std::filesystem::path song = uploads_.file(path); !song.empty())
        return StaticFile{.path = std::move(song), .type = "audio/ogg"};
    const bool takes_packed = any_piece(view(request[http::field::accept_encoding]), ',',
                                        [](std::string_view encoding) { return encoding == "br"; });
    std::optional<StaticFile> file = at_home ? master_pages_.find(path, kept) : std::nullopt;
    // web_ is empty if the options name no folder, and then the result of the masters' pages
    // stands, found or not.
    return !file && web_ ? web_->find(path, takes_packed, kept) : file;
}

asio::awaitable<HttpReply> Server::Running::answer_api(const HttpRequest& request, const ApiRequest& call) {
    // Answered without api_, so no session is looked at.
    if (call.path == PriceChart::path && request.method() == http::verb::get)  // for everybody
        co_return json_reply(request, 200, prices_.snapshot(clock_.unix_msec(), faults_.prices));
    const ApiReply result = co_await api_.answer(call);
    HttpReply reply = json_reply(request, result.status, result.body);
    // set() replaces a header, and insert() adds another one of the same name. With set() in both
    // places the second cookie would push out the session's.
    if (result.token)
        reply.set(http::field::set_cookie, cookie(cookie_name, *result.token, api_.settings().session_msec));
    // Reads the token as well, so a result that is signed in has to carry one. The cookie gets
    // only its hash, and a life in milliseconds: a day is 86'400'000, which cookie() turns into
    // 86'400 seconds.
    if (result.signed_in)
        reply.insert(http::field::set_cookie,
                     cookie(known_name, engine::sha256_hex(*result.token), Store::remembered_days * 24 * 3'600'000));
    co_return reply;
}

}  // namespace local_world
