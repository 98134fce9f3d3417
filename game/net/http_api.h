#pragma once
// Requests to the game's services: one way for all of them, with the session cookie, and with replies dropped that
// come after the state they were made for.
#include "engine/net/http.h"
#include "game/net/account.h"
#include "game/net/auth_flow.h"
#include "game/net/cookie_holder.h"
#include "game/net/session.h"

namespace game {

struct ServiceOptions {
    std::string origin;                             // "https://…" without a path
    bool browser_keeps_cookie = false;              // in a page neither cookie nor origin are ours to send
    SecureSessionPlugin* secure_session = nullptr;  // the device's store, where it has one
};

class HttpApi {
public:
    HttpApi(engine::Scheduler& scheduler, engine::Http& http, ServiceOptions options);

    engine::Task<ApiResult> request(std::string path, engine::Json body, std::string method, int auth_token);

    Session session;
    CookieHolder secure_session;
    AuthFlow auth_flow;
    Account account;

    const std::string& origin() const { return options_.origin; }
    bool browser_keeps_cookie() const { return options_.browser_keeps_cookie; }

private:
    using Headers = std::vector<std::pair<std::string, std::string>>;
    struct Reply;    // wiped when it goes
    struct Context;  // what a reply must still find as its request left it
    struct Wording;  // how failures of an account request read

    engine::Task<ApiResult> plain_request(std::string path, engine::Json body, std::string method, int auth_token);
    engine::Task<ApiResult> browser_request(std::string path, engine::Json body, std::string method, int auth_token);
    engine::Task<ApiResult> register_by_email(std::string path, engine::Json body, std::string method, int auth_token);
    engine::Task<ApiResult> link_account(std::string path, engine::Json body, std::string method, int auth_token);
    // With the cookie of the sign-in attempt. The reply stays open for its cookies.
    engine::Task<ApiResult> account_request(std::string path, engine::Json body, std::string method, int auth_token,
                                            Wording wording, Reply& reply);
    engine::Task<> exchange(std::string path, engine::Json body, std::string method, Headers headers, Reply& reply);
    ApiResult accept(const std::string& path, engine::Json data);
    engine::Task<> forget_session();
    bool current(const Context& context) const;

    engine::Http& http_;
    ServiceOptions options_;
};

std::string serialize_api_body(const engine::Json& body);  // sorted keys; nothing for null
bool valid_session_lease(const engine::Json& data);

}  // namespace game
