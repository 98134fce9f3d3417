#pragma once
// What lasts for a while, by key. Whatever is over goes as others come, the oldest first: however many wait, no call
// looks through them all.
#include <cstdint>
#include <deque>
#include <map>

namespace local_world {

template <class Key, class Value>
class ShortLived {
public:
    explicit ShortLived(std::int64_t life_msec) : life_(life_msec) {}

    // What is there, or a new one. It lasts from now on.
    Value& renew(const Key& key, std::int64_t now) {
        forget_old(now);
        Entry& entry = entries_[key];
        entry.ends_at = now + life_;
        ends_.push_back({entry.ends_at, key});
        return entry.value;
    }
    Value* find(const Key& key, std::int64_t now) {
        const auto found = entries_.find(key);
        return found == entries_.end() || found->second.ends_at <= now ? nullptr : &found->second.value;
    }
    void erase(const Key& key) { entries_.erase(key); }

private:
    struct Entry {
        std::int64_t ends_at = 0;
        Value value{};
    };
    struct End {  // of an entry, unless that has been renewed since
        std::int64_t at = 0;
        Key key;
    };

    void forget_old(std::int64_t now) {
        for (; !ends_.empty() && ends_.front().at <= now; ends_.pop_front())
            if (const auto found = entries_.find(ends_.front().key);
                found != entries_.end() && found->second.ends_at <= now)
                entries_.erase(found);
    }

    std::int64_t life_;
    std::map<Key, Entry> entries_;
    std::deque<End> ends_;
};

}  // namespace local_world
