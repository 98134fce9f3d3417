#pragma once
// So many times within so long, for each key.
#include <string>

#include "local_world/short_lived.h"

namespace local_world {

template <class Key = std::string>
class RateLimit {
public:
    RateLimit(std::size_t times, std::int64_t within_msec) : times_(times), within_(within_msec), seen_(within_msec) {}

    // Counts the attempt where it is allowed.
    bool allows(const Key& key, std::int64_t now) {
        if (Times* at = seen_.find(key, now)) {
            while (at->front() <= now - within_) at->pop_front();  // the last one is younger
            if (at->size() >= times_) return false;
        }
        seen_.renew(key, now).push_back(now);
        return true;
    }
    void forgive(const Key& key) { seen_.erase(key); }

private:
    using Times = std::deque<std::int64_t>;
    std::size_t times_;
    std::int64_t within_;
    ShortLived<Key, Times> seen_;
};

}  // namespace local_world
