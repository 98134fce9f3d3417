#pragma once
// One game's WebSocket: messages in, frames out in their order. It has a strand of its own, and hands over to the
// world's thread and back.
#include <atomic>
#include <boost/asio/awaitable.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/strand.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <deque>

#include "local_world/faults.h"
#include "local_world/line.h"

namespace local_world {

// Encrypted, but for browsers at this machine that come without: they would warn of a certificate that they don't know.
class Stream : public boost::beast::ssl_stream<boost::beast::tcp_stream> {
public:
    using Secure = boost::beast::ssl_stream<boost::beast::tcp_stream>;
    using Secure::Secure;

    template <class Buffers, class Token>
    auto async_read_some(const Buffers& buffers, Token&& token) {
        return plain ? next_layer().async_read_some(buffers, std::forward<Token>(token))
                     : Secure::async_read_some(buffers, std::forward<Token>(token));
    }
    template <class Buffers, class Token>
    auto async_write_some(const Buffers& buffers, Token&& token) {
        return plain ? next_layer().async_write_some(buffers, std::forward<Token>(token))
                     : Secure::async_write_some(buffers, std::forward<Token>(token));
    }

    bool plain = false;
};

template <class Handler>
void async_teardown(boost::beast::role_type role, Stream& stream, Handler&& handler) {  // how a WebSocket ends
    using boost::beast::async_teardown;
    using boost::beast::websocket::async_teardown;
    if (stream.plain)
        async_teardown(role, stream.next_layer(), std::forward<Handler>(handler));
    else
        async_teardown(role, static_cast<Stream::Secure&>(stream), std::forward<Handler>(handler));
}

// Waits until the body has run on another thread.
boost::asio::awaitable<void> run_on(boost::asio::io_context& thread, std::function<void()> body);

class SocketLine final : public Line, public std::enable_shared_from_this<SocketLine> {
public:
    // What the world's thread hands over to the lines, in its order. To wake a thread for each frame of a beat would
    // take longer than to write it.
    using Post = boost::asio::strand<boost::asio::thread_pool::executor_type>;

    SocketLine(Stream stream, boost::asio::io_context& world_thread, Post& post, Faults& faults);

    // Who listens is asked for when the line is open, and goes when it has ended, both on the world's thread.
    using Meet = std::function<std::unique_ptr<Listener>(Line&)>;
    struct Manner {
        std::string subprotocol;                  // empty for none
        bool text = false;                        // what is sent
        std::size_t longest_message = 64 * 1024;  // of a game
        std::size_t most_waiting = 8;             // of its messages, for the world
    };
    boost::asio::awaitable<void> serve(const boost::beast::http::request<boost::beast::http::string_body>& upgrade,
                                       Manner manner, Meet meet);

    // On the world's thread.
    void send(Frame frame) override;
    void hang_up(Goodbye why, std::string_view reason) override;
    std::chrono::milliseconds round_trip() const override { return round_trip_; }
    void cut();

private:
    template <class Work>
    void hand_over(Work work);  // work(*this), on the line's own strand
    boost::asio::awaitable<void> listen(Listener& listener, std::size_t most_waiting);
    boost::asio::awaitable<void> wait_for_reader();
    boost::asio::awaitable<void> measure();  // the round trip, for as long as the line is open
    void queue(Frame frame);
    void write_next();
    void close();

    boost::beast::websocket::stream<Stream> socket_;
    boost::asio::io_context& world_thread_;
    Post& post_;
    Faults& faults_;
    std::deque<Frame> unsent_;
    std::size_t unsent_bytes_ = 0;
    bool open_ = false;
    boost::asio::steady_timer pings_{socket_.get_executor()};  // until the next one
    boost::asio::steady_timer reads_{socket_.get_executor()};  // until the game reads again
    std::chrono::steady_clock::time_point pinged_at_;
    std::atomic<std::chrono::milliseconds> round_trip_{};
};

}  // namespace local_world
