#pragma once
// Addresses that wait for their owner to type the code they were sent.
#include <map>

#include "engine/base/result.h"
#include "local_world/secrets.h"

namespace local_world {

class Registrations {
public:
    struct Started {
        std::string nonce, code;
    };

    Started start(std::string email, std::int64_t now) {
        std::erase_if(pending_,
                      [&](const auto& entry) { return entry.second.expires_at <= now || entry.second.email == email; });
        Started started{random_uuid(), random_digits(8)};
        pending_[started.nonce] = {std::move(email), started.code, now + life_msec, 0};
        return started;
    }

    // The address whose code this is. It stays pending until it is finished.
    engine::Result<std::string> check(const std::string& nonce, std::string_view code, std::int64_t now) {
        const auto found = pending_.find(nonce);
        if (found == pending_.end() || found->second.expires_at <= now)
            return engine::Error{"This code is too old. Press \"Send a new code\"."};
        if (++found->second.attempts > most_attempts)
            return engine::Error{"Too many tries. Press \"Send a new code\"."};
        if (!same_secret(found->second.code, code))
            return engine::Error{"That isn't the code. Look in the newest mail."};
        return found->second.email;
    }
    void finish(const std::string& nonce) { pending_.erase(nonce); }

private:
    static constexpr std::int64_t life_msec = 10 * 60'000;
    static constexpr int most_attempts = 5;
    struct Pending {
        std::string email, code;
        std::int64_t expires_at = 0;
        int attempts = 0;
    };
    std::map<std::string, Pending> pending_;
};

}  // namespace local_world
