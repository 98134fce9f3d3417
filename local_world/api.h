#pragma once
// The game's HTTP API: each path is a function from a request to a reply. Connections, cookies and headers are the
// server's business (server.h).
#include <boost/asio/awaitable.hpp>
#include <boost/asio/thread_pool.hpp>

#include "engine/base/random.h"
#include "local_world/api_settings.h"
#include "local_world/newcomers.h"
#include "local_world/rate_limit.h"
#include "local_world/registrations.h"
#include "local_world/requests.h"
#include "local_world/tickets.h"
#include "local_world/world.h"

namespace local_world {

struct ApiRequest {
    std::string method, path;
    std::string origin;    // where the game came from and goes on to, "https://localhost:7443"
    std::string token;     // of the session, empty without one
    std::string known_by;  // digest of the session that this browser last signed in with, also when it has ended
    bool at_home = true;   // from this machine itself: nobody else is a game master
    engine::Json body;
    std::string_view raw;  // the same as it came, for the paths that take it so
};

class Api {
public:
    struct Parts {
        World& world;
        Store& store;
        Tickets& tickets;
        const Requests& requests;
    };
    // Sessions go by the time of day as it is: when a wrong clock is put right, they are valid again.
    Api(ApiSettings settings, const engine::Clock& time_of_day, const Parts& parts, Newcomers newcomers,
        engine::Random random);

    boost::asio::awaitable<ApiReply> answer(const ApiRequest& request);
    // Before the body is read: whether they may send one of so many bytes. Only small ones come unasked.
    ApiReply admit(const ApiRequest& head, std::uint64_t bytes);
    static constexpr std::uint64_t unasked_body = 1024, usual_body = 8 * 1024, masters_body = 64 * 1024;

    const ApiSettings& settings() const { return settings_; }
    Result<std::int64_t> account_of(const std::string& token);  // 0 for a session that is over

private:
    using Reply = boost::asio::awaitable<ApiReply>;
    struct Caller {
        const ApiRequest& request;
        Account account;
        std::string text(std::string_view key) const { return engine::text_or(request.body, key); }
    };
    struct Route {
        std::string_view method, path;
        Reply (Api::*answer)(Caller);
    };
    static const std::vector<Route> routes;

    ApiReply recognise(const ApiRequest& request, Account& account);  // else why not
    Result<Account> read_account(std::int64_t id, const ApiRequest& request);
    Session new_session(std::int64_t account) const {
        return {account, time_of_day_.unix_msec() + settings_.session_msec};
    }
    Result<std::int64_t> new_guest();  // its account
    ApiReply open_session(const ApiRequest& request);
    ApiReply sign_in_as(std::int64_t account, const ApiRequest& request, engine::Json body);

    // api.cpp
    Reply multiplayer_config(Caller caller);
    Reply world_ticket(Caller caller);
    Reply renew_session(Caller caller);
    Reply account(Caller caller);
    Reply wardrobe(Caller caller);
    Reply model_rig(Caller caller);
    Reply character_name(Caller caller);
    Reply solid_actors(Caller caller);
    // api_sign_in.cpp
    Reply sign_in(Caller caller);
    Reply sign_out(Caller caller);
    Reply email_entry(Caller caller);
    Reply start_registration(Caller caller);
    Reply finish_registration(Caller caller);
    Reply linked_logins(Caller caller);
    Reply start_link(Caller caller);
    Reply finish_link(Caller caller);
    boost::asio::awaitable<bool> password_fits(std::string password, std::string hash);
    boost::asio::awaitable<std::string> hashed(std::string password);
    ApiReply send_code_to(const std::string& email, std::int64_t asked_by, std::string_view stage);

    ApiSettings settings_;
    const engine::Clock& time_of_day_;
    World& world_;
    Store& store_;
    Tickets& tickets_;
    const Requests& requests_;
    Newcomers newcomers_;
    engine::Random random_;
    Registrations registrations_;
    RateLimit<> password_tries_{8, 5 * 60'000}, crowd_tries_{200, 5 * 60'000}, codes_sent_{5, 10 * 60'000};
    RateLimit<std::int64_t> codes_asked_for_{10, 10 * 60'000};  // by account
    boost::asio::thread_pool hashers_{2};
};

engine::Json profile(const Account& account);

}  // namespace local_world
