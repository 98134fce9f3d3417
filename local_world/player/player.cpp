/*
 * Plays over real TLS connections: each request of send() opens one of its own, while the world
 * keeps a single websocket. enter() shows the order that the steps need: session, connection,
 * ticket, join, subscriptions. Everything from the world passes through hear(), so the tables stay
 * current whichever answer call_and_hear() or subscribe() waits for. Cookies from any answer go
 * along with later requests.
 */
#include "local_world/player/player.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

namespace local_world {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::use_awaitable;

namespace {

using Secure = beast::ssl_stream<beast::tcp_stream>;

// One deadline for a whole request in send(), from connecting to the end of the answer, because
// nothing renews it on the way.
constexpr std::chrono::seconds patience(60);

}  // namespace

// Lives behind a pointer, so the header needs no Beast or TLS, and moving a Player leaves streams
// and buffer where they are.
struct Player::Connections {
    explicit Connections(asio::io_context& context) : io(context) {}

    // `host` must carry its port: "localhost:7443" is split at the last colon. Nothing is looked
    // up: apart from localhost, make_address() takes numeric addresses only and throws on other
    // names.
    asio::awaitable<Secure> open(const std::string& host) {
        const std::size_t colon = host.rfind(':');
        const auto port = static_cast<std::uint16_t>(std::stoi(host.substr(colon + 1)));
        Secure stream(io, tls);
        beast::get_lowest_layer(stream).expires_after(patience);
        const std::string name = host.substr(0, colon);
        const asio::ip::tcp::endpoint there(
            name == "localhost" ? asio::ip::address_v4::loopback() : asio::ip::make_address(name), port);
        co_await beast::get_lowest_layer(stream).async_connect(there, use_awaitable);
        // Small messages leave at once instead of waiting to be joined with later ones.
        beast::get_lowest_layer(stream).socket().set_option(asio::ip::tcp::no_delay(true));
        // Has to come before the handshake, which is when the certificate is compared with the
        // name. The port is no part of that name.
        stream.set_verify_callback(asio::ssl::host_name_verification(name));
        co_await stream.async_handshake(asio::ssl::stream_base::client, use_awaitable);
        co_return stream;
    }

