/*
 * Sends HTTP requests through one libcurl multi handle that poll drives without blocking. send
 * makes a Transfer in its coroutine's frame and waits for its answer; poll lets libcurl work,
 * which calls back into the Transfer with headers and body, and then has finish resolve the
 * answer. If the task ends early, the frame goes and the Transfer's destructor takes the request
 * out of libcurl.
 */
#include <curl/curl.h>

#include <memory>

#include "engine/base/wipe.h"
#include "engine/net/clients.h"
#include "engine/net/native/trust.h"

namespace engine {
namespace {

// One request on its way. Lives in the frame of the task that waits for it.
class Transfer {
public:
    Transfer(CURLM* multi, Scheduler& scheduler, const Trust& trust, HttpRequest& request)
        : answer(scheduler), multi_(multi), largest_reply_(request.largest_reply), easy_(curl_easy_init()) {
        check(easy_ != nullptr, "libcurl gives a handle");
        describe(request, trust);
        curl_multi_add_handle(multi_, easy_);
    }
    // libcurl holds the addresses of this object, its body and its error buffer, so it has to stay
    // where it was made.
    Transfer(const Transfer&) = delete;
    ~Transfer() {
        // Has to come before the clean-up: a handle must not be freed while the multi handle still
        // knows it.
        curl_multi_remove_handle(multi_, easy_);
        curl_easy_cleanup(easy_);
        for (curl_slist* line = headers_; line; line = line->next)  // cookies
            for (volatile char* at = line->data; *at; ++at) *at = 0;
        curl_slist_free_all(headers_);
        wipe(body_);
    }

    // Any complete HTTP answer counts as answered, a 404 too. After a failure what had already
    // come is thrown away, so nobody takes half a body for a whole one.
    void finish(CURLcode code) {
        long status = 0;
        curl_easy_getinfo(easy_, CURLINFO_RESPONSE_CODE, &status);
        reply_.outcome = outcome(code);
        if (reply_.answered()) {
            reply_.status = static_cast<int>(status);
        } else {
            reply_.headers.clear();
            reply_.body.clear();
            // libcurl doesn't fill the buffer for every error; the general text for the code
            // stands in.
            reply_.problem = *error_ ? error_ : curl_easy_strerror(code);
        }
        answer.resolve(std::move(reply_));
    }

    Pending<HttpReply> answer;

private:
    void describe(HttpRequest& request, const Trust& trust) {
        set(CURLOPT_PRIVATE, this);
        set(CURLOPT_ERRORBUFFER, error_);
        set(CURLOPT_URL, request.url.c_str());
        set(CURLOPT_PROTOCOLS_STR, "https");
        set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
        set(CURLOPT_FOLLOWLOCATION, 1L);  // a redirect over the limit is an outcome, not an answer
        set(CURLOPT_MAXREDIRS, static_cast<long>(request.redirect_limit));
        set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeout_seconds * 1000));
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L);  // an abandoned name look-up must not hold up the frame

        set(CURLOPT_CAINFO, nullptr);
        set(CURLOPT_CAPATH, nullptr);
        set(CURLOPT_SSL_CTX_DATA, &trust);
        set(
            CURLOPT_SSL_CTX_FUNCTION, +[](CURL*, void* context, void* data) -> CURLcode {
                // libcurl calls this when it sets up a TLS context, before the handshake. As its
                // own certificate paths are unset above, the store from trust decides.
                static_cast<const Trust*>(data)->apply(static_cast<SSL_CTX*>(context));
                return CURLE_OK;
            });

