/*
 * Runs secure WebSocket connections on Boost.Beast without a thread of its own for them. All
 * connections share one io_context, and their steps run inside poll, on the thread that calls it,
 * which is why nothing here takes a lock. A Session goes from name look-up through connecting, the
 * TLS handshake and the WebSocket handshake to open, and each step starts the next. After that one
 * chain of reads fills a queue for receive, and one chain of writes empties the queue that send
 * fills. Every failure ends in drop, which makes the state closed for good.
 */
#include <openssl/ssl.h>

#include <boost/asio/connect.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <deque>

#include "engine/net/clients.h"
#include "engine/net/native/trust.h"

namespace engine {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace ws = beast::websocket;
using Tcp = asio::ip::tcp;
using boost::system::error_code;

// Applied twice: to connecting together with the TLS handshake, and then afresh to the WebSocket
// handshake.
constexpr auto opening_limit = std::chrono::seconds(15);
constexpr auto longest_poll = std::chrono::milliseconds(4);  // what else has come waits for the next frame

struct Address {
    std::string host, port = "443", target;
};

std::optional<Address> parse_address(std::string_view url) {
    constexpr std::string_view scheme = "wss://";
    if (!url.starts_with(scheme)) return {};
    url.remove_prefix(scheme.size());
    // Without a path, min turns npos into the full length, so the target is empty and becomes "/"
    // below; "?a=1" becomes "/?a=1".
    const std::size_t path = std::min(url.find_first_of("/?#"), url.size());
    std::string_view authority = url.substr(0, path), target = url.substr(path);
    // User names before an @ are refused, and so are spaces and line breaks, since host and target
    // end up in the lines of the HTTP request.
    if (authority.find_first_of("@ \r\n") != url.npos || target.find_first_of(" \r\n") != url.npos) return {};

    Address address;
    address.target = target.substr(0, target.find('#'));
    if (!address.target.starts_with('/')) address.target.insert(0, "/");
    // The colons inside an IPv6 address don't count, so the search starts at its bracket:
    // "[::1]:8443" gives the host "[::1]" and the port "8443".
    const std::size_t colon = authority.find(':', authority.starts_with('[') ? authority.find(']') : 0);
    if (colon != authority.npos) address.port = authority.substr(colon + 1);
    address.host = authority.substr(0, colon);
    if (address.host.empty() || address.port.empty()) return {};
    return address;
}

// Room for what a write has to remember. The library asks for it at each of its steps, one after the other.
class StepMemory {
public:
    void* take(std::size_t size) {
        // There is one room only: a second block at the same time, or one over 1024 bytes, comes
        // from the heap. give_back tells the two apart by the address.
        if (taken_ || size > sizeof room_) return ::operator new(size);
        taken_ = true;
        return room_;
    }
    void give_back(void* memory) {
        if (memory != room_) return ::operator delete(memory);
        taken_ = false;
    }

private:
    alignas(std::max_align_t) std::byte room_[1024];
    bool taken_ = false;
};

// The connection itself. It outlives the WebSocket that the game holds until its closing handshake is over.
class Session : public std::enable_shared_from_this<Session> {
    // A step that goes on with next(result…) unless it failed or the connection was dropped meanwhile.
    template <class... Results, class Next>
    auto then(Next next) {
        // self keeps the session alive while the step is pending, so next may capture a bare this.
        // The state is looked at before the error, because drop itself makes pending steps fail
        // and nothing may go on after it.
        return [this, self = shared_from_this(), next = std::move(next)](error_code error, Results... result) {
            if (state_ == WebSocket::State::closed) return;
            if (error) return drop(address_.host + ": " + error.message());
            next(result...);
        };
    }

public:
    Session(asio::io_context& io, asio::ssl::context& tls, WebSocketOptions options, Address address)
        : resolver_(io), stream_(io, tls), options_(std::move(options)), address_(std::move(address)) {}

