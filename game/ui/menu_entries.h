#pragma once
// What the world's menu can open, by number. Labels, order and pages are in the menu's document; an entry shows as soon
// as somebody adds what it opens.
#include <functional>
#include <vector>

namespace game {

class MenuEntries {
public:
    struct Entry {
        int id = 0;
        std::function<void()> open;
    };

    void add(int id, std::function<void()> open) { entries_.push_back({id, std::move(open)}); }
    const Entry* find(int id) const {
        for (const Entry& entry : entries_)
            if (entry.id == id) return &entry;
        return nullptr;
    }

private:
    std::vector<Entry> entries_;
};

}  // namespace game
