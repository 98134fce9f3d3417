#include "local_world/api.h"

#include "engine/base/digest.h"

namespace local_world {

using engine::Json;

namespace {

bool is_character_name(std::string_view name) {
    const auto allowed = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_';
    };
    return name.size() >= 3 && name.size() <= 18 && std::ranges::all_of(name, allowed);
}

}  // namespace

Json profile(const Account& account) {
    return {{"id", fmt::format("account-{}", account.id)},
            {"role", account.role},
            {"registered", account.registered()},
            {"saveMode", account.registered() ? "account" : "browser"}};
}

const std::vector<Api::Route> Api::routes = {
    {"POST", "/api/multiplayer-config", &Api::multiplayer_config},
    {"POST", "/api/world-ticket", &Api::world_ticket},
    {"POST", "/api/session/renew", &Api::renew_session},
    {"POST", "/api/account", &Api::account},
    {"POST", "/api/wardrobe", &Api::wardrobe},
    {"GET", "/api/model-rig", &Api::model_rig},
    {"POST", "/api/character-name", &Api::character_name},
    {"POST", "/api/world/solid-actors", &Api::solid_actors},
    {"POST", "/api/sign-in", &Api::sign_in},
    {"POST", "/api/sign-out", &Api::sign_out},
    {"POST", "/api/email/entry", &Api::email_entry},
    {"POST", "/api/register/email/start", &Api::start_registration},
    {"POST", "/api/register/email/finish", &Api::finish_registration},
    {"POST", "/api/account/linked-logins", &Api::linked_logins},
    {"POST", "/api/account/email-link/start", &Api::start_link},
    {"POST", "/api/account/email-link/finish", &Api::finish_link},
};

Api::Api(ApiSettings settings, const engine::Clock& time_of_day, const Parts& parts, Newcomers newcomers,
         engine::Random random)
    : settings_(std::move(settings)),
      time_of_day_(time_of_day),
      world_(parts.world),
      store_(parts.store),
      tickets_(parts.tickets),
      requests_(parts.requests),
      newcomers_(std::move(newcomers)),
      random_(random) {}

Api::Reply Api::answer(const ApiRequest& request) {
    if (request.path == "/api/session")
        co_return request.method == "POST" ? open_session(request) : refusal(405, "Unknown method");
    const auto route = std::ranges::find_if(routes, [&](const Route& each) { return each.path == request.path; });
    const Requests::Methods* methods = requests_.find(request.path);
    const Requests::Below* below = request.method == "POST" ? requests_.find_below(request.path) : nullptr;
    if (route == routes.end() && !methods && !below) co_return refusal(404, "Unknown path");
    const bool known = below || (methods ? methods->contains(request.method) : route->method == request.method);
    if (!known) co_return refusal(405, "Unknown method");

    Account account;
    if (ApiReply stranger = recognise(request, account); stranger.status != 200) co_return stranger;
    if (below) {
        if (!account.game_master()) co_return masters_only();
        co_return below->answer(account, std::string_view(request.path).substr(below->path.size()), request.raw);
    }
    if (methods) co_return methods->at(request.method)(account, request.body);
    const Caller caller{request, account};
    co_return co_await (this->*route->answer)(caller);
}

ApiReply Api::admit(const ApiRequest& head, std::uint64_t bytes) {
    Account account;
    if (ApiReply stranger = recognise(head, account); stranger.status != 200) return stranger;
    const Requests::Below* below = requests_.find_below(head.path);
    if (below && !account.game_master()) return masters_only();
    const std::uint64_t room = below ? below->largest_body : account.game_master() ? masters_body : usual_body;
    return bytes <= room ? ApiReply() : refusal(413, "Too long");
}

ApiReply Api::recognise(const ApiRequest& request, Account& account) {
    const Result<std::int64_t> id = account_of(request.token);
    if (!id) return broken(id.error());
    if (!*id) return refusal(401, "Session expired");
    Result<Account> found = read_account(*id, request);
    if (!found) return broken(found.error());
    account = std::move(*found);
    return {};
}

Result<std::int64_t> Api::account_of(const std::string& token) {
    if (!is_hexadecimal(token, 64)) return std::int64_t{0};
    const auto session = store_.session(engine::sha256_hex(token));
    if (!session) return Error{session.error()};
    return *session && (*session)->expires_at > time_of_day_.unix_msec() ? (*session)->account : 0;
}

