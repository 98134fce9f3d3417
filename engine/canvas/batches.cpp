#include "engine/canvas/batches.h"

#include <cstring>

namespace engine {
namespace {

// Grows with layer, then order, also below zero.
std::uint64_t sort_key(const DrawList::Command& command) {
    auto unsigned_order = [](std::int32_t value) { return std::uint32_t(value) ^ 0x80000000u; };
    return std::uint64_t(unsigned_order(command.layer)) << 32 | unsigned_order(command.order);
}

}  // namespace

// By the bytes of the key, lowest first: stable, and most bytes are the same in all keys.
void Batches::sort() {
    std::uint64_t differing = 0;
    bool in_order = true;
    for (std::size_t i = 1; i < entries_.size(); ++i) {
        differing |= entries_[i].key ^ entries_[0].key;
        in_order = in_order && entries_[i - 1].key <= entries_[i].key;
    }
    if (in_order) return;
    spare_.resize(entries_.size());
    for (int shift = 0; shift < 64; shift += 8) {
        if (!(differing >> shift & 255)) continue;
        std::array<std::uint32_t, 257> starts{};
        for (const Entry& entry : entries_) ++starts[(entry.key >> shift & 255) + 1];
        for (int i = 1; i < 256; ++i) starts[i] += starts[i - 1];
        for (const Entry& entry : entries_) spare_[starts[entry.key >> shift & 255]++] = entry;
        entries_.swap(spare_);
    }
}

void Batches::arrange(const DrawList& list) {
    const auto& commands = list.commands();
    entries_.clear();
    for (std::uint32_t i = 0; i < commands.size(); ++i) entries_.push_back({sort_key(commands[i]), i});
    sort();

    batches_.clear();
    indices_.resize(list.indices().size());
    std::uint32_t written = 0;
    for (const Entry& entry : entries_) {
        const DrawList::Command& command = commands[entry.command];
        const DrawList::Look& look = list.looks()[command.look];
        std::copy_n(list.indices().data() + command.first_index, command.index_count, indices_.data() + written);
        bool joins = !batches_.empty() && !look.mesh &&
                     (batches_.back().look == command.look || list.looks()[batches_.back().look] == look);
        if (joins)
            batches_.back().index_count += command.index_count;
        else
            batches_.push_back({command.look, written, command.index_count});
        written += command.index_count;
    }
}

}  // namespace engine
