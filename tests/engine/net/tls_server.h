#pragma once
// A small HTTPS and WebSocket server on loopback, with a certificate authority of its own.
#include <memory>
#include <string>

namespace engine {

class TlsServer {
public:
    TlsServer();  // serves until it goes
    ~TlsServer();

    int port() const;
    std::string trust_file() const;  // its authority's certificate

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace engine
