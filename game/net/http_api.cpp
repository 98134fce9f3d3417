/*
 * Sends the requests of the game to its service and applies what the replies say about cookie,
 * session and account. request picks one of several ways by path, token and whether the browser
 * keeps the cookie. Each way notes the session at the start and asks after its waits whether it is
 * still the same, since a sign-out or another sign-in may have happened meanwhile. Replies that
 * pass go through accept, which hands them to the account.
 */
#include "game/net/http_api.h"

#include <algorithm>

#include "game/net/http_reply.h"

namespace game {

using engine::Guard;
using engine::Json;
using engine::Task;

namespace {

constexpr double request_timeout = 15, renewal_timeout = 12;  // seconds
constexpr std::size_t largest_reply = 1 << 20;                // it is read between two frames

constexpr std::string_view registration_paths[] = {"/api/register/email/start", "/api/register/email/finish",
                                                   "/api/email/entry"};
constexpr std::string_view link_paths[] = {"/api/account", "/api/account/linked-logins",
                                           "/api/account/email-link/start", "/api/account/email-link/finish"};

template <std::size_t count>
bool contains(const std::string_view (&paths)[count], const std::string& path) {
    return std::find(paths, paths + count, path) != paths + count;
}
bool signs_in(const std::string& path) { return path == "/api/sign-in" || path == "/api/wallet-sign-in"; }
// The path is joined to the origin to form the address, so a line break in it is refused before
// anything is sent.
bool valid_path(const std::string& path) {
    return path.starts_with("/api/") && path.find_first_of("\r\n") == std::string::npos;
}
// Callers can rely on an object: a bare list [1, 2] becomes {"value": [1, 2]}.
Json as_object(Json reply) {
    if (reply.is_object()) return reply;
    Json wrapped = Json::object();
    wrapped["value"] = std::move(reply);
    return wrapped;
}

}  // namespace

// Null means no body at all, not the JSON word null.
std::string serialize_api_body(const Json& body) {
    return body.is_null() ? "" : engine::write_json(body, engine::JsonStyle::sorted);
}

bool valid_session_lease(const Json& data) {
    const Json *now = engine::find(data, "serverTime"), *end = engine::find(data, "expiresAt");
    const auto from = now ? engine::as_number(*now) : std::nullopt, to = end ? engine::as_number(*end) : std::nullopt;
    // Both times must be numbers and the end strictly later: 100 to 160 is a lease, 100 to 100 is
    // none.
    return from && to && *to > *from;
}

HttpApi::HttpApi(engine::Scheduler& scheduler, engine::Http& http, ServiceOptions options)
    : secure_session(scheduler, options.secure_session),
      auth_flow(session, secure_session),
      http_(http),
      options_(std::move(options)) {}

// The order of the tests matters. Registration goes its own way with any token and in either
// cookie mode. The link paths do so only within an attempt: "/api/account" with token 0 is an
// ordinary request.
Task<ApiResult> HttpApi::request(std::string path, Json body, std::string method, int auth_token) {
    if (contains(registration_paths, path))
        return register_by_email(std::move(path), std::move(body), std::move(method), auth_token);
    if (auth_token > 0 && contains(link_paths, path))
        return link_account(std::move(path), std::move(body), std::move(method), auth_token);
    if (options_.browser_keeps_cookie)
        return browser_request(std::move(path), std::move(body), std::move(method), auth_token);
    return plain_request(std::move(path), std::move(body), std::move(method), auth_token);
}

// Within a sign-in attempt its token decides, otherwise the generation of the session. The account
// must be unchanged in both cases.
bool HttpApi::current(const Context& context) const {
    if (!context.account.holds()) return false;
    return context.auth_token > 0 ? auth_flow.current(context.auth_token) : context.world.holds();
}

Task<> HttpApi::exchange(std::string path, Json body, std::string method, Headers headers, Reply& reply) {
    engine::HttpRequest request{.method = std::move(method),
                                .url = options_.origin + path,
                                .headers = std::move(headers),
                                .body = serialize_api_body(body),
                                .timeout_seconds = path == "/api/session/renew" ? renewal_timeout : request_timeout,
                                .largest_reply = largest_reply};
    // Wiped only after the request above has its serialized text, and before the wait, so this
    // copy does not lie in memory for as long as the service takes.
    engine::wipe(body);  // it may hold a password
    // Fills only the base part of the reply, which is what the transport returns.
    static_cast<engine::HttpReply&>(reply) = co_await http_.send(std::move(request));
}

Task<> HttpApi::forget_session() {
    engine::wipe(session.cookie);
    co_await secure_session.clear();
}

Task<ApiResult> HttpApi::plain_request(std::string path, Json body, std::string method, int auth_token) {
    const bool signs_out = path == "/api/sign-out";
    // A request with a token gets here only to sign in; with any other path it is cancelled.
    if (auth_token > 0 && (path != "/api/sign-in" || !auth_flow.current(auth_token))) co_return ApiResult::cancelled();
    // Closes an open attempt first, so that its reply cannot sign the player in again after the
    // sign-out.
    if (signs_out) auth_flow.cancel();
    if (!valid_path(path)) co_return ApiResult::failure("Invalid service path");

    Context context{Guard(session.generation), Guard(session.session_epoch), auth_token};
    if (auth_token > 0) {
        const auto prepared = co_await auth_flow.prepare_cookie(auth_token);
        if (!prepared) co_return ApiResult::failure(prepared.error());
    } else {
        std::string prepared = co_await secure_session.prepare(session.cookie);
        if (!context.world.holds()) co_return ApiResult::cancelled();
        session.cookie = std::move(prepared);
    }
    // Renewed together with the cookie that goes into the headers, so from here on the guard
    // stands for the account in whose name the request is sent.
    context.account = Guard(session.session_epoch);
    Headers headers{{"Origin", options_.origin}, {"Content-Type", "application/json"}};
    if (!session.cookie.empty()) headers.emplace_back("Cookie", session.cookie);
    // The headers already have their copy of the cookie, so the service still learns which session
    // to end. Advancing the epoch makes other requests of the old account void, and this one needs
    // a new guard to go on.
    if (signs_out) {  // the session is forgotten here whatever the service answers
        session.session_epoch.advance();
        context.account = Guard(session.session_epoch);
        co_await forget_session();
    }
    if (!current(context)) co_return ApiResult::cancelled();

    Reply reply;
    co_await exchange(path, std::move(body), std::move(method), std::move(headers), reply);
    if (!current(context)) co_return ApiResult::cancelled();
    if (!reply.answered()) co_return reply.missing();
    Json data = reply.json();
    // Checked before the headers are used, so a renewal without a proper lease does not replace
    // the cookie.
    if (path == "/api/session/renew" && reply.status == 200 && !valid_session_lease(data))
        co_return ApiResult::failure("Invalid session lease");

    // A 401 means that the session is no longer accepted, except on the sign-in paths, where it
    // concerns the attempt and leaves the present account alone. The epoch does not move here, so
    // the caller still gets the failure with its status below.
    if (!signs_out && reply.status == 401 && !signs_in(path)) {
        account.forget(true);
        co_await forget_session();
    } else if (!signs_out && reply.accepted() && auth_token > 0) {
        const auto accepted = co_await auth_flow.accept_headers(std::move(reply.headers), auth_token);
        if (!accepted) co_return ApiResult::failure(accepted.error());
        // accept_headers has advanced the epoch. With the old guard the check below would report a
        // completed sign-in as cancelled.
        context.account = Guard(session.session_epoch);
    } else if (!signs_out && reply.accepted()) {
        // Without a token nobody else advances the epoch for a sign-in. It happens before the
        // wait, so that requests of the former account are already void while the cookie is
        // stored.
        if (signs_in(path)) session.session_epoch.advance();
        context.account = Guard(session.session_epoch);
        session.cookie = co_await secure_session.accept_headers(std::move(reply.headers), session.cookie);
    }
    // Asked once more because each branch above may have waited for the store.
    if (!current(context)) co_return ApiResult::cancelled();
    if (!reply.accepted()) co_return ApiResult::failure(error_of(data, "Service unavailable"), reply.status);
    co_return accept(path, std::move(data));
}

ApiResult HttpApi::accept(const std::string& path, Json data) {
    // A reply can carry an error in spite of a good status; it then fails and never reaches the
    // account.
    if (engine::find(data, "_error")) return ApiResult::failure(engine::text_or(data, "_error"));
    ApiResult result{.data = as_object(std::move(data))};
    // The epoch is read only now. After a sign-in it is the new one, so the projection does not
    // mix the profile with that of the former account.
    account.route(path, result.data, session.session_epoch.value());
    return result;
}

// Sends neither cookie nor origin, since the browser adds these itself. For the same reason there
// are no headers to take a cookie from afterwards, and only the epoch and the account are kept up
// to date.
Task<ApiResult> HttpApi::browser_request(std::string path, Json body, std::string method, int auth_token) {
    if (!valid_path(path)) co_return ApiResult::failure("Invalid service path");
    if (auth_token > 0 && !auth_flow.current(auth_token)) co_return ApiResult::cancelled();
    const Context context{Guard(session.generation), Guard(session.session_epoch), auth_token};
    Headers headers{{"Content-Type", "application/json"}};
    Reply reply;
    co_await exchange(path, std::move(body), std::move(method), std::move(headers), reply);
    if (!current(context)) co_return ApiResult::cancelled();
    if (!reply.answered()) co_return reply.missing();
    Json data = reply.json();
    if (reply.status == 401 && !signs_in(path)) account.forget(true);
    if (!reply.accepted()) co_return ApiResult::failure(error_of(data, "Service unavailable"), reply.status);
    // Reached only with an accepted reply, so a refused sign-out leaves the session as it was,
    // unlike in plain_request. It has to come before accept, which passes the epoch on to the
    // account.
    if (signs_in(path) || path == "/api/sign-out") session.session_epoch.advance();
    co_return accept(path, std::move(data));
}

}  // namespace game