        // libcurl doesn't copy the body it is given, so it is kept here until the transfer is
        // over.
        body_ = std::move(request.body);
        // An empty POST needs its size of 0 said, or libcurl would ask a read callback for the
        // body. These options make any request a POST; the custom method below then puts the right
        // word in its place, such as PUT.
        if (!body_.empty() || request.method == "POST") {
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body_.size()));
            set(CURLOPT_POSTFIELDS, body_.data());
        }
        set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
        // The word HEAD alone would leave libcurl waiting for a body that never comes.
        if (request.method == "HEAD") set(CURLOPT_NOBODY, 1L);
        add_header("Expect:");  // no pause to ask whether a large body is welcome
        for (auto& [name, value] : request.headers) {
            std::string line = name;
            // For libcurl "Name:" means to leave the header out, and "Name;" to send it without a
            // value.
            line.append(value.empty() ? ";" : ": ").append(value);
            add_header(line.c_str());
            // The list has a copy of its own, which the destructor overwrites.
            wipe(line);
            wipe(value);
        }
        set(CURLOPT_HTTPHEADER, headers_);

        set(CURLOPT_HEADERDATA, this);
        set(
            CURLOPT_HEADERFUNCTION, +[](char* text, std::size_t, std::size_t size, void* self) -> std::size_t {
                static_cast<Transfer*>(self)->take_header({text, size});
                return size;
            });
        set(CURLOPT_WRITEDATA, this);
        set(
            CURLOPT_WRITEFUNCTION, +[](char* text, std::size_t, std::size_t size, void* self) -> std::size_t {
                // Any count other than size makes libcurl give up the transfer.
                return static_cast<Transfer*>(self)->take_body({text, size}) ? size : 0;
            });
    }

    template <class Value>
    void set(CURLoption option, Value value) {
        curl_easy_setopt(easy_, option, value);
    }
    void add_header(const char* line) { headers_ = curl_slist_append(headers_, line); }

    void take_header(std::string_view line) {
        while (!line.empty() && (line.back() == '\n' || line.back() == '\r')) line.remove_suffix(1);
        if (line.starts_with("HTTP/")) {  // of a redirect's answer only the last one counts
            reply_.headers.clear();
            reply_.body.clear();
        } else if (!line.empty()) {
            reply_.headers.emplace_back(line);
        }
    }

    bool take_body(std::string_view piece) {
        // The body never grows past the limit, so the subtraction can't wrap round. With a limit
        // of 10 and 8 bytes held, a piece of 2 still fits and one of 3 doesn't.
        too_large_ = piece.size() > largest_reply_ - reply_.body.size();
        if (!too_large_) reply_.body += piece;
        return !too_large_;
    }

    HttpReply::Outcome outcome(CURLcode code) const {
        using enum HttpReply::Outcome;
        // Comes first, since libcurl reports a body that was turned down only as a failed write,
        // which would end as unreachable.
        if (too_large_) return too_large;
        switch (code) {
            case CURLE_OK:
                return answered;
            case CURLE_OPERATION_TIMEDOUT:
                return timed_out;
            case CURLE_TOO_MANY_REDIRECTS:
                return redirected_too_often;
            case CURLE_PEER_FAILED_VERIFICATION:
            case CURLE_SSL_ISSUER_ERROR:
                return untrusted;
            case CURLE_URL_MALFORMAT:
            case CURLE_UNSUPPORTED_PROTOCOL:
                return refused;
            default:
                return unreachable;
        }
    }

    CURLM* multi_;
    std::size_t largest_reply_;
    CURL* easy_;
    curl_slist* headers_ = nullptr;
    std::string body_;
    HttpReply reply_;
    bool too_large_ = false;
    char error_[CURL_ERROR_SIZE] = "";
};

class CurlHttp final : public Http {
public:
    CurlHttp(Scheduler& scheduler, const ClientOptions& options)
        : scheduler_(scheduler), trust_(Trust::in(options.trust_file)), multi_(curl_multi_init()) {
        check(multi_ != nullptr, "libcurl gives a handle");
    }
    // The tasks of send have to be over by now, because each Transfer still uses the multi handle
    // when it is destroyed.
    ~CurlHttp() override { curl_multi_cleanup(multi_); }

    Task<HttpReply> send(HttpRequest request) override {
        // Waits until the certificates are read.
        if (!trust_->problem().empty()) {
            HttpReply reply;
            reply.outcome = HttpReply::Outcome::untrusted;
            reply.problem = trust_->problem();
            co_return reply;
        }
        // Only registers the request; it is the next poll that gets it going.
        Transfer transfer(multi_, scheduler_, *trust_, request);
        co_return co_await transfer.answer;
    }

    void poll() override {
        int running = 0, left = 0;
        curl_multi_perform(multi_, &running);
        while (CURLMsg* message = curl_multi_info_read(multi_, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            Transfer* transfer = nullptr;
            // Gives back the pointer that describe stored with CURLOPT_PRIVATE.
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            transfer->finish(message->data.result);
        }
    }

private:
    Scheduler& scheduler_;
    std::shared_ptr<const Trust> trust_;
    CURLM* multi_;
};

}  // namespace

std::unique_ptr<Http> make_http(Scheduler& scheduler, const ClientOptions& options) {
    // Static, so libcurl is started once, however many clients are made.
    static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
    check(started == CURLE_OK, "libcurl starts");
    return std::make_unique<CurlHttp>(scheduler, options);
}

}  // namespace engine
