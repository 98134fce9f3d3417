#pragma once
// WebSocket connections. Opening, sending and closing never block; WebSockets::poll moves them on.
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/bytes.h"
#include "engine/base/result.h"

namespace engine {

struct WebSocketOptions {
    std::string url;  // wss only
    std::vector<std::string> protocols;
    std::vector<std::pair<std::string, std::string>> headers;  // the browser sends its own
    std::size_t largest_message = 16u << 20;                   // a larger one ends the connection
    std::size_t most_queued_messages = 2048;                   // with so many unread, reading pauses
};

class WebSocket {
public:
    enum class State { connecting, open, closing, closed };
    struct Message {
        Bytes content;
        bool is_text = false;
    };

    virtual ~WebSocket() = default;  // closes
    virtual State state() const = 0;
    virtual std::optional<Message> receive() = 0;  // also what came before a close
    virtual Result<void> send(ByteView content, bool as_text = false) = 0;
    virtual std::size_t unsent_bytes() const = 0;
    virtual void close(int code = 1000, std::string reason = "") = 0;  // after what was sent before
    virtual std::string protocol() const = 0;                          // the one the server chose
    virtual int close_code() const = 0;                                // 1006 without a closing handshake
    virtual std::string problem() const = 0;                           // for the log
};

class WebSockets {
public:
    virtual ~WebSockets() = default;
    virtual Result<std::unique_ptr<WebSocket>> open(const WebSocketOptions& options) = 0;
    virtual void poll() {}  // once a frame, for all of them
};

}  // namespace engine
