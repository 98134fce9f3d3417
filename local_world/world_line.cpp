#include "local_world/world_line.h"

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
constexpr std::size_t most_unsent_bytes = 16 * 1024 * 1024;  // a game that reads no more is let go

}  // namespace

WorldLine::WorldLine(SecureStream stream, World& world, Faults& faults)
    : socket_(std::move(stream)), world_(world), faults_(faults) {
    faults_.lines.insert(this);
}

asio::awaitable<void> WorldLine::serve(const beast::http::request<beast::http::string_body>& upgrade) {
    const auto self = shared_from_this();
    const std::string chosen = faults_.subprotocol.empty() ? std::string(subprotocol) : faults_.subprotocol;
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
    struct Visit {
        World& world;
        Visitor& visitor;
        ~Visit() { world.disconnect(visitor); }
    } visit{world_, world_.connect(*this, identity, connection)};

    beast::flat_buffer buffer;
    while (open_) {
        co_await socket_.async_read(buffer, asio::use_awaitable);
        const auto data = buffer.cdata();
        world_.receive(visit.visitor, {static_cast<const std::uint8_t*>(data.data()), data.size()});
        buffer.consume(buffer.size());
    }
}

void WorldLine::send(Frame frame) {
    if (faults_.delay.count() == 0) return queue(std::move(frame));
    const auto later = std::make_shared<asio::steady_timer>(socket_.get_executor(), faults_.delay);
    later->async_wait([self = shared_from_this(), later, frame](boost::system::error_code) { self->queue(frame); });
}

void WorldLine::queue(Frame frame) {
    if (!open_) return;
    unsent_bytes_ += frame->size();
    if (unsent_bytes_ > most_unsent_bytes) return cut();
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
    if (!std::exchange(open_, false)) return;
    const websocket::close_reason closing(static_cast<websocket::close_code>(why),
                                          beast::string_view(reason.data(), reason.size()));
    socket_.async_close(closing, [self = shared_from_this()](boost::system::error_code) {});
}

void WorldLine::cut() {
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
