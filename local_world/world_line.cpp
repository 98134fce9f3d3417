#include "local_world/world_line.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>

#include "local_world/secrets.h"

namespace local_world {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;

namespace {

constexpr std::string_view subprotocol = "v2.bsatn.spacetimedb";
constexpr std::size_t longest_message = 64 * 1024;           // of a game
constexpr std::size_t most_waiting = 32;                     // of a game's messages, for the world
constexpr std::size_t most_unsent_bytes = 16 * 1024 * 1024;  // a game that reads no more is let go

}  // namespace

WorldLine::WorldLine(SecureStream stream, asio::io_context& world_thread, World& world, Faults& faults)
    : socket_(std::move(stream)), world_thread_(world_thread), world_(world), faults_(faults) {}

asio::awaitable<void> WorldLine::in_world(std::function<void()> body) {
    const auto run = [&body]() -> asio::awaitable<void> {
        body();
        co_return;
    };
    co_await asio::co_spawn(world_thread_, run, asio::use_awaitable);
}

asio::awaitable<void> WorldLine::serve(const beast::http::request<beast::http::string_body>& upgrade) {
    const auto self = shared_from_this();
    std::string chosen;
    co_await in_world([&] { chosen = faults_.subprotocol.empty() ? subprotocol : faults_.subprotocol; });
    beast::get_lowest_layer(socket_).expires_never();
    socket_.set_option(websocket::stream_base::timeout{std::chrono::seconds(10), std::chrono::seconds(30), true});
    socket_.set_option(websocket::stream_base::decorator([chosen](websocket::response_type& response) {
        response.set(beast::http::field::sec_websocket_protocol, chosen);
    }));
    socket_.read_message_max(longest_message);
    socket_.auto_fragment(false);
    socket_.binary(true);
    co_await socket_.async_accept(upgrade, asio::use_awaitable);
    open_ = true;

    WideNumber<32> identity{};
    WideNumber<16> connection{};
    fill_random(identity);
    fill_random(connection);
    Visitor* visitor = nullptr;
    co_await in_world([&] {
        faults_.lines.insert(this);
        visitor = &world_.connect(*this, identity, connection);
    });
    try {
        co_await listen(*visitor);
    } catch (const std::exception&) {  // the end of the connection, whatever it was: the world must hear of it
    }
    co_await in_world([&] {
        world_.disconnect(*visitor);
        faults_.lines.erase(this);
    });
}

asio::awaitable<void> WorldLine::listen(Visitor& visitor) {
    beast::flat_buffer buffer;
    for (std::size_t heard = 1; open_; ++heard) {
        co_await socket_.async_read(buffer, asio::use_awaitable);
        const auto* data = static_cast<const std::uint8_t*>(buffer.cdata().data());
        asio::post(world_thread_, [this, &visitor, message = Bytes(data, data + buffer.size())] {
            try {
                world_.receive(visitor, message);
            } catch (const std::exception&) {
                cut();
            }
        });
        buffer.consume(buffer.size());
        if (heard % most_waiting == 0) co_await in_world([] {});  // whoever floods the world waits for it
    }
}

void WorldLine::send(Frame frame) {
    if (faults_.delay.count() == 0)
        return asio::post(socket_.get_executor(), [self = shared_from_this(), frame] { self->queue(frame); });
    const auto later = std::make_shared<asio::steady_timer>(socket_.get_executor(), faults_.delay);
    later->async_wait([self = shared_from_this(), later, frame](boost::system::error_code) { self->queue(frame); });
}

void WorldLine::queue(Frame frame) {
    if (!open_) return;
    unsent_bytes_ += frame->size();
    if (unsent_bytes_ > most_unsent_bytes) return close();
    unsent_.push_back(std::move(frame));
    if (unsent_.size() == 1) write_next();
}

void WorldLine::write_next() {
    const Frame& frame = unsent_.front();
    socket_.async_write(asio::buffer(*frame),
                        [self = shared_from_this()](boost::system::error_code error, std::size_t) {
                            self->unsent_bytes_ -= self->unsent_.front()->size();
                            self->unsent_.pop_front();
                            if (error) self->open_ = false;
                            if (self->open_ && !self->unsent_.empty()) self->write_next();
                        });
}

void WorldLine::hang_up(Goodbye why, std::string_view reason) {
    const websocket::close_reason closing(static_cast<websocket::close_code>(why),
                                          beast::string_view(reason.data(), reason.size()));
    asio::post(socket_.get_executor(), [self = shared_from_this(), closing] {
        if (!std::exchange(self->open_, false)) return;
        self->socket_.async_close(closing, [self](boost::system::error_code) {});
    });
}

void WorldLine::cut() {
    asio::post(socket_.get_executor(), [self = shared_from_this()] { self->close(); });
}

void WorldLine::close() {
    open_ = false;
    beast::get_lowest_layer(socket_).close();
}

void Faults::cut() {
    for (WorldLine* line : lines) line->cut();
}

void Faults::say(ByteView message) {
    const Frame frame = std::make_shared<const Bytes>(message.begin(), message.end());
    for (WorldLine* line : lines) line->send(frame);
}

}  // namespace local_world
