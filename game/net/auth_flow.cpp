/*
 * Guards a sign-in attempt against whatever happens while it waits. begin hands out a token,
 * prepare_cookie brings session and holder to the same cookie, and accept_headers gives the new
 * cookie first to the holder and then to the session. Between those two steps a receipt remembers
 * the earlier cookie, so that revert can restore it.
 */
#include "game/net/auth_flow.h"

#include "engine/base/at_exit.h"

namespace game {

using engine::Error;
using engine::Result;
using engine::Task;

namespace {
const Error cancelled{"Request cancelled"};
}

int AuthFlow::begin() {
    cancel();
    open_ = true;
    return account_epoch_;
}

void AuthFlow::cancel(int token) {
    // A late cancel of an older attempt leaves the newer one open: after two calls of begin() on a
    // new object the token is 2, and cancel(1) does nothing.
    if (token > 0 && token != account_epoch_) return;
    ++account_epoch_;
    open_ = false;
    revert();
}

Task<Result<std::string>> AuthFlow::prepare_cookie(int token) {
    if (!current(token)) co_return cancelled;
    const engine::Guard account(session_.session_epoch);
    const std::string noted = session_.cookie;
    std::string prepared = co_await holder_.prepare(noted);
    // The session may have received the prepared cookie meanwhile, but not a third one.
    const bool overtaken = session_.cookie != noted && session_.cookie != prepared;
    if (!current(token) || !account.holds() || holder_.held().value != prepared || overtaken) co_return cancelled;
    session_.cookie = prepared;
    co_return prepared;
}

Task<Result<void>> AuthFlow::accept_headers(std::vector<std::string> headers, int token) {
    using Kind = SessionCookieLine::Kind;
    if (!current(token)) co_return cancelled;
    if (admission_) co_return Error{"Previous sign-in is closing. Try again shortly."};

    std::vector<std::string> candidates;
    bool sound = true;
    for (const std::string& header : headers) {
        SessionCookieLine line = SessionCookieLine::parse(header, holder_.now());
        if (line.kind == Kind::other) continue;
        // A line that clears the cookie counts as a candidate but is not sound, and neither is one
        // that has expired or carries 0 as its expiry.
        sound = sound && line.kind == Kind::cookie && line.expires_at > holder_.now();
        candidates.push_back(std::move(line.cookie));
    }
    if (!sound || candidates.size() != 1) co_return Error{"Invalid sign-in session"};

    // The holder raises its revision once for the single cookie: from 7 it must arrive at 8. Any
    // other number means that somebody else replaced the value.
    admission_ = Receipt{session_.session_epoch.value(), holder_.revision() + 1, holder_.held(), candidates[0]};
    // Runs on each way out. After a success the session epoch has moved on, so revert() leaves the
    // new cookie in place.
    const engine::AtExit over([this] {
        revert();  // nothing to do after a sign-in that came to its end
        admission_.reset();
    });
    const std::string taken = co_await holder_.accept_headers(std::move(headers), session_.cookie);
    const bool same_account = session_.session_epoch.value() == admission_->session_epoch;
    if (!current(token) || !same_account || admission_->cancelled || holder_.revision() != admission_->owner_revision ||
        taken != admission_->candidate) {
        revert();
        // The store may already have the abandoned cookie, so it is brought in line with what is
        // held now.
        if (same_account) co_await holder_.reconcile();
        co_return cancelled;
    }
    session_.cookie = taken;
    session_.session_epoch.advance();
    co_return Result<void>();
}

// What somebody else changed since then stands.
void AuthFlow::revert() {
    if (!admission_) return;
    // Set even if nothing can be restored, so that accept_headers gives up after its wait.
    admission_->cancelled = true;
    if (session_.session_epoch.value() != admission_->session_epoch ||
        holder_.revision() != admission_->owner_revision || holder_.held().value != admission_->candidate)
        return;
    holder_.put_back(admission_->previous);
}

}  // namespace game
