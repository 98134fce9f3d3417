#pragma once
// What the world's menu can open, by number. Labels, order and pages are in the menu's document; an entry shows as soon
// as somebody adds what it opens.
#include <functional>
#include <string>
#include <vector>

namespace game {

class MenuEntries {
public:
    struct Entry {
        int id = 0;
        std::function<void()> open;
        std::function<std::string()> label;  // in place of the document's, while it gives one
    };

    void add(int id, std::function<void()> open, std::function<std::string()> label = {}) {
        entries_.push_back({id, std::move(open), std::move(label)});
    }
    const Entry* find(int id) const {
        for (const Entry& entry : entries_)
            if (entry.id == id) return &entry;
        return nullptr;
    }

private:
    std::vector<Entry> entries_;
};

}  // namespace game
