// HTTP through the page's own requests: the browser keeps the cookies and decides whom to trust.
#include <list>

#include "engine/base/browser.h"
#include "engine/base/json.h"
#include "engine/net/clients.h"

namespace engine {
namespace {

using Outcome = HttpReply::Outcome;

class BrowserHttp final : public Http {
public:
    explicit BrowserHttp(Scheduler& scheduler) : scheduler_(scheduler) {}

    Task<HttpReply> send(HttpRequest request) override {
        Json headers = Json::object();
        for (const auto& [name, value] : request.headers) headers[name] = value;
        Running running(
            *this, browser_request(request.method.c_str(), request.url.c_str(), write_json(headers).c_str(),
                                   request.body.data(), static_cast<int>(request.body.size()), request.timeout_seconds,
                                   request.redirect_limit > 0, static_cast<int>(request.largest_reply)));
        co_return co_await running.reply;
    }

    void poll() override {
        running_.each([](Running& running) {
            auto done = taken(browser_request_done(running.id));
            if (!done || running.reply.resolved()) return;
            running.reply.resolve(read(running.id, *parse_json(*done)));
        });
    }

private:
    // A request in progress. Lives in the frame of the task that waits for it and ends with it.
    struct Running : Link {
        Running(BrowserHttp& http, int request) : reply(http.scheduler_), id(request) {
            http.running_.push_back(*this);
        }
        ~Running() { browser_request_end(id); }
        Pending<HttpReply> reply;
        int id;
    };

    static HttpReply read(int id, const Json& done) {
        HttpReply reply;
        std::string outcome = text_or(done, "outcome");
        reply.outcome = outcome == "answered"     ? Outcome::answered
                        : outcome == "redirected" ? Outcome::redirected_too_often
                        : outcome == "too_large"  ? Outcome::too_large
                        : outcome == "timed_out"  ? Outcome::timed_out
                                                  : Outcome::unreachable;
        reply.problem = text_or(done, "problem");
        if (!reply.answered()) return reply;
        reply.status = static_cast<int>(integer_or(done, "status", 0));
        if (const Json* lines = find(done, "headers"))
            for (const Json& line : *lines) reply.headers.push_back(line.get<std::string>());
        reply.body.resize(static_cast<std::size_t>(browser_request_body(id, nullptr)));
        browser_request_body(id, reply.body.data());
        return reply;
    }

    Scheduler& scheduler_;
    LinkList<Running> running_;
};

}  // namespace

std::unique_ptr<Http> make_http(Scheduler& scheduler, const ClientOptions&) {
    return std::make_unique<BrowserHttp>(scheduler);
}

}  // namespace engine
