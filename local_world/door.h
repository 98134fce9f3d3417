#pragma once
// An address that the world listens on, and who may come in there. This machine's own door is open to everybody who
// sits at it. The one on the network opens to the word that is in the link for friends; a cookie then keeps it.
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <deque>

#include "engine/base/result.h"
#include "local_world/certificates.h"
#include "local_world/http_request.h"

namespace local_world {

class Door {
public:
    static engine::Result<std::shared_ptr<Door>> open(boost::asio::io_context& io,
                                                      const boost::asio::ip::tcp::endpoint& here,
                                                      const Certificates& certificates, std::string word = {});

    bool at_home() const { return word_.empty(); }
    std::uint16_t port() const { return port_; }
    const std::string& origin() const { return origin_; }  // "https://localhost:7443"
    std::string link() const;                              // for friends

    // Requests for another name, or from another site's page, are none of ours.
    bool may_speak(const HttpRequest& request, bool encrypted = true) const;

    // Read from the head of a request alone: whoever is a stranger has nothing else looked at.
    enum class Caller { welcome, invited, installing, stranger };
    Caller recognise(const HttpRequest& request) const;
    std::string cookie() const;                                  // for who is invited
    const std::string& authority() const { return authority_; }  // for who is installing it: the certificate's bytes

    boost::asio::ip::tcp::acceptor acceptor;
    boost::asio::ssl::context tls{boost::asio::ssl::context::tls_server};
    std::size_t connections = 0, most_connections = 2048;
    std::deque<int> silent;  // sockets of those who have asked for nothing yet, the oldest first
    // Nobody keeps others out by standing in the door.
    bool has_room();

private:
    Door(boost::asio::io_context& io, std::string word) : acceptor(io), word_(std::move(word)) {}
    std::string cookie_name() const;

    const std::string word_;
    std::uint16_t port_ = 0;
    std::vector<std::string> hosts_;
    std::string origin_;
    std::string authority_;
};

}  // namespace local_world
