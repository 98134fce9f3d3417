#pragma once
// The line to the world: messages in and out, and the reducer calls that wait for their result.
#include "engine/net/websocket.h"
#include "game/net/protocol.h"
#include "game/net/wire_reader.h"
#include "game/net/wire_writer.h"

namespace game {

class WorldSocket {
public:
    static constexpr std::size_t most_calls = 128;
    static constexpr std::int64_t longest_reply_ms = 15'000;

    WorldSocket(engine::WebSockets& web_sockets, const Protocol& protocol);

    engine::Result<void> open(const std::string& url);
    void close();  // calls on their way are forgotten
    engine::WebSocket* socket() { return socket_.get(); }
    bool closed() const { return !socket_ || socket_->state() == engine::WebSocket::State::closed; }
    bool taken_over() const { return socket_ && socket_->close_code() == 4001; }  // by another game of the same account
    std::size_t unsent_bytes() const { return socket_ ? socket_->unsent_bytes() : 0; }

    // The next message, for as long as nothing else is taken. Nothing: none has come.
    std::optional<engine::Result<WireValue>> next_message();

    engine::Result<void> prepare_call(std::string_view reducer, WireFields arguments);  // the world wasn't told yet
    engine::Result<int> send_call(std::int64_t now_ms);                                 // the prepared one: its id
    engine::Result<void> subscribe(const QuerySet& set);

    bool in_flight(int request) const;
    std::string finish_call(int request);  // its reducer; empty if it was not on its way
    bool overdue(std::int64_t now_ms) const;
    bool cut() const { return cut_; }  // the line took a message no more

private:
    struct Call {
        int request;
        const std::string* reducer;  // the protocol's own text
        std::int64_t sent_at;
    };
    engine::Result<void> send(const WireWriter& writer);

    engine::WebSockets& web_sockets_;
    const Protocol& protocol_;
    std::unique_ptr<engine::WebSocket> socket_;
    engine::WebSocket::Message incoming_;
    bool cut_ = false;
    int request_id_ = 0;  // shared by calls and subscriptions, never starts again
    std::vector<Call> calls_;
    const std::string* prepared_ = nullptr;
    engine::Bytes arguments_, outgoing_;  // kept for their memory
};

}  // namespace game
