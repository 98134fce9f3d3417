// Requests of a sign-in attempt: registration and entry by e-mail, and the linking of logins.
#include "game/net/http_reply.h"

namespace game {

using engine::Json;
using engine::Task;

namespace {

// Gives the account only if the reply says ok and the account itself says registered; otherwise
// null. The pointer leads into reply, which must outlive it.
const Json* registered_account(const Json& reply) {
    const Json* account = engine::find(reply, "account");
    const bool registered = account && account->is_object() && engine::bool_or(*account, "registered", false);
    return registered && engine::bool_or(reply, "ok", false) ? account : nullptr;
}

}  // namespace

// Runs one step of a registration and signs the player in if that step completes it. The token is
// checked again after each wait on the browser's way, while account_request and accept_headers do
// so themselves on the other.
Task<ApiResult> HttpApi::register_by_email(std::string path, Json body, std::string method, int auth_token) {
    if (!auth_flow.current(auth_token)) co_return ApiResult::cancelled();
    Reply reply;
    ApiResult result;
    if (options_.browser_keeps_cookie) {
        result = co_await browser_request(path, std::move(body), std::move(method), auth_token);
        if (!auth_flow.current(auth_token)) co_return ApiResult::cancelled();
    } else {
        const Wording wording{"Session is not ready. Reopen the welcome screen.", "Registration service unavailable",
                              "Registration unavailable"};
        result = co_await account_request(path, std::move(body), std::move(method), auth_token, wording, reply);
    }
    // Other steps, such as the start or an entry whose stage is not yet "signed_in", hand back
    // their result and leave session and account untouched.
    const bool admits = path == "/api/register/email/finish" ||
                        (path == "/api/email/entry" && engine::text_or(result.data, "stage") == "signed_in");
    if (!result || !admits) co_return result;

    const Json* signed_in = registered_account(result.data);
    if (!signed_in)
        co_return ApiResult::failure(options_.browser_keeps_cookie ? "Invalid sign-in response"
                                                                   : "Invalid registration response");
    // Where the browser keeps the cookie, only the epoch is left to advance. Elsewhere
    // accept_headers takes the cookie out of the reply's headers and advances the epoch itself.
    if (options_.browser_keeps_cookie) {
        session.session_epoch.advance();
    } else {
        const auto accepted = co_await auth_flow.accept_headers(std::move(reply.headers), auth_token);
        if (!accepted) co_return ApiResult::failure(accepted.error());
    }
    // Comes after the epoch has advanced, so that the next profile is not merged with one from
    // before the sign-in. signed_in still points into result.data here, which is why result is
    // returned only afterwards.
    account.registered(*signed_in);
    co_return result;
}

Task<ApiResult> HttpApi::link_account(std::string path, Json body, std::string method, int auth_token) {
    if (!auth_flow.current(auth_token)) co_return ApiResult::cancelled();
    if (options_.browser_keeps_cookie)
        co_return co_await browser_request(std::move(path), std::move(body), std::move(method), auth_token);
    // Without a text for a missing cookie, account_request goes ahead even when the cookie is
    // empty.
    const Wording wording{nullptr, "Account service unavailable", "Account service unavailable"};
    Reply reply;
    co_return co_await account_request(std::move(path), std::move(body), std::move(method), auth_token, wording, reply);
}

// The reply belongs to the caller, since a registration still needs its headers after the JSON has
// been taken out. The caller must keep it alive until this task ends.
Task<ApiResult> HttpApi::account_request(std::string path, Json body, std::string method, int auth_token,
                                         Wording wording, Reply& reply) {
    // Taken before the first wait, so a change of session while the cookie is prepared or the
    // request is under way makes the answer void.
    const engine::Guard account_then(session.session_epoch);
    auto cookie = co_await auth_flow.prepare_cookie(auth_token);
    if (!cookie) co_return ApiResult::failure(cookie.error());
    if (cookie->empty() && wording.no_cookie) co_return ApiResult::failure(wording.no_cookie);
    Headers headers{{"Origin", options_.origin}, {"Content-Type", "application/json"}, {"Cookie", std::move(*cookie)}};
    co_await exchange(std::move(path), std::move(body), std::move(method), std::move(headers), reply);
    // Asked before anything in the reply, so that an abandoned attempt ends as cancelled and not
    // with an error message for the player.
    if (!auth_flow.current(auth_token) || !account_then.holds()) co_return ApiResult::cancelled();
    if (!reply.answered()) co_return reply.missing();
    Json data = reply.json();  // looked at before the status: a gateway's error page is no answer of the service
    if (!data.is_object()) co_return ApiResult::failure(wording.no_object);
    if (!reply.accepted()) co_return ApiResult::failure(error_of(data, wording.refused), reply.status);
    co_return ApiResult{.data = std::move(data)};
}

}  // namespace game
