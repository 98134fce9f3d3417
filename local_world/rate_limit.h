#pragma once
#include <cstdint>
#include <deque>
#include <map>
#include <string>

namespace local_world {

// So many times within so long, for each key.
class RateLimit {
public:
    RateLimit(std::size_t times, std::int64_t within_msec) : times_(times), within_(within_msec) {}

    // Counts the attempt where it is allowed.
    bool allows(const std::string& key, std::int64_t now) {
        std::erase_if(seen_, [&](const auto& entry) { return entry.second.back() <= now - within_; });
        std::deque<std::int64_t>& at = seen_[key];
        while (!at.empty() && at.front() <= now - within_) at.pop_front();
        if (at.size() >= times_) return false;
        at.push_back(now);
        return true;
    }
    void forgive(const std::string& key) { seen_.erase(key); }

private:
    std::size_t times_;
    std::int64_t within_;
    std::map<std::string, std::deque<std::int64_t>> seen_;  // never an empty list
};

}  // namespace local_world
