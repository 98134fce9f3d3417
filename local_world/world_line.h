#pragma once
// One game's WebSocket to the world: messages in, frames out in their order. It has a strand of its own, and hands over
// to the world's thread and back.
#include <boost/asio/awaitable.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <deque>

#include "local_world/faults.h"
#include "local_world/world.h"

namespace local_world {

using SecureStream = boost::beast::ssl_stream<boost::beast::tcp_stream>;

class WorldLine final : public Line, public std::enable_shared_from_this<WorldLine> {
public:
    WorldLine(SecureStream stream, boost::asio::io_context& world_thread, World& world, Faults& faults);

    // Until the connection ends.
    boost::asio::awaitable<void> serve(const boost::beast::http::request<boost::beast::http::string_body>& upgrade);

    // On the world's thread.
    void send(Frame frame) override;
    void hang_up(Goodbye why, std::string_view reason) override;
    void cut();

private:
    boost::asio::awaitable<void> listen(Visitor& visitor);
    boost::asio::awaitable<void> in_world(std::function<void()> body);
    void queue(Frame frame);
    void write_next();
    void close();

    boost::beast::websocket::stream<SecureStream> socket_;
    boost::asio::io_context& world_thread_;
    World& world_;
    Faults& faults_;
    std::deque<Frame> unsent_;
    std::size_t unsent_bytes_ = 0;
    bool open_ = false;
};

}  // namespace local_world
