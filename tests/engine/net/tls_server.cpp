/*
 * Serves HTTPS and WebSockets on loopback with plain blocking calls. The constructor writes a new
 * certificate and key to a temporary file, loads them and starts a thread that accepts
 * connections. Each connection gets a thread of its own, which answers requests in turn until one
 * asks for a WebSocket and talk() takes over. Such a thread ends by an exception when its client
 * leaves, so clients must be gone before the server is destroyed.
 */
#include "tests/engine/net/tls_server.h"

#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <unistd.h>

#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <filesystem>
#include <thread>

namespace engine {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace ws = beast::websocket;
using Tcp = asio::ip::tcp;
using Tls = beast::ssl_stream<Tcp::socket>;

// A certificate for "localhost" that signs itself, so that it is its own authority.
void write_certificate(const std::string& file) {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    // Versions count from zero, so 2 means X.509 version 3, which extensions need.
    X509_set_version(certificate, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"), -1, -1,
                               0);
    X509_set_issuer_name(certificate, name);
    // The first extension lets clients accept the certificate as an authority; the second holds
    // the name that they compare with the host in the address.
    for (auto [kind, value] :
         {std::pair{NID_basic_constraints, "critical,CA:TRUE"}, std::pair{NID_subject_alt_name, "DNS:localhost"}}) {
        X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, nullptr, kind, value);
        // The certificate takes a copy, so the extension is still ours to free.
        X509_add_ext(certificate, extension, -1);
        X509_EXTENSION_free(extension);
    }
    // The signature covers what was set above, so signing comes last.
    X509_sign(certificate, key, EVP_sha256());
    FILE* out = std::fopen(file.c_str(), "w");
    // Certificate and key share one file, which serves as chain, as key and as the clients' trust
    // file.
    PEM_write_X509(out, certificate);
    PEM_write_PrivateKey(out, key, nullptr, nullptr, 0, nullptr, nullptr);
    std::fclose(out);
    X509_free(certificate);
    EVP_PKEY_free(key);
}

void answer(Tls& tls, const http::request<http::string_body>& request) {
    http::response<http::string_body> reply{http::status::ok, 11};
    const std::string target(request.target());
    if (target == "/silent") {  // until the client gives up
        char byte;
        beast::error_code gone;
        // Blocks until the client sends something or hangs up. With an error code it does not
        // throw; the next read in serve() notices that the client left.
        tls.read_some(asio::buffer(&byte, 1), gone);
        return;
    }
    if (target == "/elsewhere") {
        reply.result(http::status::found);
        reply.set(http::field::location, "/echo");
    } else if (target == "/large") {
        reply.body() = std::string(100'000, 'x');
    } else {
        reply.set(http::field::set_cookie, "taste=sweet");
        reply.body() = std::string(request.method_string()) + " " + target + " " + std::string(request["X-Word"]) +
                       " " + request.body();
    }
    // Sets the content length, without which the client could not tell where the reply ends on a
    // connection that stays open.
    reply.prepare_payload();
    http::write(tls, reply);
}

// Echoes; a few paths misbehave.
void talk(Tls& tls, const http::request<http::string_body>& request) {
    ws::stream<Tls&> stream(tls);
    const std::string target(request.target());
    // Must be set before accept(), which builds the response that it changes.
    stream.set_option(ws::stream_base::decorator([&](ws::response_type& response) {
        response.set(http::field::sec_websocket_protocol, target == "/protocol" ? "other" : "first");
    }));
    stream.accept(request);
    if (target == "/many")
        for (int i = 0; i < 100; ++i) stream.write(asio::buffer(std::to_string(i)));
    if (target == "/bye") {
        stream.write(asio::buffer("farewell", 8));
        stream.close(ws::close_reason(static_cast<ws::close_code>(4001), "enough"));
    }
    // Ends by the exception that read() or write() throws once the connection is closed, as after
    // /bye; serve() catches it.
    while (true) {
        beast::flat_buffer message;
        stream.read(message);
        // Comes before the write, so that text returns as text and bytes as bytes.
        stream.text(stream.got_text());
        stream.write(message.data());
    }
}

}  // namespace

struct TlsServer::Inside {
    asio::io_context io;
    asio::ssl::context tls{asio::ssl::context::tls_server};
    // Port 0 lets the system pick a free one, which port() then reports. Clients can connect from
    // here on, even before serve() runs.
    Tcp::acceptor acceptor{io, Tcp::endpoint(asio::ip::make_address("127.0.0.1"), 0)};
    std::string file = std::filesystem::temp_directory_path() / ("tls_server_" + std::to_string(getpid()) + ".pem");
    std::vector<std::thread> threads;
    std::atomic<bool> ending = false;

    void serve() {
        std::vector<std::thread> clients;
        while (true) {
            Tcp::socket socket(io);
            acceptor.accept(socket);
            if (ending) break;
            clients.emplace_back([this, plain = std::move(socket)]() mutable {
                try {
                    Tls stream(std::move(plain), tls);
                    stream.handshake(asio::ssl::stream_base::server);
                    // Lives as long as the connection, because a read may already take in the
                    // start of the next request.
                    beast::flat_buffer buffer;
                    while (true) {
                        http::request<http::string_body> request;
                        http::read(stream, buffer, request);
                        if (ws::is_upgrade(request)) return talk(stream, request);
                        answer(stream, request);
                    }
                } catch (const std::exception&) {  // the client left
                }
            });
        }
        for (std::thread& client : clients) client.join();
    }
};

TlsServer::TlsServer() : inside_(std::make_unique<Inside>()) {
    write_certificate(inside_->file);
    inside_->tls.use_certificate_chain_file(inside_->file);
    inside_->tls.use_private_key_file(inside_->file, asio::ssl::context::pem);
    inside_->threads.emplace_back([this] { inside_->serve(); });
}

TlsServer::~TlsServer() {
    // The flag must be set before the knock: serve() is blocked in accept() and looks at it only
    // after a connection comes in. The file goes last, when no thread is left.
    inside_->ending = true;
    Tcp::socket knock(inside_->io);
    knock.connect(inside_->acceptor.local_endpoint());
    for (std::thread& thread : inside_->threads) thread.join();
    std::filesystem::remove(inside_->file);
}

int TlsServer::port() const { return inside_->acceptor.local_endpoint().port(); }
std::string TlsServer::trust_file() const { return inside_->file; }

}  // namespace engine
