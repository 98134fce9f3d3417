// The ways into an account.
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/use_awaitable.hpp>

#include "engine/base/digest.h"
#include "engine/base/utf8.h"
#include "local_world/api.h"

namespace local_world {

using engine::Json;
namespace asio = boost::asio;

namespace {

constexpr std::size_t shortest_password = 12, longest_password = 128;

// Without the blanks around it; empty for what can't be an address.
std::string email_in(std::string text) {
    while (!text.empty() && text.back() == ' ') text.pop_back();
    text.erase(0, text.find_first_not_of(' '));
    const std::size_t at = text.find('@');
    const bool plausible = text.size() <= 254 && at != std::string::npos && at > 0 && at + 1 < text.size() &&
                           text.find('@', at + 1) == std::string::npos &&
                           std::ranges::all_of(text, [](char c) { return c > ' ' && c < 127; });
    if (!plausible) return {};
    std::ranges::transform(text, text.begin(),
                           [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; });
    return text;
}

bool fits_as_password(std::string_view text) {
    return engine::first_characters(text, shortest_password - 1) != text &&
           engine::first_characters(text, longest_password) == text;
}

constexpr std::string_view bad_email = "Enter a valid email address.";
constexpr std::string_view too_many = "Too many attempts. Try again in a few minutes.";
constexpr std::string_view wrong_password = "Email or password isn't right. Check both and try again.";
constexpr std::string_view taken = "This address has an account already. Sign in instead.";

}  // namespace

// Hashing takes a tenth of a second: the world must not wait for it.
asio::awaitable<bool> Api::password_fits(std::string password, std::string hash) {
    auto work = [](std::string given, std::string known) -> asio::awaitable<bool> {
        co_return password_matches(given, known);
    };
    co_return co_await asio::co_spawn(hashers_, work(std::move(password), std::move(hash)), asio::use_awaitable);
}

asio::awaitable<std::string> Api::hashed(std::string password) {
    auto work = [](std::string given, PasswordCost cost) -> asio::awaitable<std::string> {
        co_return hash_password(given, cost);
    };
    co_return co_await asio::co_spawn(hashers_, work(std::move(password), settings_.password_cost),
                                      asio::use_awaitable);
}

// Always with a new token: one that somebody planted before must not lead into the account.
ApiReply Api::sign_in_as(std::int64_t account, const ApiRequest& request, Json body) {
    const std::string token = random_token();
    const auto put = store_.put_session(engine::sha256_hex(token), new_session(account));
    if (!put) return broken(put.error());
    const Result<Account> signed_in = read_account(account, request);
    if (!signed_in) return broken(signed_in.error());
    body["account"] = profile(*signed_in);
    return {200, std::move(body), token, true};
}

ApiReply Api::send_code_to(const std::string& email, std::int64_t asked_by, std::string_view stage) {
    const std::int64_t now = world_.now();
    const Result<bool> stranger = store_.is_stranger(asked_by);
    if (!stranger) return broken(stranger.error());
    if (!codes_asked_for_.allows(asked_by, now) || (*stranger && !codes_sent_.allows(email, now)))
        return refusal(429, too_many);
    const Registrations::Started started = registrations_.start(email, now);
    if (settings_.send_code) settings_.send_code(email, started.code);
    return {200, {{"ok", true}, {"stage", stage}, {"nonce", started.nonce}}, {}};
}

Api::Reply Api::sign_in(Caller caller) {
    const std::string email = email_in(caller.text("email"));
    const auto login = store_.login(email);
    if (!login) co_return broken(login.error());
    if (!*login) co_return refusal(403, wrong_password);
    const Login known = **login;
    const auto last = store_.session(caller.request.known_by);
    if (!last) co_return broken(last.error());
    const bool was_here = *last && (*last)->account == known.account;
    // Whoever guesses is stopped soon, the owner in a browser that is new to the account only by a crowd of them.
    const std::string guesser =
        fmt::format("{} {}", was_here ? caller.request.known_by : fmt::to_string(caller.account.id), email);
    if (!password_tries_.allows(guesser, world_.now()) || (!was_here && !crowd_tries_.allows(email, world_.now())))
        co_return refusal(429, too_many);
    const bool fits = co_await password_fits(caller.text("password"), known.password_hash);
    if (!fits) co_return refusal(403, wrong_password);
    password_tries_.forgive(guesser);
    // Another window of that browser would play on as the guest, with this account's things.
    if (Visitor* guest = caller.account.registered() ? nullptr : world_.visitor_of(caller.account.id))
        world_.hang_up(*guest, Goodbye::taken_over, "Signed in to an account");
    const Json body = {{"ok", true}, {"stage", "signed_in"}};
    co_return sign_in_as(known.account, caller.request, body);
}

// An address that nobody has yet begins a registration.
Api::Reply Api::email_entry(Caller caller) {
    const std::string email = email_in(caller.text("email"));
    if (email.empty()) co_return refusal(400, bad_email);
    const auto login = store_.login(email);
    if (!login) co_return broken(login.error());
    if (!*login) co_return send_code_to(email, caller.account.id, "verify_email");
    co_return co_await sign_in(caller);
}

Api::Reply Api::start_registration(Caller caller) {
    const std::string email = email_in(caller.text("email"));
    if (email.empty()) co_return refusal(400, bad_email);
    const auto login = store_.login(email);
    if (!login) co_return broken(login.error());
    if (*login) co_return refusal(409, taken);
    co_return send_code_to(email, caller.account.id, "verify_email");
}

// A guest keeps the character; a player who is signed in gets another account with a new one.
Api::Reply Api::finish_registration(Caller caller) {
    const std::string password = caller.text("password"), nonce = caller.text("nonce");
    if (!fits_as_password(password)) co_return refusal(400, "Choose a password of 12 to 128 characters.");
    const Result<std::string> email = registrations_.check(nonce, caller.text("code"), world_.now());
    if (!email) co_return refusal(403, email.error());
    const std::string hash = co_await hashed(password);

    std::int64_t account = caller.account.id;
    if (caller.account.registered()) {
        const Result<std::int64_t> created = new_guest();
        if (!created) co_return broken(created.error());
        account = *created;
    }
    if (!store_.set_login(account, *email, hash)) co_return refusal(409, taken);
    registrations_.finish(nonce);
    if (const auto ended = store_.end_sessions_of(account); !ended) co_return broken(ended.error());
    const Json body = {{"ok", true}};
    co_return sign_in_as(account, caller.request, body);
}

Api::Reply Api::sign_out(Caller caller) {
    const auto ended = store_.end_session(engine::sha256_hex(caller.request.token));
    if (!ended) co_return broken(ended.error());
    if (Visitor* visitor = world_.visitor_of(caller.account.id))
        world_.hang_up(*visitor, Goodbye::refused, "Signed out");
    const Json body = {{"ok", true}};
    co_return ApiReply{200, body, ""};
}

Api::Reply Api::linked_logins(Caller caller) {
    Json logins = Json::array();
    if (caller.account.registered()) logins.push_back({{"kind", "email"}, {"email", caller.account.email}});
    const Json body = {{"logins", logins}};
    co_return ApiReply{200, body, {}};
}

Api::Reply Api::start_link(Caller caller) {
    if (caller.account.registered())
        co_return refusal(409, "This account has an address already. Sign out to use another.");
    co_return co_await start_registration(caller);
}

Api::Reply Api::finish_link(Caller caller) {
    if (caller.account.registered())
        co_return refusal(409, "This account has an address already. Sign out to use another.");
    co_return co_await finish_registration(caller);
}

}  // namespace local_world
