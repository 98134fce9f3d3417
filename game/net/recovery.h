#pragma once
// Decides whether a lost connection comes back by itself, and when. Whatever the network or a pause took away does;
// what a server or the player ended doesn't.
#include <string>
#include <vector>

#include "engine/base/random.h"
#include "engine/files/files.h"
#include "game/net/session.h"

namespace game {

// Why the line to the world ended, whatever the player reads.
enum class Ending : std::uint8_t {
    decided,  // by the world, a service or the game: it stays so
    closed,
    too_slow,    // on the way in
    unanswered,  // a call was
    unsent,
    unopened,
    paused,
    failed_request,  // to a service that may be back in a moment
};

struct RecoveryPolicy {
    std::int64_t admission_timeout_ms = 0;       // from the socket's start until the own character is there
    std::vector<Ending> transient_endings;       // after which it tries again
    std::vector<std::string> transient_reasons;  // the same, for what a server says
    std::vector<double> delays_seconds;          // before each attempt, the last for all later ones; none: it gives up
    double jitter = 0;                           // part of the delay, both ways
    std::int64_t foreground_presence_ms = 0;

    static engine::Result<RecoveryPolicy> load(const engine::Package& package);
};

class Recovery {
public:
    explicit Recovery(RecoveryPolicy policy) : policy_(std::move(policy)) {}

    const RecoveryPolicy& policy() const { return policy_; }
    bool retryable(const std::string& reason, Ending ending) const;  // a minigame trip that blocks the world forbids it
    double next_delay(engine::Random& random);                       // seconds

    void begin_connect();                                         // the player wants to be in the world
    ApiResult classify(std::string_view path, ApiResult result);  // notes what a failure means for coming back
    void admitted(std::string account);                           // whose character is there
    void signed_out();                                            // anybody may be next
    void give_up();                                               // no longer wanted

    bool wants_world = false;
    bool recovery_pending = false;  // an attempt is planned or under way
    std::string terminal_failure;   // rules coming back out; the player reads it instead of the reason
    int retry_attempt = 0;

private:
    std::string player_;               // the account that came into the world: nobody else comes back in its place
    bool restore_registered_ = false;  // a registered account was signed in, so a guest in its place is a lost session
    RecoveryPolicy policy_;
};

}  // namespace game
