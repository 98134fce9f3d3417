/*
 * Wraps other sockets so that messages in both directions pass through a BadWay first. What the
 * game sends waits in to_world_ until poll() finds it due and gives it to the real socket; what
 * the world sends goes through to_game_ into arrived_, where receive() fetches it. Nothing moves
 * between polls. State, closing and problems are those of the real socket.
 */
#pragma once
// The game's sockets with a line between them and their world that loses packets. How far away the world is, it
// measures itself: that is for its own faults to say.
#include <set>

#include "engine/base/clock.h"
#include "engine/net/bad_way.h"
#include "engine/net/websocket.h"

namespace bench {

class BadWebSockets final : public engine::WebSockets {
public:
    BadWebSockets(std::unique_ptr<engine::WebSockets> good, const engine::Clock& clock, engine::Random& chance)
        : good_(std::move(good)), clock_(clock), chance_(chance) {}

    engine::Result<std::unique_ptr<engine::WebSocket>> open(const engine::WebSocketOptions& options) override {
        auto opened = good_->open(options);
        if (!opened) return engine::Error{opened.error()};
        return std::unique_ptr<engine::WebSocket>(std::make_unique<Line>(*this, *std::move(opened)));
    }
    void poll() override {
        // The real sockets go first, so what they have just taken in can enter its line in the
        // same poll.
        good_->poll();
        for (Line* line : lines_) line->move_on();
    }

private:
    class Line final : public engine::WebSocket {
    public:
        Line(BadWebSockets& all, std::unique_ptr<engine::WebSocket> good) : all_(all), good_(std::move(good)) {
            // The line enters itself in its owner's set and leaves it when destroyed, so the
            // BadWebSockets must outlive its sockets and keep its address.
            all_.lines_.insert(this);
        }
        ~Line() override { all_.lines_.erase(this); }

        void move_on() {
            const double now = all_.clock_.seconds();
            to_world_.deliver(now,
                              [this](const Message& message) { (void)good_->send(message.content, message.is_text); });
            while (auto message = good_->receive()) to_game_.send(*std::move(message), now);
            to_game_.deliver(now, [this](Message& message) { arrived_.push_back(std::move(message)); });
        }
        std::optional<Message> receive() override {
            if (arrived_.empty()) return {};
            Message first = std::move(arrived_.front());
            arrived_.pop_front();
            return first;
        }
        engine::Result<void> send(engine::ByteView content, bool as_text) override {
            // Success means just that the message is under way; the real socket's answer comes
            // later, in move_on(), and is dropped.
            to_world_.send({{content.begin(), content.end()}, as_text}, all_.clock_.seconds());
            return {};
        }
        State state() const override { return good_->state(); }
        // Leaves out what still waits in to_world_.
        std::size_t unsent_bytes() const override { return good_->unsent_bytes(); }
        void close(int code, std::string reason) override { good_->close(code, std::move(reason)); }
        std::string protocol() const override { return good_->protocol(); }
        int close_code() const override { return good_->close_code(); }
        std::string problem() const override { return good_->problem(); }

    private:
        // Declared before the two ways, which draw on its chance_ while they are being built.
        BadWebSockets& all_;
        const std::unique_ptr<engine::WebSocket> good_;
        engine::BadWay<Message> to_world_{all_.chance_, 0}, to_game_{all_.chance_, 0};
        std::deque<Message> arrived_;
    };

    const std::unique_ptr<engine::WebSockets> good_;
    const engine::Clock& clock_;
    engine::Random& chance_;
    std::set<Line*> lines_;
};

}  // namespace bench
