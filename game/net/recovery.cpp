/*
 * Keeps what is needed to judge whether a lost world connection may be tried again and how long to
 * wait. Results of service requests pass through classify, which may set terminal_failure; while
 * that is set, retryable says no. Admission to the world remembers the account and starts the
 * delays afresh. Later session replies are held against that account, until signed_out forgets it.
 */
#include "game/net/recovery.h"

#include <algorithm>

namespace game {

namespace {

constexpr char policy_file[] = "ports/seamless-session-v1/policy-v1.json";
// For other paths, classify leaves a 401 or 403 without effect on coming back.
constexpr std::string_view tracked_paths[] = {"/api/session",          "/api/multiplayer-config",
                                              "/api/minigames/status", "/api/minigames/return",
                                              "/api/world-ticket",     "/api/session/renew"};
template <class List, class Value>
bool contains(const List& list, const Value& value) {
    return std::find(std::begin(list), std::end(list), value) != std::end(list);
}

// The policy names endings by what the player once read then.
constexpr std::pair<std::string_view, Ending> named_endings[] = {
    {"Disconnected · tap Connect to retry", Ending::closed},      {"World connection timed out", Ending::too_slow},
    {"World response timed out · reconnect", Ending::unanswered}, {"World send failed", Ending::unsent},
    {"Unable to connect world socket", Ending::unopened},         {"Paused · reconnect to resume", Ending::paused},
};

constexpr const char* session_expired = "Session expired · sign in again";

}  // namespace

// A failed request counts as transient whatever the policy says. Ending::decided has no entry in
// named_endings, so it can be retried only if its reason is listed as text.
engine::Result<RecoveryPolicy> RecoveryPolicy::load(const engine::Package& package) {
    return engine::read_document(package, policy_file, [](const engine::JsonReader& json) {
        const engine::JsonReader recovery = json["recovery"];
        RecoveryPolicy policy{.admission_timeout_ms = recovery["admissionTimeoutMs"].integer(),
                              .transient_endings = {Ending::failed_request},
                              .jitter = recovery["jitter"].number(),
                              .foreground_presence_ms = json["session"]["foregroundPresenceMs"].integer()};
        for (std::string& reason : recovery["transientReasons"].texts()) {
            const auto* named = std::ranges::find(named_endings, reason, &std::pair<std::string_view, Ending>::first);
            // Known sentences become endings, so they still match when the player reads other
            // words. The rest must match a reason exactly.
            if (named != std::end(named_endings))
                policy.transient_endings.push_back(named->second);
            else
                policy.transient_reasons.push_back(std::move(reason));
        }
        for (const engine::JsonReader& delay : recovery["delaysSeconds"].items())
            policy.delays_seconds.push_back(delay.number());
        if (policy.delays_seconds.empty()) recovery["delaysSeconds"].refuse("needs at least one delay");
        return policy;
    });
}

bool Recovery::retryable(const std::string& reason, Ending ending) const {
    if (!terminal_failure.empty() || policy_.delays_seconds.empty()) return false;
    return contains(policy_.transient_endings, ending) || contains(policy_.transient_reasons, reason);
}

// Call it only while there are delays, as retryable makes sure: with none, the size minus one
// would wrap. Delays of 1, 2 and 5 give 1, 2, 5, 5 and so on; a jitter of 0.2 spreads 5 over 4 to
// 6.
double Recovery::next_delay(engine::Random& random) {
    const std::size_t last = policy_.delays_seconds.size() - 1;
    const double delay = policy_.delays_seconds[std::min(static_cast<std::size_t>(retry_attempt), last)];
    ++retry_attempt;
    return delay * random.between(1 - policy_.jitter, 1 + policy_.jitter);
}

void Recovery::begin_connect() {
    wants_world = true;
    terminal_failure.clear();
}

// May turn a successful session reply into a failure with status 401: when another account answers
// than the one admitted, or a guest where a registered account was.
ApiResult Recovery::classify(std::string_view path, ApiResult result) {
    if (path == "/api/session" && result) {
        const bool registered = engine::bool_or(result.data, "registered", false);
        const bool somebody_else = !player_.empty() && engine::text_or(result.data, "id") != player_;
        if (somebody_else || (restore_registered_ && !registered)) {
            terminal_failure = session_expired;
            return ApiResult::failure(session_expired, 401);
        }
        // Reached only by a reply that passed, so a refused guest doesn't lower the bar for the
        // next reply.
        restore_registered_ = registered;
    }
    if (path == "/api/session/renew" && result) terminal_failure.clear();
    if (result || !contains(tracked_paths, path)) return result;
    // Other failures, such as a 500, leave terminal_failure as it was, so a retry stays possible.
    if (result.status == 401) terminal_failure = session_expired;
    if (result.status == 403) terminal_failure = result.error;
    return result;
}

void Recovery::admitted(std::string account) {
    player_ = std::move(account);
    recovery_pending = false;
    retry_attempt = 0;
    terminal_failure.clear();
}

void Recovery::signed_out() {
    player_.clear();
    restore_registered_ = false;
}

// The account is kept, so a later connect is still checked against it.
void Recovery::give_up() {
    wants_world = recovery_pending = false;
    terminal_failure.clear();
}

}  // namespace game
