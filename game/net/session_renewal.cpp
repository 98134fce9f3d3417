/*
 * Decides when the next renewal request may go out and keeps its state between start() and stop().
 * A caller polls due(), asks begin() for leave and reports to finish(); begin() and stop() advance
 * flight_, by which a late answer is told from the current one.
 */
#include "game/net/session_renewal.h"

namespace game {

void SessionRenewal::start(std::int64_t now) {
    first_ = true;
    renew_at_ = now;
}

void SessionRenewal::stop() {
    renewing_ = false;
    flight_.advance();
    if (!expired()) status_ = "stopped";  // "expired" outlives the disconnect that it causes
}

void SessionRenewal::activity(std::int64_t now) {
    last_activity_ = now;
    if (!renewing_ && now - last_success_ >= SESSION_RENEW_EVERY_MS) renew_at_ = now;
}

bool SessionRenewal::begin(std::int64_t now) {
    if (!first_ && now - last_activity_ > SESSION_ACTIVITY_WINDOW_MS) {
        status_ = "inactive";
        renew_at_ = now + SESSION_RETRY_MS;
        return false;
    }
    // After a success at 1,000,000 a call at 1,100,000 is put off to 1,300,000.
    if (!first_ && now - last_success_ < SESSION_RENEW_EVERY_MS) {
        renew_at_ = last_success_ + SESSION_RENEW_EVERY_MS;
        return false;
    }
    renewing_ = true;
    first_ = false;
    flight_.advance();
    return true;
}

void SessionRenewal::finish(const ApiResult& result, std::int64_t now) {
    renewing_ = false;
    if (result) {
        status_ = "renewed";
        last_success_ = now;
        renew_at_ = now + SESSION_RENEW_EVERY_MS;
    } else {
        status_ = result.status == 401 ? "expired" : "retrying";
        renew_at_ = now + SESSION_RETRY_MS;
    }
}

}  // namespace game
