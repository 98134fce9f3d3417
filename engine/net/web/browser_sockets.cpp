// WebSockets of the page. The browser limits nothing, so the limits of the options are kept here.
#include "engine/base/browser.h"
#include "engine/base/json.h"
#include "engine/net/clients.h"

namespace engine {
namespace {

class BrowserSocket final : public WebSocket {
public:
    explicit BrowserSocket(const WebSocketOptions& options)
        : options_(options), id_(browser_socket(options.url.c_str(), write_json(Json(options.protocols)).c_str())) {}
    ~BrowserSocket() override { browser_socket_end(id_); }

    State state() const override {
        return problem_.empty() ? static_cast<State>(browser_socket_state(id_)) : State::closed;
    }

    std::optional<Message> receive() override {
        enforce_limits();
        if (!problem_.empty() || browser_socket_queued(id_) == 0) return std::nullopt;
        Message message;
        message.content.resize(static_cast<std::size_t>(browser_socket_next(id_)));
        message.is_text = browser_socket_take(id_, message.content.data());
        return message;
    }

    Result<void> send(ByteView content, bool as_text) override {
        if (state() != State::open) return Error{"the socket isn't open"};
        browser_socket_send(id_, content.data(), static_cast<int>(content.size()), as_text);
        return {};
    }
    std::size_t unsent_bytes() const override { return static_cast<std::size_t>(browser_socket_unsent(id_)); }
    void close(int code, std::string reason) override { browser_socket_close(id_, code, reason.c_str()); }
    std::string protocol() const override { return text_or(about(), "protocol"); }
    int close_code() const override {
        return problem_.empty() ? static_cast<int>(integer_or(about(), "code", 1006)) : 1009;
    }
    std::string problem() const override { return problem_; }

private:
    void enforce_limits() {
        if (!problem_.empty()) return;
        if (browser_socket_queued(id_) > static_cast<int>(options_.most_queued_messages))
            give_up("too many unread messages");
        else if (browser_socket_queued(id_) > 0 &&
                 browser_socket_next(id_) > static_cast<int>(options_.largest_message))
            give_up("a message is too large");
    }
    Json about() const { return *parse_json(*taken(browser_socket_about(id_))); }
    void give_up(std::string problem) {
        problem_ = std::move(problem);
        browser_socket_close(id_, 1000, "");
    }

    WebSocketOptions options_;
    int id_;
    std::string problem_;
};

class BrowserSockets final : public WebSockets {
public:
    Result<std::unique_ptr<WebSocket>> open(const WebSocketOptions& options) override {
        if (!options.url.starts_with("wss://") && !options.url.starts_with("ws://localhost:"))
            return Error{"only secure sockets are opened"};
        return std::unique_ptr<WebSocket>(std::make_unique<BrowserSocket>(options));
    }
};

}  // namespace

std::unique_ptr<WebSockets> make_web_sockets(const ClientOptions&) { return std::make_unique<BrowserSockets>(); }

}  // namespace engine
