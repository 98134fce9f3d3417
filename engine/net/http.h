#pragma once
// HTTP requests. Several may run at once; each waits as a task and never throws or blocks the frame.
#include <string>
#include <utility>
#include <vector>

#include "engine/base/task.h"

namespace engine {

struct HttpRequest {
    std::string method = "GET";
    std::string url;  // https only
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body;
    double timeout_seconds = 15;
    int redirect_limit = 0;
    std::size_t largest_reply = 16u << 20;
};

struct HttpReply {
    enum class Outcome { answered, unreachable, untrusted, timed_out, redirected_too_often, too_large, refused };
    Outcome outcome = Outcome::unreachable;  // refused: never sent, the request itself is wrong
    int status = 0;                          // 0 without an answer
    std::vector<std::string> headers;        // raw lines "Name: value", in order; the browser hides some
    std::string body;
    std::string problem;  // for the log: what went wrong, with the host's name, without secrets

    bool answered() const { return outcome == Outcome::answered; }
};

class Http {
public:
    virtual ~Http() = default;
    virtual Task<HttpReply> send(HttpRequest request) = 0;  // ending the task ends the request
    virtual void poll() {}                                  // once a frame
};

}  // namespace engine
