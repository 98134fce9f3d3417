#pragma once
// Puts a draw list in order and joins what can be drawn with one call. Needs no graphics.
#include <cstdint>
#include <vector>

#include "engine/canvas/painter.h"

namespace engine {

struct Batch {
    std::uint32_t look = 0;  // in the draw list
    std::uint32_t first_index = 0, index_count = 0;
};

// Keeps its memory from frame to frame.
class Batches {
public:
    void arrange(const DrawList& list);
    const std::vector<Batch>& batches() const { return batches_; }
    const std::vector<std::uint32_t>& indices() const { return indices_; }  // of the list's vertices, in order

private:
    struct Entry {
        std::uint64_t key;
        std::uint32_t command;
    };
    void sort();

    std::vector<Entry> entries_, spare_;
    std::vector<Batch> batches_;
    std::vector<std::uint32_t> indices_;
};

}  // namespace engine
