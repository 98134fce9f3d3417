#include "game/net/recovery.h"

#include <algorithm>

namespace game {

namespace {

constexpr char policy_file[] = "ports/seamless-session-v1/policy-v1.json";
constexpr std::string_view tracked_paths[] = {"/api/session",          "/api/multiplayer-config",
                                              "/api/minigames/status", "/api/minigames/return",
                                              "/api/world-ticket",     "/api/session/renew"};
template <class List, class Value>
bool contains(const List& list, const Value& value) {
    return std::find(std::begin(list), std::end(list), value) != std::end(list);
}

constexpr const char* session_expired = "Session expired · sign in again";

}  // namespace

engine::Result<RecoveryPolicy> RecoveryPolicy::load(const engine::Package& package) {
    return engine::read_document(package, policy_file, [](const engine::JsonReader& json) {
        const engine::JsonReader recovery = json["recovery"];
        RecoveryPolicy policy{.admission_timeout_ms = recovery["admissionTimeoutMs"].integer(),
                              .transient_reasons = recovery["transientReasons"].texts(),
                              .jitter = recovery["jitter"].number(),
                              .foreground_presence_ms = json["session"]["foregroundPresenceMs"].integer()};
        for (const engine::JsonReader& delay : recovery["delaysSeconds"].items())
            policy.delays_seconds.push_back(delay.number());
        if (policy.delays_seconds.empty()) recovery["delaysSeconds"].refuse("needs at least one delay");
        return policy;
    });
}

bool Recovery::retryable(const std::string& reason) const {
    if (!terminal_failure.empty() || policy_.delays_seconds.empty()) return false;
    return contains(policy_.transient_reasons, reason) || transient_api_reason_ == reason;
}

double Recovery::next_delay(engine::Random& random) {
    const std::size_t last = policy_.delays_seconds.size() - 1;
    const double delay = policy_.delays_seconds[std::min(static_cast<std::size_t>(retry_attempt), last)];
    ++retry_attempt;
    return delay * random.between(1 - policy_.jitter, 1 + policy_.jitter);
}

void Recovery::begin_connect() {
    wants_world = true;
    terminal_failure.clear();
    transient_api_reason_.reset();
}

ApiResult Recovery::classify(std::string_view path, ApiResult result) {
    if (path == "/api/session" && result) {
        const bool registered = engine::bool_or(result.data, "registered", false);
        if (restore_registered && !registered) {
            terminal_failure = session_expired;
            return ApiResult::failure(session_expired, 401);
        }
        restore_registered = registered;
    }
    if (path == "/api/session/renew" && result) terminal_failure.clear();
    if (result || !contains(tracked_paths, path)) return result;
    if (result.status == 401) {
        terminal_failure = session_expired;
    } else if (result.status == 403) {
        terminal_failure = result.error;
    } else if (result.status == 0 || result.status == 429 || result.status >= 500) {
        transient_api_reason_.reset();
        if (result.error != "Request cancelled") transient_api_reason_ = result.error;
    }
    return result;
}

void Recovery::admitted() {
    recovery_pending = false;
    retry_attempt = 0;
    terminal_failure.clear();
    transient_api_reason_.reset();
}

void Recovery::give_up() {
    wants_world = recovery_pending = false;
    terminal_failure.clear();
    transient_api_reason_.reset();
}

}  // namespace game
