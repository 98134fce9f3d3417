/*
 * A list holds the items in order of use, and a hash map finds an item's place in it, so neither
 * lookup nor eviction searches the list. A hit in find() moves to the front; put() adds there and
 * drops from the back while the total is too heavy.
 */
#pragma once
// Keeps what was used last, up to a total weight.
#include <list>
#include <unordered_map>
#include <utility>

namespace engine {

template <class Key, class Value>
class Recent {
public:
    explicit Recent(std::size_t capacity) : capacity_(capacity) {}

    const Value* find(const Key& key) {  // valid until the next put
        const auto known = places_.find(key);
        if (known == places_.end()) return nullptr;
        // Splicing relinks the node without moving it, so the iterator kept in places_ stays
        // valid.
        items_.splice(items_.begin(), items_, known->second);
        return &known->second->value;
    }

    const Value& put(const Key& key, Value value, std::size_t weight = 1) {
        if (const auto known = places_.find(key); known != places_.end()) drop(known->second);
        items_.push_front({key, std::move(value), weight});
        places_[key] = items_.begin();
        weight_ += weight;
        while (weight_ > capacity_ && items_.size() > 1) drop(std::prev(items_.end()));
        // The newest item stays even if it alone is too heavy: at capacity 10, a put of weight 15
        // leaves just that one.
        return items_.front().value;
    }

private:
    struct Item {
        Key key;
        Value value;
        std::size_t weight;
    };
    void drop(typename std::list<Item>::iterator item) {
        weight_ -= item->weight;
        // Before the list node goes, since the key is read from it.
        places_.erase(item->key);
        items_.erase(item);
    }

    std::size_t capacity_, weight_ = 0;
    std::list<Item> items_;  // the last used first
    std::unordered_map<Key, typename std::list<Item>::iterator> places_;
};

}  // namespace engine
