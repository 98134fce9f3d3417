#include "local_world/door.h"

#include <sys/socket.h>

#include "local_world/secrets.h"

namespace local_world {

namespace asio = boost::asio;
using asio::ip::tcp;
using engine::Error;
using engine::Result;

namespace {

constexpr std::size_t most_from_the_network = 256;  // whatever happens there, those at home find room
constexpr std::string_view way_in = "/friends/", installing = ".crt";
constexpr std::int64_t cookie_seconds = 400LL * 24 * 3600;  // browsers keep none for longer

}  // namespace

Result<std::shared_ptr<Door>> Door::open(asio::io_context& io, const tcp::endpoint& here,
                                         const Certificates& certificates, std::string word) {
    const std::shared_ptr<Door> door(new Door(io, std::move(word)));
    boost::system::error_code error;
    door->tls.set_options(asio::ssl::context::default_workarounds | asio::ssl::context::no_tlsv1 |
                          asio::ssl::context::no_tlsv1_1);
    door->tls.use_certificate_chain_file(certificates.chain.string(), error);
    if (!error) door->tls.use_private_key_file(certificates.key.string(), asio::ssl::context::pem, error);
    if (error) return Error{"the certificate can't be used: " + error.message()};

    door->acceptor.open(here.protocol());
    door->acceptor.set_option(tcp::acceptor::reuse_address(true));
    door->acceptor.bind(here, error);
    if (!error) door->acceptor.listen(asio::socket_base::max_listen_connections, error);
    if (error) return Error{fmt::format("port {}: {}", here.port(), error.message())};
    door->port_ = door->acceptor.local_endpoint().port();
    if (door->at_home()) door->hosts_.push_back(fmt::format("localhost:{}", door->port_));
    door->hosts_.push_back(fmt::format("{}:{}", here.address().to_string(), door->port_));
    door->origin_ = "https://" + door->hosts_.front();
    if (!door->at_home()) {
        door->most_connections = most_from_the_network;
        door->authority_ = authority_for_phones(certificates);
    }
    return door;
}

bool Door::has_room() {
    if (connections < most_connections) return true;
    if (silent.empty()) return false;
    ::shutdown(silent.front(), SHUT_RDWR);
    silent.pop_front();
    return true;
}

std::string Door::link() const { return fmt::format("{}{}{}", origin_, way_in, word_); }

bool Door::may_speak(const HttpRequest& request, bool encrypted) const {
    using boost::beast::http::field;
    const std::string_view host = view(request[field::host]);
    if (std::ranges::find(hosts_, host) == hosts_.end()) return false;
    const auto sent = request.find(field::origin);
    return sent == request.end() || view(sent->value()) == fmt::format("http{}://{}", encrypted ? "s" : "", host);
}

Door::Caller Door::recognise(const HttpRequest& request) const {
    if (at_home()) return Caller::welcome;
    if (!may_speak(request)) return Caller::stranger;
    std::string_view path = path_of(request);
    if (path.starts_with(way_in)) {
        path.remove_prefix(way_in.size());
        const bool installs = path.ends_with(installing);
        if (installs) path.remove_suffix(installing.size());
        return !same_secret(path, word_) ? Caller::stranger : installs ? Caller::installing : Caller::invited;
    }
    return same_secret(cookie_of(request, cookie_name()), word_) ? Caller::welcome : Caller::stranger;
}

// Browsers send cookies to all ports of a host: another world on this machine has a cookie of its own.
std::string Door::cookie_name() const { return fmt::format("__Host-brackenfold_friend_{}", port_); }

// Also for who comes by a link on another site: messages are read there.
std::string Door::cookie() const {
    return fmt::format("{}={}; Path=/; Secure; HttpOnly; SameSite=Lax; Max-Age={}", cookie_name(), word_,
                       cookie_seconds);
}

}  // namespace local_world
