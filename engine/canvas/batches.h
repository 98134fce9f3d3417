#pragma once
// Puts a draw list in order and joins what can be drawn with one call. Needs no graphics.
#include <cstdint>
#include <vector>

#include "engine/canvas/painter.h"

namespace engine {

struct Batch {
    static constexpr int most_textures = 4;  // each costs time wherever the batch draws
    static constexpr std::uint8_t plain = 255;

    std::uint32_t look = 0;  // in the draw list; material, mesh and clip are its
    std::uint32_t first_index = 0, index_count = 0;
    std::array<std::uint32_t, most_textures> textures{};  // looks with the texture and filter of each slot
    int texture_count = 0;
    bool has_plain = false;  // beside the textures
};

// Keeps its memory from frame to frame.
class Batches {
public:
    void arrange(const DrawList& list);
    const std::vector<Batch>& batches() const { return batches_; }
    const std::vector<std::uint32_t>& indices() const { return indices_; }  // of the list's vertices, in order
    const std::vector<std::uint8_t>& slots() const { return slots_; }       // for each vertex its texture in the batch

private:
    struct Entry {
        std::uint64_t key;
        std::uint32_t command;
    };
    struct Joined {
        std::uint32_t batch = 0;  // counted from 1
        std::uint8_t slot = 0;
    };
    void sort();

    std::vector<Entry> entries_, spare_;
    std::vector<Batch> batches_;
    std::vector<Joined> joined_;  // by look: the last batch that took it in
    std::vector<std::uint32_t> indices_;
    std::vector<std::uint8_t> slots_;
};

}  // namespace engine
