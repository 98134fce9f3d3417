#pragma once
// Addresses that wait for their owner to type the code they were sent.
#include "engine/base/result.h"
#include "local_world/secrets.h"
#include "local_world/short_lived.h"

namespace local_world {

class Registrations {
public:
    struct Started {
        std::string nonce, code;
    };

    // Codes that were sent before stay good: nobody can spoil somebody else's by asking for another.
    Started start(const std::string& email, std::int64_t now) {
        const Started started{random_uuid(), random_digits(8)};
        pending_.renew(started.nonce, now) = {email, started.code};
        return started;
    }

    // The address whose code this is. It stays pending until it is finished.
    engine::Result<std::string> check(const std::string& nonce, std::string_view code, std::int64_t now) {
        Pending* found = pending_.find(nonce, now);
        if (!found) return engine::Error{"This code is too old. Press \"Send a new code\"."};
        if (++found->attempts > most_attempts) return engine::Error{"Too many tries. Press \"Send a new code\"."};
        if (!same_secret(found->code, code)) return engine::Error{"That isn't the code. Look in the newest mail."};
        return found->email;
    }
    void finish(const std::string& nonce) { pending_.erase(nonce); }

private:
    static constexpr std::int64_t life_msec = 10 * 60'000;
    static constexpr int most_attempts = 5;
    struct Pending {
        std::string email, code;
        int attempts = 0;
    };
    ShortLived<std::string, Pending> pending_{life_msec};  // by nonce
};

}  // namespace local_world
