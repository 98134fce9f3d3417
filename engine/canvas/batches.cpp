/*
 * Turns a draw list into few draw calls. arrange() sorts the commands by layer and order and walks
 * them in that sequence; a command joins the last batch if their looks can share a call and a
 * texture slot is found, otherwise it opens a new batch. Indices are copied into drawing order,
 * while vertices stay in place and get the slot of their texture.
 */
#include "engine/canvas/batches.h"

#include <cstring>

namespace engine {
namespace {

// Grows with layer, then order, also below zero.
std::uint64_t sort_key(const DrawList::Command& command) {
    // Flipping the sign bit makes unsigned comparison follow signed order: -1 becomes 0x7fffffff,
    // just below 0 at 0x80000000.
    auto unsigned_order = [](std::int32_t value) { return std::uint32_t(value) ^ 0x80000000u; };
    return std::uint64_t(unsigned_order(command.layer)) << 32 | unsigned_order(command.order);
}

// Drawn by the canvas's own shader, which can change textures from one triangle to the next.
bool mixes(const DrawList::Look& look) {
    return !look.mesh && !look.material && !look.large && look.filter != Filter::averaged &&
           !(look.texture && look.texture->is_target());
}

bool share_call(const DrawList::Look& a, const DrawList::Look& b) {
    // Two mixing looks need only the same clip, since textures are told apart by slot. Other looks
    // must be equal, and a mesh shares with nobody.
    if (mixes(a) && mixes(b)) return a.clip == b.clip;
    return !a.mesh && a == b;
}

// The slot of the look's texture in the batch; none when all are taken.
std::optional<std::uint8_t> slot_in(Batch& batch, std::uint32_t index, const DrawList& list) {
    const DrawList::Look& look = list.looks()[index];
    if (!look.texture) {
        batch.has_plain = true;
        return Batch::plain;
    }
    for (int slot = 0; slot < batch.texture_count; ++slot) {
        // A slot holds the index of a look, and the filter counts too: one texture with two
        // filters takes two slots.
        const DrawList::Look& held = list.looks()[batch.textures[slot]];
        if (held.texture == look.texture && held.filter == look.filter) return slot;
    }
    if (batch.texture_count == Batch::most_textures) return {};
    batch.textures[batch.texture_count] = index;
    return batch.texture_count++;
}

}  // namespace

// By the bytes of the key, lowest first: stable, and most bytes are the same in all keys.
void Batches::sort() {
    std::uint64_t differing = 0;
    bool in_order = true;
    for (std::size_t i = 1; i < entries_.size(); ++i) {
        // Collects the bits in which some key differs from the first. A byte without such bits
        // can't affect the order, so its pass is skipped below.
        differing |= entries_[i].key ^ entries_[0].key;
        in_order = in_order && entries_[i - 1].key <= entries_[i].key;
    }
    if (in_order) return;
    spare_.resize(entries_.size());
    for (int shift = 0; shift < 64; shift += 8) {
        if (!(differing >> shift & 255)) continue;
        std::array<std::uint32_t, 257> starts{};
        // Counted one place higher, so that after the summing starts[b] is the number of entries
        // whose byte is below b. Bytes 2, 0, 2 give starts[0] = 0, starts[1] = 1 and starts[2] =
        // 1: the 0 goes first, the two 2s to places 1 and 2.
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
    slots_.resize(list.vertices().size());
    joined_.assign(list.looks().size(), {});
    std::uint32_t written = 0;
    for (const Entry& entry : entries_) {
        const DrawList::Command& command = commands[entry.command];
        Joined& joined = joined_[command.look];
        // joined.batch is the number of batches when this look was last placed, so it matches only
        // while that batch is still the last. Then the known slot is reused without a search.
        if (batches_.empty() || joined.batch != batches_.size() || list.looks()[command.look].mesh) {
            std::optional<std::uint8_t> slot;
            if (!batches_.empty() && share_call(list.looks()[batches_.back().look], list.looks()[command.look]))
                slot = slot_in(batches_.back(), command.look, list);
            if (!slot) {
                batches_.push_back({command.look, written, 0, {}, 0, false});
                slot = slot_in(batches_.back(), command.look, list);
            }
            joined = {std::uint32_t(batches_.size()), *slot};
        }
        // Copied unchanged, as the vertices they refer to don't move.
        std::copy_n(list.indices().data() + command.first_index, command.index_count, indices_.data() + written);
        std::fill_n(slots_.data() + command.first_vertex, command.vertex_count, joined.slot);
        batches_.back().index_count += command.index_count;
        written += command.index_count;
    }
}

}  // namespace engine
