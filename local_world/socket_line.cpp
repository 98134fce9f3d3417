#include "local_world/socket_line.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/use_awaitable.hpp>

namespace local_world {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;

namespace {

using Clock = std::chrono::steady_clock;

constexpr std::chrono::seconds between_pings{2};
constexpr std::size_t most_unsent = 1000;                    // a game that doesn't read them isn't heard either
constexpr std::size_t most_unsent_bytes = 16 * 1024 * 1024;  // a game that reads no more is let go

}  // namespace

SocketLine::SocketLine(Stream stream, asio::io_context& world_thread, Post& post, Faults& faults)
    : socket_(std::move(stream)), world_thread_(world_thread), post_(post), faults_(faults) {}

asio::awaitable<void> run_on(asio::io_context& thread, std::function<void()> body) {
    const auto run = [&body]() -> asio::awaitable<void> {
        body();
        co_return;
    };
    co_await asio::co_spawn(thread, run, asio::use_awaitable);
}

asio::awaitable<void> SocketLine::serve(const beast::http::request<beast::http::string_body>& upgrade, Manner manner,
                                        Meet meet) {
    const auto self = shared_from_this();
    beast::get_lowest_layer(socket_).expires_never();
    socket_.set_option(websocket::stream_base::timeout{std::chrono::seconds(10), std::chrono::seconds(30), true});
    if (!manner.subprotocol.empty())
        socket_.set_option(websocket::stream_base::decorator([&manner](websocket::response_type& response) {
            response.set(beast::http::field::sec_websocket_protocol, manner.subprotocol);
        }));
    socket_.read_message_max(manner.longest_message);
    socket_.auto_fragment(false);
    socket_.text(manner.text);
    co_await socket_.async_accept(upgrade, asio::use_awaitable);
    open_ = true;
    socket_.control_callback([this](websocket::frame_type kind, beast::string_view) {
        if (kind == websocket::frame_type::pong)
            round_trip_ = std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - pinged_at_);
    });
    asio::co_spawn(socket_.get_executor(), measure(), asio::detached);

    std::unique_ptr<Listener> listener;
    co_await run_on(world_thread_, [&] {
        faults_.lines.insert(this);
        listener = meet(*this);
    });
    try {
        co_await listen(*listener, manner.most_waiting);
    } catch (const std::exception&) {  // the end of the connection, whatever it was: the world must hear of it
    }
    open_ = false;
    pings_.cancel();
    co_await run_on(world_thread_, [&] {
        listener.reset();
        faults_.lines.erase(this);
    });
}

asio::awaitable<void> SocketLine::listen(Listener& listener, std::size_t most_waiting) {
    beast::flat_buffer buffer;
    for (std::size_t heard = 1; open_; ++heard) {
        co_await socket_.async_read(buffer, asio::use_awaitable);
        const auto* data = static_cast<const std::uint8_t*>(buffer.cdata().data());
        asio::post(world_thread_, [this, act = listener.receive({data, buffer.size()})] {
            try {
                act();
            } catch (const std::exception&) {
                cut();
            }
        });
        buffer.consume(buffer.size());
        if (heard % most_waiting != 0) continue;
        co_await run_on(world_thread_, [] {});  // whoever floods the world waits for it
        co_await wait_for_reader();
    }
}

// Each small answer takes many times its size to keep. Who reads nothing for half a minute is timed out.
asio::awaitable<void> SocketLine::wait_for_reader() {
    while (open_ && unsent_.size() > most_unsent) {
        boost::system::error_code read;
        reads_.expires_at(Clock::time_point::max());
        co_await reads_.async_wait(asio::redirect_error(asio::use_awaitable, read));
    }
}

asio::awaitable<void> SocketLine::measure() {
    const auto self = shared_from_this();
    const auto wait = [this](Clock::duration time) {
        pings_.expires_after(time);
        return pings_.async_wait(asio::use_awaitable);
    };
    while (open_) {
        pinged_at_ = Clock::now();
        co_await wait(faults_.delay.load());
        if (open_) co_await socket_.async_ping({}, asio::use_awaitable);
        if (open_) co_await wait(between_pings);
    }
}

template <class Work>
void SocketLine::hand_over(Work work) {
    asio::post(post_, [self = shared_from_this(), work = std::move(work)]() mutable {
        const auto strand = self->socket_.get_executor();
        asio::post(strand, [self = std::move(self), work = std::move(work)]() mutable { work(*self); });
    });
}

void SocketLine::send(Frame frame) {
    const std::chrono::milliseconds delay = faults_.delay;
    if (delay.count() == 0)
        return hand_over([frame = std::move(frame)](SocketLine& self) mutable { self.queue(std::move(frame)); });
    const auto later = std::make_shared<asio::steady_timer>(world_thread_, delay);  // none overtakes another there
    later->async_wait([self = shared_from_this(), later, frame](boost::system::error_code) {
        self->hand_over([frame](SocketLine& line) { line.queue(frame); });
    });
}

void SocketLine::queue(Frame frame) {
    if (!open_) return;
    unsent_bytes_ += frame->size();
    if (unsent_bytes_ > most_unsent_bytes) return close();
    unsent_.push_back(std::move(frame));
    if (unsent_.size() == 1) write_next();
}

void SocketLine::write_next() {
    const Frame& frame = unsent_.front();
    socket_.async_write(asio::buffer(*frame),
                        [self = shared_from_this()](boost::system::error_code error, std::size_t) {
                            self->unsent_bytes_ -= self->unsent_.front()->size();
                            self->unsent_.pop_front();
                            if (error) self->open_ = false;
                            if (!self->open_ || self->unsent_.size() == most_unsent) self->reads_.cancel();
                            if (self->open_ && !self->unsent_.empty()) self->write_next();
                        });
}

void SocketLine::hang_up(Goodbye why, std::string_view reason) {
    const websocket::close_reason closing(static_cast<websocket::close_code>(why),
                                          beast::string_view(reason.data(), reason.size()));
    hand_over([closing](SocketLine& self) {
        if (!std::exchange(self.open_, false)) return;
        self.reads_.cancel();
        self.socket_.async_close(closing, [kept = self.shared_from_this()](boost::system::error_code) {});
    });
}

void SocketLine::cut() {
    hand_over([](SocketLine& self) { self.close(); });
}

void SocketLine::close() {
    open_ = false;
    reads_.cancel();
    beast::get_lowest_layer(socket_).close();
}

void Faults::cut() {
    for (SocketLine* line : lines) line->cut();
}

void Faults::say(ByteView message) {
    const Frame frame = std::make_shared<const Bytes>(message.begin(), message.end());
    for (SocketLine* line : lines) line->send(frame);
}

}  // namespace local_world