    void start() {
        const std::string name = bare_host();
        // Tells the server which name is wanted, so that it can choose its certificate. This, the
        // verify mode and the callback have to be set before the TLS handshake; without the
        // callback, a valid certificate for some other host would do.
        SSL_set_tlsext_host_name(stream_.next_layer().native_handle(), name.c_str());
        stream_.next_layer().set_verify_mode(asio::ssl::verify_peer);
        stream_.next_layer().set_verify_callback(asio::ssl::host_name_verification(name));
        resolver_.async_resolve(name, address_.port, then<Tcp::resolver::results_type>([this](const auto& addresses) {
                                    // This deadline isn't renewed for the TLS handshake; it runs
                                    // until shake_hands lifts it.
                                    tcp().expires_after(opening_limit);
                                    tcp().async_connect(addresses, then<Tcp::endpoint>([this](auto) { secure(); }));
                                }));
    }

    // Works in any state, so what came before the connection closed can still be fetched.
    std::optional<WebSocket::Message> receive() {
        if (unread_.empty()) return {};
        WebSocket::Message message = std::move(unread_.front());
        unread_.pop_front();
        unread_bytes_ -= message.content.size();
        // While reading is paused no read is pending, so starting one here can't overlap another,
        // which Beast forbids. read decides anew whether there is room.
        if (reading_paused_) read();
        return message;
    }

    Result<void> send(ByteView content, bool as_text) {
        if (state_ != WebSocket::State::open) return Error{"The connection is not open"};
        Outgoing message = take_spare();
        message.content.assign(content.begin(), content.end());
        message.is_text = as_text;
        // Counts the message that is being written too; written takes it off once it is out.
        unsent_bytes_ += content.size();
        outgoing_.push_back(std::move(message));
        // More than one means that a write is under way, and Beast allows one at a time; written
        // then goes on with the next. Appending to a deque leaves the first element where it is,
        // so the buffer in use stays valid.
        if (outgoing_.size() == 1) write();
        return {};
    }

    // While connecting there is no handshake to finish, so the connection is simply dropped. When
    // open, the state changes at once and send refuses from then on, but what is queued still goes
    // out before the goodbye. Further calls do nothing.
    void close(int code, const std::string& reason) {
        if (state_ == WebSocket::State::connecting) return drop("Closed while connecting");
        if (state_ != WebSocket::State::open) return;
        state_ = WebSocket::State::closing;
        // A control frame holds 125 bytes, and the code takes two of them.
        goodbye_ = {static_cast<ws::close_code>(code), reason.substr(0, 123)};  // what fits a control frame
        if (outgoing_.empty()) say_goodbye();
    }

    WebSocket::State state() const { return state_; }
    std::size_t unsent_bytes() const { return unsent_bytes_; }
    const std::string& protocol() const { return protocol_; }
    int close_code() const { return close_code_; }
    const std::string& problem() const { return problem_; }

private:
    using Outgoing = WebSocket::Message;

    beast::tcp_stream& tcp() { return beast::get_lowest_layer(stream_); }

    std::string bare_host() const {  // an IPv6 address without its brackets
        return address_.host.starts_with('[') ? address_.host.substr(1, address_.host.size() - 2) : address_.host;
    }

    void secure() {
        tcp().socket().set_option(Tcp::no_delay(true));  // movement frames are small and urgent
        stream_.next_layer().async_handshake(asio::ssl::stream_base::client, then([this] { shake_hands(); }));
    }

    void shake_hands() {
        // The WebSocket stream keeps its own time limits from here on, and the two would get in
        // each other's way.
        tcp().expires_never();
        // In order: the limit for handshakes, the silence after which the connection counts as
        // lost, and whether to send pings, which keep a quiet but living connection from reaching
        // that limit.
        stream_.set_option(ws::stream_base::timeout{opening_limit, std::chrono::seconds(30), true});
        stream_.set_option(ws::stream_base::decorator([this](ws::request_type& request) {
            for (const auto& [name, value] : options_.headers) request.set(name, value);
            std::string offered;
            for (const std::string& protocol : options_.protocols) offered += (offered.empty() ? "" : ", ") + protocol;
            if (!offered.empty()) request.set(beast::http::field::sec_websocket_protocol, offered);
        }));
        stream_.read_message_max(options_.largest_message);
        // Each message goes out as one frame.
        stream_.auto_fragment(false);
        // The Host header names the port only if it isn't the usual one: "example.org", but
        // "example.org:8443".
        const std::string host = address_.port == "443" ? address_.host : address_.host + ":" + address_.port;
        stream_.async_handshake(answer_, host, address_.target, then([this] { open(); }));
    }

