/*
 * Runs the HTTP and WebSocket clients against a TLS server in the same process. The server works
 * on threads of its own, while the test drives the clients by polling them in a loop until a
 * reply, a message or a state arrives. Both clients of the fixture trust the server's certificate;
 * the tests about trust make others that do not.
 */
#include "engine/net/clients.h"

#include <gtest/gtest.h>

#include <thread>

#include "tests/engine/net/tls_server.h"

namespace engine {
namespace {

using Outcome = HttpReply::Outcome;
using State = WebSocket::State;

// The order of the members matters. The server comes first because the clients need its
// certificate file, and so it is also destroyed last: its destructor waits for its connections to
// end, which they do when the clients are gone.
struct ClientsTest : testing::Test {
    TlsServer server;
    SystemClock clock;
    Scheduler scheduler{clock};
    std::unique_ptr<Http> http = make_http(scheduler, {.trust_file = server.trust_file()});
    std::unique_ptr<WebSockets> sockets = make_web_sockets({.trust_file = server.trust_file()});

    std::string url(std::string scheme, std::string path) {
        return scheme + "://localhost:" + std::to_string(server.port()) + path;
    }

    HttpReply fetch(Http& with, HttpRequest request) {
        std::optional<HttpReply> reply;
        Tasks tasks;
        // The lambda captures nothing and gets what it needs as parameters, because the coroutine
        // keeps its parameters but not the lambda, which is gone after this statement.
        tasks.start([](Http& client, HttpRequest asked, std::optional<HttpReply>& to) -> Task<> {
            to = co_await client.send(std::move(asked));
        }(with, std::move(request), reply));
        while (!reply) {
            with.poll();
            scheduler.run();
            std::this_thread::yield();
        }
        return *reply;
    }

