#pragma once
// HTTP and WebSockets whose other end is a test.
#include <deque>
#include <functional>

#include "engine/net/http.h"
#include "engine/net/websocket.h"

namespace engine {

class ScriptedHttp final : public Http {
public:
    struct Call {
        HttpRequest request;
        Pending<HttpReply> reply;
        bool abandoned = false;  // its task ended before the answer
    };
    using Rule = std::function<std::optional<HttpReply>(const HttpRequest&)>;

    explicit ScriptedHttp(Scheduler& scheduler, Rule first_rule = {})
        : rule(std::move(first_rule)), scheduler_(scheduler) {}
    Task<HttpReply> send(HttpRequest request) override;

    static HttpReply answer(int status, std::string body = "{}", std::vector<std::string> headers = {});

    Rule rule;               // answers at once; a request it gives nothing for waits for the test
    std::deque<Call> calls;  // all of them, in order

private:
    Scheduler& scheduler_;
};

class ScriptedWebSockets final : public WebSockets {
public:
    // What both ends see of one connection.
    struct Line {
        WebSocketOptions options;
        WebSocket::State state = WebSocket::State::connecting;
        std::deque<WebSocket::Message> to_client;
        std::vector<WebSocket::Message> from_client;
        std::size_t unsent_bytes = 0;
        int close_code = 1006;
        bool refuses_sending = false;

        void deliver(ByteView content, bool as_text = false) {
            to_client.push_back({Bytes(content.begin(), content.end()), as_text});
        }
    };

    Result<std::unique_ptr<WebSocket>> open(const WebSocketOptions& options) override;

    Line& line() { return *lines.back(); }
    std::vector<std::shared_ptr<Line>> lines;  // the newest last
    bool refuses = false;
};

}  // namespace engine