    void open() {
        protocol_ = std::string(answer_[beast::http::field::sec_websocket_protocol]);
        const auto& offered = options_.protocols;
        // If protocols were offered, the server has to pick one of them; an answer without any is
        // dropped as well. If none were offered, whatever it says is accepted.
        if (!offered.empty() && std::find(offered.begin(), offered.end(), protocol_) == offered.end())
            return drop(address_.host + ": the server speaks another protocol");
        state_ = WebSocket::State::open;
        read();
    }

    void read() {
        // Without reading, the system's buffers fill up and TCP slows the server down, so a game
        // that doesn't fetch its messages can't pile them up without limit. The bytes are checked
        // before a read, so the queue may go over by one message: nearly twice largest_message at
        // most.
        reading_paused_ = unread_.size() >= options_.most_queued_messages || unread_bytes_ >= options_.largest_message;
        if (reading_paused_ || state_ == WebSocket::State::closed) return;
        stream_.async_read(incoming_, [this, self = shared_from_this()](error_code error, std::size_t) {
            // A proper closing handshake is no problem to report, hence the empty text. This is
            // also why the step doesn't use then, which would report it.
            if (error) return drop(error == ws::error::closed ? "" : address_.host + ": " + error.message());
            const auto* data = static_cast<const std::uint8_t*>(incoming_.data().data());
            unread_.push_back({Bytes(data, data + incoming_.size()), stream_.got_text()});
            unread_bytes_ += incoming_.size();
            // Empties the buffer but keeps its memory for the next message.
            incoming_.clear();
            read();
        });
    }

    // What Asio calls when a write is over. The two friends are its hooks for a handler's memory,
    // and lead it to the session's StepMemory. The shared pointer keeps that memory and the
    // message alive until then.
    struct Written {
        std::shared_ptr<Session> session;
        StepMemory* memory;
        void operator()(error_code error, std::size_t size) const { session->written(error, size); }
        friend void* asio_handler_allocate(std::size_t size, Written* step) { return step->memory->take(size); }
        friend void asio_handler_deallocate(void* room, std::size_t, Written* step) { step->memory->give_back(room); }
    };

    void write() {
        // Holds for the message that starts next, so it has to come before the write.
        stream_.text(outgoing_.front().is_text);
        stream_.async_write(asio::buffer(outgoing_.front().content), Written{shared_from_this(), &memory_});
    }

    void written(error_code error, std::size_t size) {
        if (state_ == WebSocket::State::closed) return;
        if (error) return drop(address_.host + ": " + error.message());
        unsent_bytes_ -= size;
        // Up to 16 buffers are kept with their capacity, for take_spare to hand out again.
        if (spare_.size() < 16) spare_.push_back(std::move(outgoing_.front()));
        outgoing_.pop_front();
        if (!outgoing_.empty()) return write();
        // close left the goodbye to this place because messages were still queued. As send refuses
        // by now, the queue can't fill again, and the goodbye is said once.
        if (state_ == WebSocket::State::closing) say_goodbye();
    }

    // Buffers go round, so that steady small messages cost no memory.
    Outgoing take_spare() {
        if (spare_.empty()) return {};
        Outgoing message = std::move(spare_.back());
        spare_.pop_back();
        return message;
    }

    void say_goodbye() {
        // Whether the server answers or not, the connection is over, so the error is ignored.
        stream_.async_close(goodbye_, [this, self = shared_from_this()](error_code) { drop(""); });
    }