    template <class Done>
    void poll_until(Done done) {
        // There is no time limit here, so a condition that is not met hangs the test.
        while (!done()) {
            sockets->poll();
            std::this_thread::yield();
        }
    }
    std::unique_ptr<WebSocket> open(const std::string& path, WebSocketOptions options = {}) {
        options.url = url("wss", path);
        options.protocols = {"first", "second"};
        auto socket = std::move(*sockets->open(options));
        // Returns as soon as the handshake is decided either way, so the socket may be closed
        // already and callers check its state.
        poll_until([&] { return socket->state() != State::connecting; });
        return socket;
    }
    std::string next_text(WebSocket& socket) {
        std::optional<WebSocket::Message> message;
        // Asks for a message before looking at the state, so that messages still queued on a
        // closed socket are read first.
        poll_until([&] { return (message = socket.receive()) || socket.state() == State::closed; });
        return message ? std::string(text_view(message->content)) : "closed";
    }
};

TEST_F(ClientsTest, RequestsEndInTheOutcomeThatHappened) {
    const HttpReply reply = fetch(*http, {.method = "POST",
                                          .url = url("https", "/echo"),
                                          .headers = {{"X-Word", "hello"}},
                                          .body = std::string("a\0b", 3)});
    EXPECT_EQ(reply.status, 200) << reply.problem;
    // The length is given because the text holds a zero byte: 17 characters up to the last space
    // and 3 of body.
    EXPECT_EQ(reply.body, std::string("POST /echo hello a\0b", 20));
    EXPECT_THAT(reply.headers, testing::Contains("Set-Cookie: taste=sweet"));

    auto strangers = make_http(scheduler);
    auto misled = make_http(scheduler, {.trust_file = "/no/such/file"});
    // By default even one redirect is too many; with a limit of 1 the second row reaches /echo.
    // The large reply has 100,000 bytes, so a limit of 99,999 fails by one byte and 100,000 just
    // fits. A client without a usable trust file must refuse the server, not go on unchecked.
    struct {
        Http& with;
        HttpRequest request;
        Outcome outcome;
    } cases[] = {
        {*http, {.url = url("https", "/elsewhere")}, Outcome::redirected_too_often},
        {*http, {.url = url("https", "/elsewhere"), .redirect_limit = 1}, Outcome::answered},
        {*http, {.url = url("https", "/large"), .largest_reply = 99'999}, Outcome::too_large},
        {*http, {.url = url("https", "/large"), .largest_reply = 100'000}, Outcome::answered},
        {*http, {.url = url("https", "/silent"), .timeout_seconds = 0.05}, Outcome::timed_out},
        {*http, {.url = url("http", "/echo")}, Outcome::refused},
        {*http, {.url = "https://localhost:1/"}, Outcome::unreachable},
        {*strangers, {.url = url("https", "/echo")}, Outcome::untrusted},
        {*misled, {.url = url("https", "/echo")}, Outcome::untrusted},
    };
    for (auto& row : cases) {
        const HttpReply got = fetch(row.with, row.request);
        EXPECT_EQ(got.outcome, row.outcome) << row.request.url << ": " << got.problem;
        // A redirect or a reply that is too large did come with a status, but it is not passed on.
        EXPECT_EQ(got.status, row.outcome == Outcome::answered ? 200 : 0) << row.request.url;
    }
}

TEST_F(ClientsTest, EndingTheTaskEndsTheRequest) {
    Tasks tasks;
    tasks.start([](Http& client, HttpRequest request) -> Task<> {
        co_await client.send(std::move(request));
        ADD_FAILURE() << "nobody waits any more";
    }(*http, {.url = url("https", "/silent")}));
    for (int i = 0; i < 5; ++i) http->poll();
    tasks.stop();
    http->poll();  // the server's end returns too, or it could not be joined
}

TEST_F(ClientsTest, SocketsCarryMessagesBothWaysAndCloseInOrder) {
    auto socket = open("/");
    ASSERT_EQ(socket->state(), State::open) << socket->problem();
    EXPECT_EQ(socket->protocol(), "first");
    const Bytes bytes = {0, 1, 255};
    ASSERT_TRUE(socket->send(bytes));
    ASSERT_TRUE(socket->send(as_bytes("words"), true));
    std::optional<WebSocket::Message> first, second;
    poll_until([&] { return (first = socket->receive()).has_value(); });
    poll_until([&] { return (second = socket->receive()).has_value(); });
    EXPECT_EQ(first->content, bytes);
    EXPECT_FALSE(first->is_text);
    EXPECT_EQ(text_view(second->content), "words");
    EXPECT_TRUE(second->is_text);

    socket->close(1000, "done");
    EXPECT_FALSE(socket->send(bytes)) << "after closing";
    poll_until([&] { return socket->state() == State::closed; });
    EXPECT_EQ(socket->unsent_bytes(), 0u);
    EXPECT_EQ(socket->close_code(), 1000);
}

TEST_F(ClientsTest, AFullQueuePausesReadingAndLosesNothing) {
    // The server sends 100 messages at once, far more than the 7 that may wait, so reading has to
    // stop and go on again as messages are taken.
    auto socket = open("/many", {.most_queued_messages = 7});
    for (int i = 0; i < 100; ++i) ASSERT_EQ(next_text(*socket), std::to_string(i));
}

TEST_F(ClientsTest, SocketsThatCannotBeTrustedOrDoNotKeepTheRulesAreClosed) {
    auto leaving = open("/bye");
    poll_until([&] { return leaving->state() == State::closed; });
    EXPECT_EQ(next_text(*leaving), "farewell") << "what came before the close can still be read";
    EXPECT_EQ(leaving->close_code(), 4001);

    auto small = open("/", {.largest_message = 10});
    // Eleven bytes may be sent, but the echo is one byte over the limit for received messages and
    // closes the socket.
    ASSERT_TRUE(small->send(as_bytes("eleven byte")));
    EXPECT_EQ(next_text(*small), "closed");

    auto other = open("/protocol");
    EXPECT_EQ(other->state(), State::closed);
    // The server answered with a protocol that was not offered. 1006 is the code for a connection
    // that ended without a close message.
    EXPECT_EQ(other->close_code(), 1006);
    EXPECT_NE(other->problem(), "");

    EXPECT_FALSE(sockets->open({.url = url("ws", "/")})) << "not encrypted";
    sockets = make_web_sockets();
    EXPECT_EQ(open("/")->state(), State::closed) << "a certificate that nobody signed";
}

}  // namespace
}  // namespace engine
