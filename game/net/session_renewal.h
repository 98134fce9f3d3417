#pragma once
// When to ask for a longer session: every five minutes while the player is present, at once after each admission.
#include <cstdint>
#include <string>

#include "engine/base/epoch.h"
#include "game/net/session.h"

namespace game {

class SessionRenewal {
public:
    static constexpr std::int64_t SESSION_RENEW_EVERY_MS = 300'000, SESSION_RETRY_MS = 15'000,
                                  SESSION_ACTIVITY_WINDOW_MS = 600'000;

    explicit SessionRenewal(std::int64_t now) : last_activity_(now) {}

    void start(std::int64_t now);  // the world is ready: the first renewal is due, whatever the player does
    void stop();
    void activity(std::int64_t now);

    bool due(std::int64_t now) const { return !renewing_ && now > renew_at_; }
    bool begin(std::int64_t now);                            // false: not this time; it has set another
    void finish(const ApiResult& result, std::int64_t now);  // of the request that begin() allowed

    const engine::Epoch& flight() const { return flight_; }  // a late answer finds another one
    bool renewing() const { return renewing_; }
    bool expired() const { return status_ == "expired"; }
    const std::string& status() const { return status_; }  // stopped, inactive, retrying, expired, renewed

private:
    std::int64_t last_activity_, last_success_ = -SESSION_RENEW_EVERY_MS, renew_at_ = 0;
    bool renewing_ = false, first_ = true;
    engine::Epoch flight_;
    std::string status_ = "stopped";
};

}  // namespace game