    asio::io_context& io;
    asio::ssl::context tls{asio::ssl::context::tls_client};
    std::optional<beast::websocket::stream<Secure>> world;
    beast::flat_buffer heard;
};

Player::Player(asio::io_context& io, WorldAddress address)
    : connections_(std::make_unique<Connections>(io)), address_(std::move(address)) {
    // With verify_peer, a certificate that doesn't lead to this authority fails the handshake.
    // Both calls throw on failure, so a missing ca.pem shows when the Player is made.
    connections_->tls.load_verify_file(address_.authority.string());
    connections_->tls.set_verify_mode(asio::ssl::verify_peer);
    // The cheapest key exchange, whatever this machine prefers: a crowd measures the world, not its handshakes.
    SSL_CTX_set1_groups_list(connections_->tls.native_handle(), "X25519");
}

// Defined here because unique_ptr can only delete Connections where the type is complete.
Player::~Player() = default;
Player::Player(Player&&) noexcept = default;

// A null body is sent as empty text, not as the word "null". This is no coroutine itself: it moves
// its arguments into send(), which keeps them.
Player::Task<Player::Answer> Player::ask(std::string path, engine::Json body, std::string method) {
    std::string text = body.is_null() ? "" : engine::write_json(body);
    return send(std::move(path), std::move(text), "application/json", std::move(method));
}

// Takes its strings by value, because an awaitable runs only once it is awaited, when a caller's
// temporaries may be gone.
Player::Task<Player::Answer> Player::send(std::string path, std::string body, std::string type, std::string method) {
    const std::string host = address_.origin.substr(std::string("https://").size());
    Secure stream = co_await connections_->open(host);
    http::request<http::string_body> request;
    request.method_string(method);
    request.target(path);
    request.set(http::field::host, host);
    request.set(http::field::origin, address_.origin);
    request.set(http::field::content_type, type);
    if (const std::string known = cookies(); !known.empty()) request.set(http::field::cookie, known);
    request.body() = std::move(body);
    request.prepare_payload();
    co_await http::async_write(stream, request, use_awaitable);
    beast::flat_buffer buffer;
    http::response_parser<http::string_body> parser;
    // 64 MiB; a longer answer makes the read throw.
    parser.body_limit(64 << 20);
    co_await http::async_read(stream, buffer, parser, use_awaitable);
    http::response<http::string_body> response = parser.release();

    Answer answer;
    answer.status = response.result_int();
    // Parsed before the text is moved into `content`. An answer that isn't JSON is no error here:
    // callers see its status and content.
    if (auto json = engine::parse_json(response.body())) answer.body = std::move(*json);
    answer.content = std::move(response.body());
    // The first Set-Cookie line becomes `cookie`, later ones `known_by`, where the last wins.
    // "a=1; Path=/" is kept as "a=1". An answer without such lines leaves the known cookies alone.
    const auto [first, end] = response.equal_range(http::field::set_cookie);
    for (auto set = first; set != end; ++set) {
        const std::string line(set->value().data(), set->value().size());
        (set == first ? cookie : known_by) = line.substr(0, line.find(';'));
        if (set == first) answer.cookie = line;
    }
    co_return answer;
}

Player::Task<> Player::connect() {
    const Answer config = co_await ask("/api/multiplayer-config");
    const std::string host = engine::text_or(config.body, "uri").substr(std::string("https://").size());
    const std::string database = engine::text_or(config.body, "database");
    Secure stream = co_await connections_->open(host);
    // The deadline from open() would otherwise cut the world off after a minute.
    beast::get_lowest_layer(stream).expires_never();
    // Replaces any earlier connection. Buffer, counters and tables start over with it, so that
    // nothing from the old one mixes with the new.
    auto& world = connections_->world.emplace(std::move(stream));
    connections_->heard.clear();
    request_ = frame_ = 0;
    tables = {};
    // The decorator runs while the handshake is written, so it is set before. The cookies are
    // added here because this request doesn't go through send().
    world.set_option(beast::websocket::stream_base::decorator([this](beast::websocket::request_type& request) {
        request.set(http::field::sec_websocket_protocol, "v2.bsatn.spacetimedb");
        if (const std::string known = cookies(); !known.empty()) request.set(http::field::cookie, known);
    }));
    world.binary(true);
    world.read_message_max(64 << 20);
    const std::string path = "/v1/database/" + database + "/subscribe?compression=None";
    co_await world.async_handshake(host, path, use_awaitable);
    // The first message tells who we are. ticket() sends this identity, and hear() finds the own
    // row by `actor`, so both must be known before anything else happens.
    const WorldMessage hello = co_await hear();
    identity = hello.identity;
    actor = hello.connection;
}

Player::Task<std::string> Player::ticket() {
    engine::Json body = {{"identityKey", identity}};
    const Answer answer = co_await ask("/api/world-ticket", std::move(body));
    co_return engine::text_or(answer.body, "ticket");
}

// The session comes first, as its cookies go along with the connection, and the ticket needs the
// identity that connect() learns. A refused join throws the world's own words before anything is
// subscribed.
Player::Task<> Player::enter() {
    co_await ask("/api/session");
    co_await connect();
    const std::string pass = co_await ticket();
    const WorldMessage joined = co_await call_and_hear("join_android_room_v1", text_argument(pass));
    if (!joined.error.empty()) throw std::runtime_error(joined.error);
    std::vector<std::string> main = {"world_players",           "world_correction",       "world_combat_actors_v1",
                                     "world_combat_enemies_v1", "world_combat_events_v1", "world_mobs",
                                     "world_armor_v1",          "world_social_v1",        "general_chat_v1"};
    std::vector<std::string> party = {"world_party_v1", "party_chat_v1"};
    co_await subscribe(1, std::move(main));
    co_await subscribe(4, std::move(party));
}

// `data` only points into `heard`, so the buffer is emptied after the message has been read.
// Without keeps_tables the own row is still stored, because walk() takes its motion revision from
// there.
Player::Task<WorldMessage> Player::hear() {
    beast::flat_buffer& heard = connections_->heard;
    co_await connections_->world->async_read(heard, use_awaitable);
    const auto data = heard.cdata();
    const auto message = read_world_message({static_cast<const std::uint8_t*>(data.data()), data.size()});
    heard.consume(heard.size());
    if (!message) throw std::runtime_error("a message that nobody understands");
    if (keeps_tables)
        tables.apply(*message);
    else if (std::optional<PlayerRow> own = find_player(*message, actor))
        tables.players[actor] = *std::move(own);
    co_return *message;
}

Player::Task<> Player::say(ByteView message) {
    co_await connections_->world->async_write(asio::buffer(message.data(), message.size()), use_awaitable);
}

// Returns the number by which the result can be recognised. Subscriptions draw from the same
// counter, so within a connection no two requests share one.
Player::Task<std::uint32_t> Player::call(std::string reducer, Bytes arguments) {
    const std::uint32_t request = ++request_;
    const Bytes message = write_game_message(CallReducer{request, std::move(reducer), std::move(arguments)});
    co_await say(message);
    co_return request;
}

Player::Task<WorldMessage> Player::call_and_hear(std::string reducer, Bytes arguments) {
    const std::uint32_t request = co_await call(std::move(reducer), std::move(arguments));
    // Results of other calls are passed over, so somebody who waits for two calls must not lose
    // the first this way. The loop ends with the answer or with an exception from hear().
    for (;;) {
        WorldMessage message = co_await hear();
        if (message.kind == WorldMessage::Kind::result && message.request == request) co_return message;
    }
}

Player::Task<> Player::subscribe(std::uint32_t query_set, std::vector<std::string> names) {
    // "world_mobs" becomes "SELECT * FROM world_mobs".
    for (std::string& name : names) name.insert(0, "SELECT * FROM ");
    const Bytes message = write_game_message(Subscribe{++request_, query_set, std::move(names)});
    co_await say(message);
    // Recognised by the query set, not by the request number, so each subscription needs a set
    // number of its own.
    for (;;) {
        const WorldMessage answer = co_await hear();
        if (answer.query_set == query_set) co_return;
    }
}

// Steps count from 1 on each connection. Before the own row has come, the lookup makes an empty
// one, and its default revision is sent.
Player::Task<std::uint32_t> Player::walk(Point place) {
    co_return co_await call("move_intent", movement(++frame_, place, tables.players[actor].motion_revision));
}

// Empty ones are left out together with their separator: "a=1", no invitation and "b=2" give "a=1;
// b=2".
std::string Player::cookies() const {
    std::string all = cookie;
    for (const std::string& other : {invitation, known_by})
        if (!other.empty()) all += (all.empty() ? "" : "; ") + other;
    return all;
}

// Closes the socket beneath TLS and websocket, so the world gets no close message, as when a line
// breaks. Before connect() it does nothing.
void Player::leave() {
    if (connections_->world) beast::get_lowest_layer(*connections_->world).close();
}

}  // namespace local_world
