/*
 * Runs one sign-in at a time as a coroutine that asks the plugin once a frame whether it is done,
 * then examines the reply for the session header. revision_ ties the parts together: login()
 * remembers its number, cancel() and dispose() raise it, and a waiting login() that finds another
 * number leaves without touching the state of a newer attempt. Status changes go through
 * set_status(), which holds them to the known ones.
 */
#include "game/net/wallet_sign_in.h"

#include <map>

#include "engine/base/at_exit.h"
#include "engine/base/wipe.h"
#include "game/net/session_cookie.h"

namespace game {

using engine::Json;
using engine::Task;

namespace {

constexpr const char *idle = "Sign in with a Solana wallet · no transaction or payment",
                     *unavailable = "Wallet sign-in is unavailable. Try again.",
                     *disproved = "Wallet proof was invalid or expired. Try again.";

const std::map<std::string, const char*, std::less<>> SAFE_STATUSES = {
    {"ready", idle},
    {"opening-wallet", "Choose your Solana wallet"},
    {"authorizing", "Approve the connection in your wallet"},
    {"requesting-challenge", "Requesting the sign-in message…"},
    {"awaiting-signature", "Approve the sign-in message in your wallet"},
    {"signing-in", "Signing in…"},
    {"signed-in", "Wallet sign-in complete"},
    {"no-wallet", "No compatible Solana wallet app is available"},
    {"cancelled", "Wallet sign-in cancelled"},
    {"unsupported-sdk", unavailable},
    {"unavailable", unavailable},
    {"invalid-wallet", unavailable},
    {"rate-limited", "Too many attempts. Try again later."},
    {"challenge-unavailable", unavailable},
    {"invalid-challenge", disproved},
    {"invalid-proof", disproved},
    {"sign-in-rejected", disproved},
    {"invalid-session", unavailable},
    {"timeout", "Wallet sign-in timed out. Try again."},
    {"busy", "The previous wallet request is closing. Try again shortly."},
    {"closed", idle},
};

constexpr std::size_t most_headers = 16, longest_header = 16384;

}  // namespace

std::string WalletSignIn::description() const { return SAFE_STATUSES.at(status_); }

// An unknown status becomes "unavailable" here, which is why description() can use at() without a
// miss.
void WalletSignIn::set_status(std::string status) {
    if (!SAFE_STATUSES.contains(status)) status = "unavailable";
    if (status == status_) return;
    status_ = std::move(status);
    status_changed.emit(description());
}

// Gives back status_ and not the argument, so that an unknown status from the plugin does not
// reach the caller.
WalletSignIn::Outcome WalletSignIn::failed(const std::string& status) {
    set_status(status);
    return {.status = status_};
}

Task<WalletSignIn::Outcome> WalletSignIn::login(std::string current_cookie) {
    const engine::AtExit used([&] { engine::wipe(current_cookie); });
    if (disposed_) co_return Outcome{.status = "closed"};
    if (busy_) co_return Outcome{.status = "busy"};
    if (!bridge_) co_return failed("unavailable");
    if (!current_cookie.empty() && !valid_session_cookie(current_cookie)) co_return failed("invalid-session");

    // dispose() clears bridge_ while this may still wait; the plugin itself must outlive the wait.
    WalletPlugin& plugin = *bridge_;  // also after a dispose
    const int flow = ++revision_;
    const int operation = plugin.wallet_login_start(current_cookie);
    if (operation <= 0) co_return failed("busy");
    busy_ = true;
    active_operation_ = operation;
    bool taken = false;
    const auto release = [&] {
        if (revision_ != flow) return;  // by now another attempt may be running
        busy_ = false;
        active_operation_ = 0;
    };
    // Also runs when the waiting coroutine is destroyed. After cancel() the plugin gets
    // wallet_cancel() a second time for the same operation.
    const engine::AtExit over([&] {  // given up, too late, or nobody waits any more
        if (!taken) plugin.wallet_cancel(operation);
        release();
    });

    set_status("opening-wallet");
    const std::int64_t deadline = scheduler_.clock().ticks_msec() + FLOW_TIMEOUT_MS;
    while (true) {
        if (revision_ != flow) co_return Outcome{.status = "cancelled"};
        // Asked before the deadline is, so a result that is ready in the last frame still counts.
        if (plugin.wallet_operation_ready(operation)) break;
        if (scheduler_.clock().ticks_msec() >= deadline) {
            // Must come before failed(): its signal may lead a listener to call login() again,
            // which would otherwise be refused as busy. The release() at the exit then finds
            // another revision_ and does nothing.
            release();
            co_return failed("timeout");
        }
        const auto progress = engine::parse_json(plugin.wallet_metadata());
        if (progress && progress->is_object()) set_status(engine::text_or(*progress, "status", "unavailable"));
        co_await scheduler_.next_frame();
    }
    std::string text = plugin.wallet_take_result(operation);
    taken = true;
    release();
    auto result = engine::parse_json(text);
    engine::wipe(text);
    if (!result || !result->is_object()) co_return failed("unavailable");
    const engine::AtExit examined([&] { engine::wipe(*result); });
    co_return examine(*result, flow);
}

// Exactly one of the headers must carry a session that lives on.
WalletSignIn::Outcome WalletSignIn::examine(Json& result, int flow) {
    const std::string status = engine::text_or(result, "status", "unavailable");
    if (!engine::bool_or(result, "ok", false)) return failed(status);
    const Json* headers = engine::find(result, "headers");
    if (status != "signed-in" || !headers || !headers->is_array() || headers->size() > most_headers)
        return failed("invalid-session");

    const std::int64_t now = scheduler_.clock().unix_msec() / 1000;
    Outcome outcome{.ok = true, .status = status, .flow_id = flow};
    bool sound = true;
    for (const Json& header : *headers) {
        const std::string* line = engine::as_text(header);
        const auto parsed = line ? SessionCookieLine::parse(*line, now) : SessionCookieLine{};
        // One bad line spoils the whole reply, whatever the others hold.
        sound = sound && line && line->size() <= longest_header && parsed.kind != SessionCookieLine::Kind::invalid;
        // A cookie that ends with the program has expires_at 0 and is not counted, nor is a line
        // that clears one. With now at 1000, one cookie until 1060 beside a clearing line passes;
        // two such cookies do not.
        if (sound && parsed.kind == SessionCookieLine::Kind::cookie && parsed.expires_at > now)
            outcome.headers.push_back(*line);
    }
    if (!sound || outcome.headers.size() != 1) {
        // These are copies; login() wipes the originals in result.
        for (std::string& header : outcome.headers) engine::wipe(header);
        return failed("invalid-session");
    }
    set_status(status);
    return outcome;
}

// Frees the controller at once for another attempt; the waiting login() learns of it when it next
// wakes, and returns "cancelled".
void WalletSignIn::cancel() {
    ++revision_;
    if (bridge_ && active_operation_ > 0) bridge_->wallet_cancel(active_operation_);
    active_operation_ = 0;
    busy_ = false;
    set_status("cancelled");
}

// cancel() still needs bridge_, so it is cleared afterwards. A login() that wakes later sets no
// status, so "closed" stays.
void WalletSignIn::dispose() {
    cancel();
    disposed_ = true;
    bridge_ = nullptr;
    set_status("closed");
}

Json WalletSignIn::metadata() const {
    return {{"schema", "brackenfold.native-wallet-controller.v1"},
            {"origin", origin_},
            {"available", bridge_ != nullptr},
            {"busy", busy_},
            {"status", status_},
            {"transactions", false},
            {"persistentWalletAuthorization", false}};
}

}  // namespace game
