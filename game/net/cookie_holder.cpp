/*
 * Keeps the session cookie in memory and mirrors it to the device's store through operations that
 * are polled once a frame. prepare asks the store the first time a cookie is needed, and
 * accept_headers takes new cookies from a reply. Memory changes first and the store follows, so
 * other code can run in between; the revision tells a waiting task whether the value it started
 * with has been replaced.
 */
#include "game/net/cookie_holder.h"

#include "engine/base/at_exit.h"
#include "engine/base/wipe.h"

namespace game {

using engine::Json;
using engine::Task;

namespace {
// 30 days of 86,400 seconds. A restored cookie that claims to last longer is not taken.
constexpr std::int64_t longest_lifetime = 2'592'000;  // seconds
constexpr std::int64_t longest_operation = 10'000;    // milliseconds
}  // namespace

CookieHolder::CookieHolder(engine::Scheduler& scheduler, SecureSessionPlugin* plugin)
    : scheduler_(scheduler), plugin_(plugin), storage_status_(plugin ? "ready" : "memory-only") {}

void CookieHolder::take(std::string value, std::int64_t expires_at) {
    engine::wipe(held_.value);
    // Marked as loaded, so a later prepare() does not bring back an older cookie from the store,
    // not even after clear().
    held_ = {std::move(value), expires_at, true};
    ++revision_;
}

Task<std::string> CookieHolder::prepare(std::string current_cookie) {
    // A cookie that the caller already has wins over the held one. Its expiry is not known, hence
    // 0.
    if (!current_cookie.empty() && current_cookie != held_.value) take(std::move(current_cookie), 0);
    while (restoring_ && !held_.loaded) co_await scheduler_.next_frame();
    if (!held_.loaded) {
        // Makes other callers wait for this one restore, so the store is not asked twice at the
        // same time.
        restoring_ = true;
        const engine::AtExit restored([this] { restoring_ = false; });
        const int before = revision_;
        Answer answer = co_await finish(plugin_ ? plugin_->session_restore() : -1);
        // Set whatever the answer was: after a failure the store is not asked again.
        held_.loaded = true;
        // Somebody took or cleared a cookie during the wait, and that is newer than the store's
        // answer.
        if (revision_ != before) co_return held_.value;
        storage_status_ = answer.status;
        if (answer.ok && valid_session_cookie(answer.cookie) && answer.expires_at > now() &&
            answer.expires_at <= now() + longest_lifetime)
            held_ = {std::move(answer.cookie), answer.expires_at, true};
    }
    // An expiry of 0 means unknown, so such a cookie is kept rather than treated as expired in
    // 1970.
    if (held_.expires_at != 0 && held_.expires_at <= now()) co_await clear();
    co_return held_.value;
}

Task<std::string> CookieHolder::accept_headers(std::vector<std::string> headers, std::string current_cookie) {
    if (current_cookie != held_.value) {
        held_.value = std::move(current_cookie);
        // The caller's cookie comes without an expiry, and the one of the replaced cookie must not
        // be applied to it.
        held_.expires_at = 0;
    }
    // Lines take effect in their order: a clearing line followed by a cookie leaves the cookie.
    for (std::string& header : headers) {
        SessionCookieLine line = SessionCookieLine::parse(header, now());
        engine::wipe(header);
        if (line.kind == SessionCookieLine::Kind::clear) co_await clear();
        if (line.kind != SessionCookieLine::Kind::cookie) continue;
        take(std::move(line.cookie), line.expires_at);
        if (held_.expires_at != 0) {
            co_await save();
        } else {
            // A cookie without an expiry stays out of the store, and the copy of an earlier one
            // has to go, or a restart would restore it. The status is set afterwards because
            // forget() writes its own.
            co_await forget();
            storage_status_ = "memory-only";
        }
    }
    co_return held_.value;
}

Task<> CookieHolder::clear() {
    take("", 0);
    co_await forget();
}

// Changes memory only; reconcile() has to follow for the store. The raised revision keeps
// operations still under way from reporting a status for the wrong value.
void CookieHolder::put_back(Held earlier) {
    engine::wipe(held_.value);
    held_ = std::move(earlier);
    ++revision_;
}

Task<> CookieHolder::reconcile() {
    // An unknown expiry of 0 fails this test too, so such a cookie is removed from the store.
    if (valid_session_cookie(held_.value) && held_.expires_at > now())
        co_await save();
    else
        co_await forget();
}

Task<> CookieHolder::save() {
    const int before = revision_;
    const Answer answer = co_await finish(plugin_ ? plugin_->session_save(held_.value, held_.expires_at) : -1);
    // If the value was replaced during the wait, this answer is about an old cookie and its status
    // is dropped.
    if (revision_ == before) storage_status_ = answer.status;
}

Task<> CookieHolder::forget() {
    const int before = revision_;
    const Answer answer = co_await finish(plugin_ ? plugin_->session_clear() : -1);
    if (revision_ == before) storage_status_ = answer.status;
}

// Waits for an operation and reads its result. A refused operation, a timeout or unreadable JSON
// gives the answer prepared at the top, with ok false and no cookie, so callers have no separate
// error to handle.
Task<CookieHolder::Answer> CookieHolder::finish(int operation) {
    Answer answer;
    answer.status = plugin_ ? "unavailable" : "memory-only";
    if (!plugin_ || operation < 0) co_return answer;
    const std::int64_t deadline = scheduler_.clock().ticks_msec() + longest_operation;
    while (!plugin_->session_operation_ready(operation)) {
        if (scheduler_.clock().ticks_msec() >= deadline) {
            // Nobody will fetch this result any more, so the plugin is told to drop it.
            plugin_->session_discard_result(operation);
            co_return answer;
        }
        co_await scheduler_.next_frame();
    }
    std::string text = plugin_->session_take_result(operation);
    auto result = engine::parse_json(text);
    // The text can contain the cookie, so it is wiped once parsed, as is the parsed object below.
    engine::wipe(text);
    if (!result || !result->is_object()) co_return answer;
    answer.ok = engine::bool_or(*result, "ok", false);
    answer.status = engine::text_or(*result, "status", "unavailable");
    answer.cookie = engine::text_or(*result, "cookie");
    answer.expires_at = engine::integer_or(*result, "expiresAt", 0);
    engine::wipe(*result);
    co_return answer;
}

std::string CookieHolder::description() const {
    const bool stored =
        plugin_ && storage_status_ != "unavailable" && storage_status_ != "memory-only" && storage_status_ != "invalid";
    return stored ? "Sign-in is encrypted on this device until it expires or you sign out."
                  : "Sign-in is kept in memory for this app session.";
}

Json CookieHolder::metadata() const {
    return {{"schema", "brackenfold.secure-session-runtime.v1"},
            {"bridgeAvailable", plugin_ != nullptr},
            {"status", storage_status_},
            {"passwordStored", false},
            {"backupExcluded", plugin_ != nullptr}};
}

}  // namespace game
