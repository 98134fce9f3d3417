#pragma once
// Numbers of any width in a packet, the lowest bit first. Beyond its end there are only zeros.
#include <cstring>

#include "engine/base/bytes.h"

namespace engine {

class Bits {
public:
    explicit Bits(ByteView packet) : packet_(packet) {}

    std::uint32_t peek() const {
        const std::size_t byte = at_ / 8;
        std::uint64_t next = 0;  // little-endian, as all our machines are
        if (byte + sizeof next <= packet_.size())
            std::memcpy(&next, packet_.data() + byte, sizeof next);
        else if (byte < packet_.size())
            std::memcpy(&next, packet_.data() + byte, packet_.size() - byte);
        return static_cast<std::uint32_t>(next >> at_ % 8);
    }
    void skip(std::size_t count) { at_ += count; }
    std::uint32_t take(int count) {  // at most 32
        const std::uint64_t mask = (std::uint64_t{1} << count) - 1;
        const auto number = static_cast<std::uint32_t>(peek() & mask);
        at_ += static_cast<std::size_t>(count);
        return number;
    }
    bool over() const { return at_ > 8 * packet_.size(); }  // more was taken than there is

private:
    const ByteView packet_;
    std::size_t at_ = 0;
};

}  // namespace engine
