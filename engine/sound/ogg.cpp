/*
 * Puts packets together from the parts that Ogg pages list. next() walks the part sizes in a
 * page's head and lets turn_page() fetch another page when they run out, even in the middle of a
 * packet. Each size is held against what is left of the file before at_ moves, so the subtractions
 * from file_.size() can't wrap.
 */
#include "engine/sound/ogg.h"

#include <algorithm>
#include <cstring>

namespace engine {
namespace {

constexpr std::size_t head = 27, time_at = 6;  // of a page: the sizes of its parts follow
constexpr std::size_t whole_part = 255;

}  // namespace

bool OggPackets::next(Bytes& packet, std::size_t most) {
    packet.clear();
    for (;;) {
        while (part_ == parts_)
            if (!turn_page()) return false;
        const std::size_t size = file_[page_ + head + part_++];
        if (size > file_.size() - at_) return false;
        const ByteView part = file_.subspan(at_, std::min(size, most - packet.size()));
        packet.insert(packet.end(), part.begin(), part.end());
        at_ += size;
        // A part of 255 bytes says that more follows: a packet of 600 is 255, 255, 90, and one of
        // 510 ends with a part of 0.
        if (size < whole_part) return true;
    }
}

bool OggPackets::turn_page() {
    if (file_.size() - at_ < head || !text_view(file_.subspan(at_)).starts_with("OggS")) return false;
    const std::size_t parts = file_[at_ + head - 1];
    if (file_.size() - at_ < head + parts) return false;
    page_ = at_;
    at_ += head + parts;
    part_ = 0, parts_ = parts;
    return true;
}

std::int64_t OggPackets::page_time() const {
    std::int64_t time = 0;
    if (parts_ > 0) std::memcpy(&time, file_.data() + page_ + time_at, sizeof time);
    return time;
}

}  // namespace engine