Result<Account> Api::read_account(std::int64_t id, const ApiRequest& request) {
    Result<Account> account = store_.account(id);
    if (!account) return account;
    if (request.at_home && settings_.all_masters) account->role = "game_master";
    if (!request.at_home && account->game_master()) account->role = account->registered() ? "player" : "guest";
    return account;
}

Result<std::int64_t> Api::new_guest() {
    Result<std::int64_t> created = Error{"no name was free"};
    for (int taken = 0; taken < 5 && !created; ++taken)
        created = store_.create_guest(newcomers_.character(random_, taken), newcomers_.items(random_), world_.now());
    return created;
}

// Whoever comes without a session gets one as a guest; whoever has one keeps it for longer. Browsers don't show theirs
// when a link on another site leads here: it would be replaced, if links could ask for one.
ApiReply Api::open_session(const ApiRequest& request) {
    const Result<std::int64_t> known = account_of(request.token);
    if (!known) return broken(known.error());
    std::int64_t id = *known;
    std::string token = request.token;
    if (!id) {
        token = random_token();
        const Result<std::int64_t> created = new_guest();
        if (!created) return broken(created.error());
        id = *created;
    }
    if (const auto put = store_.put_session(engine::sha256_hex(token), new_session(id)); !put)
        return broken(put.error());
    const Result<Account> account = read_account(id, request);
    if (!account) return broken(account.error());
    return {200, profile(*account), token};
}

Api::Reply Api::multiplayer_config(Caller caller) {
    const Json body = {{"uri", caller.request.origin}, {"database", settings_.database}};
    co_return ApiReply{200, body, {}};
}

Api::Reply Api::world_ticket(Caller caller) {
    const std::string identity = caller.text("identityKey");
    if (!is_hexadecimal(identity, 64)) co_return refusal(400, "Malformed identity");
    const Json body = {{"ticket", tickets_.issue(caller.account.id, identity, world_.now())}};
    co_return ApiReply{200, body, {}};
}

Api::Reply Api::renew_session(Caller caller) {
    const std::string& token = caller.request.token;
    const Session session = new_session(caller.account.id);
    if (const auto put = store_.put_session(engine::sha256_hex(token), session); !put) co_return broken(put.error());
    const Json body = {{"serverTime", session.expires_at - settings_.session_msec},
                       {"expiresAt", session.expires_at},
                       {"account", profile(caller.account)}};
    co_return ApiReply{200, body, token};
}

Api::Reply Api::account(Caller caller) { co_return ApiReply{200, profile(caller.account), {}}; }

Api::Reply Api::wardrobe(Caller caller) {
    if (!caller.account.game_master()) co_return masters_only();
    if (caller.text("action") != "load") co_return refusal(400, "Unknown action");
    const Json body = {{"settings", {{"character", ""}}}};
    co_return ApiReply{200, body, {}};
}

Api::Reply Api::model_rig(Caller) {
    constexpr std::string_view model = "brackenfold-base-v21";
    const Json rig = {{"modelId", model}, {"modelSha256", engine::sha256_hex(model)}, {"edits", Json::array()}};
    const Json body = {{"rig", rig}};
    co_return ApiReply{200, body, {}};
}

Api::Reply Api::character_name(Caller caller) {
    const Result<Character> character = store_.character(caller.account.id);
    if (!character) co_return broken(character.error());
    Json body = {{"name", character->name}, {"registered", caller.account.registered()}};
    const std::string action = caller.text("action");
    if (action == "read") co_return ApiReply{200, body, {}};
    if (action != "rename") co_return refusal(400, "Unknown action");

    const std::string name = caller.text("name");
    if (!caller.account.registered()) co_return refusal(403, "Register an account to choose a unique name.");
    if (!is_character_name(name)) co_return refusal(400, "3–18 letters, digits or underscores. Names are unique.");
    if (caller.text("expectedName") != character->name)
        co_return refusal(409, "Your name has changed meanwhile. Open the bag again to see it.");
    const Result<bool> taken = store_.is_mistakable(name, caller.account.id, newcomers_.taken_names());
    if (!taken) co_return broken(taken.error());
    if (name != character->name && (*taken || !store_.rename(caller.account.id, name)))
        co_return refusal(409, "This name is taken. Try another.");
    body["changed"] = name != character->name;
    body["name"] = name;
    co_return ApiReply{200, body, {}};
}

// There is none here.
Api::Reply Api::solid_actors(Caller) {
    const Json body = {{"actors", Json::array()}};
    co_return ApiReply{200, body, {}};
}

}  // namespace local_world
