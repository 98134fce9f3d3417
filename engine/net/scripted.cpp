/*
 * Plays the network for tests, without sending anything. ScriptedHttp records each request as a
 * Call, which its rule answers at once or the test resolves later. Each opened WebSocket shares a
 * Line with the test, which sets its state, queues messages for the client and reads what the
 * client sent.
 */
#include "engine/net/scripted.h"

namespace engine {
namespace {

class ScriptedWebSocket final : public WebSocket {
public:
    explicit ScriptedWebSocket(std::shared_ptr<ScriptedWebSockets::Line> line) : line_(std::move(line)) {}
    ~ScriptedWebSocket() override { close(1000, ""); }

    State state() const override { return line_->state; }
    std::optional<Message> receive() override {
        if (line_->to_client.empty()) return {};
        Message message = std::move(line_->to_client.front());
        line_->to_client.pop_front();
        return message;
    }
    Result<void> send(ByteView content, bool as_text) override {
        if (line_->state != State::open || line_->refuses_sending) return Error{"The connection is not open"};
        line_->from_client.push_back({Bytes(content.begin(), content.end()), as_text});
        return {};
    }
    std::size_t unsent_bytes() const override { return line_->unsent_bytes; }
    void close(int code, std::string) override {
        // The first close stays, so the destructor doesn't overwrite a code that the test or the
        // client has set.
        if (line_->state == State::closed) return;
        line_->state = State::closed;
        line_->close_code = code;
    }
    std::string protocol() const override {
        // Acts as a server that picks the first protocol offered.
        return line_->options.protocols.empty() ? "" : line_->options.protocols.front();
    }
    int close_code() const override { return line_->close_code; }
    std::string problem() const override { return ""; }

private:
    std::shared_ptr<ScriptedWebSockets::Line> line_;
};

// Lives in the frame of send, so its destructor also runs when the task is ended while waiting;
// the reply is then still unresolved.
struct AbandonMark {
    bool& abandoned;
    const Pending<HttpReply>& reply;
    ~AbandonMark() { abandoned = !reply.resolved(); }
};

}  // namespace

Task<HttpReply> ScriptedHttp::send(HttpRequest request) {
    // The rule has to see the request before it is moved into the call.
    auto answered = rule ? rule(request) : std::nullopt;
    // Growing at its end, a deque leaves its elements in place, so this reference holds while
    // later requests come in. The test must not remove a call whose task still runs.
    Call& call = calls.emplace_back(Call{std::move(request), Pending<HttpReply>(scheduler_)});
    AbandonMark mark{call.abandoned, call.reply};
    if (answered) call.reply.resolve(std::move(*answered));
    const std::size_t largest = call.request.largest_reply;
    HttpReply reply = co_await call.reply;
    // A body of exactly the limit passes; a larger one is replaced by a reply without status or
    // content.
    if (reply.body.size() > largest) reply = {.outcome = HttpReply::Outcome::too_large};
    co_return reply;
}

HttpReply ScriptedHttp::answer(int status, std::string body, std::vector<std::string> headers) {
    return {.outcome = HttpReply::Outcome::answered,
            .status = status,
            .headers = std::move(headers),
            .body = std::move(body),
            .problem = ""};
}

Result<std::unique_ptr<WebSocket>> ScriptedWebSockets::open(const WebSocketOptions& options) {
    if (refuses) return Error{"Refused"};
    // The line starts as connecting, so send fails until the test sets it to open.
    lines.push_back(std::make_shared<Line>(Line{.options = options}));
    return std::unique_ptr<WebSocket>(std::make_unique<ScriptedWebSocket>(lines.back()));
}

}  // namespace engine