    void drop(std::string problem) {
        // The first reason stays: the steps that fail because of the cancelling and closing below
        // can't overwrite it.
        if (state_ == WebSocket::State::closed) return;
        state_ = WebSocket::State::closed;
        // This is the code from the server's close frame. Without one, close_code_ keeps 1006,
        // which the WebSocket standard reserves for connections that ended without a close frame.
        if (stream_.reason().code != ws::close_code::none) close_code_ = stream_.reason().code;
        problem_ = std::move(problem);
        resolver_.cancel();
        tcp().close();
    }

    Tcp::resolver resolver_;
    ws::stream<beast::ssl_stream<beast::tcp_stream>> stream_;
    WebSocketOptions options_;
    Address address_;
    ws::response_type answer_;
    beast::flat_buffer incoming_;
    std::deque<WebSocket::Message> unread_;
    std::deque<Outgoing> outgoing_;  // the first one is being written
    std::vector<Outgoing> spare_;
    StepMemory memory_;
    std::size_t unread_bytes_ = 0, unsent_bytes_ = 0;
    WebSocket::State state_ = WebSocket::State::connecting;
    bool reading_paused_ = false;
    ws::close_reason goodbye_;
    std::string protocol_, problem_;
    int close_code_ = 1006;
};

// What all connections share. It lives as long as one of them does.
struct Loop {
    asio::ssl::context tls{asio::ssl::context::tls_client};
    // Declared after tls and so destroyed before it: steps still pending in it hold sessions that
    // were made with tls. The 1 says that a single thread runs it.
    asio::io_context io{1};
};

class BeastWebSocket final : public WebSocket {
public:
    BeastWebSocket(std::shared_ptr<Loop> loop, std::shared_ptr<Session> session)
        : loop_(std::move(loop)), session_(std::move(session)) {}
    ~BeastWebSocket() override { session_->close(1000, ""); }

    State state() const override { return session_->state(); }
    std::optional<Message> receive() override { return session_->receive(); }
    Result<void> send(ByteView content, bool as_text) override { return session_->send(content, as_text); }
    std::size_t unsent_bytes() const override { return session_->unsent_bytes(); }
    void close(int code, std::string reason) override { session_->close(code, reason); }
    std::string protocol() const override { return session_->protocol(); }
    int close_code() const override { return session_->close_code(); }
    std::string problem() const override { return session_->problem(); }

private:
    // Declared before the session so that it goes after it: the session's socket and resolver
    // belong to its io.
    std::shared_ptr<Loop> loop_;
    std::shared_ptr<Session> session_;
};

class BeastWebSockets final : public WebSockets {
public:
    explicit BeastWebSockets(const ClientOptions& options) : trust_(Trust::in(options.trust_file)) {
        trust_->apply(loop_->tls.native_handle());
    }

    Result<std::unique_ptr<WebSocket>> open(const WebSocketOptions& options) override {
        // Waits until the certificates are read. Only this and a malformed address fail here; an
        // unreachable server shows later as a closed state with a problem.
        if (!trust_->problem().empty()) return Error{trust_->problem()};
        auto address = parse_address(options.url);
        if (!address) return Error{"Not a secure WebSocket address"};
        auto session = std::make_shared<Session>(loop_->io, loop_->tls, options, std::move(*address));
        session->start();
        return std::unique_ptr<WebSocket>(std::make_unique<BeastWebSocket>(loop_, std::move(session)));
    }

    void poll() override {
        // An io_context that ran out of work counts as stopped and would run nothing more without
        // this.
        loop_->io.restart();
        const auto end = std::chrono::steady_clock::now() + longest_poll;
        // The time is checked between steps, so a single long one can still exceed the limit.
        while (loop_->io.poll_one() > 0 && std::chrono::steady_clock::now() < end) {
        }
    }

private:
    std::shared_ptr<const Trust> trust_;
    std::shared_ptr<Loop> loop_ = std::make_shared<Loop>();
};

}  // namespace

std::unique_ptr<WebSockets> make_web_sockets(const ClientOptions& options) {
    return std::make_unique<BeastWebSockets>(options);
}

}  // namespace engine
