#pragma once
// The clients of the host that this program is built for.
#include <memory>
#include <string>

#include "engine/net/http.h"
#include "engine/net/websocket.h"

namespace engine {

struct ClientOptions {
    std::string trust_file;  // PEM certificates trusted besides the system's own; a browser has its own list
};

std::unique_ptr<Http> make_http(Scheduler& scheduler, const ClientOptions& options = {});
std::unique_ptr<WebSockets> make_web_sockets(const ClientOptions& options = {});

}  // namespace engine
