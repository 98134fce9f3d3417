#pragma once
// Digests and text forms of bytes.
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/bytes.h"

namespace engine {

class Sha256 {
public:
    void add(ByteView bytes);
    void add(std::string_view text) { add(as_bytes(text)); }
    std::array<std::uint8_t, 32> finish();  // use the object no further

private:
    void mix(const std::uint8_t* blocks, std::size_t count);  // of 64 bytes each

    std::array<std::uint32_t, 8> state_ = {0x6a09e667, 0xbb67ae85, 0x3c6ef372, 0xa54ff53a,
                                           0x510e527f, 0x9b05688c, 0x1f83d9ab, 0x5be0cd19};
    std::array<std::uint8_t, 64> pending_{};
    std::uint64_t size_ = 0;
};

std::string sha256_hex(ByteView bytes);  // lower case, as pins are written
inline std::string sha256_hex(std::string_view text) { return sha256_hex(as_bytes(text)); }

std::string to_hex(ByteView bytes);
std::optional<Bytes> from_hex(std::string_view text);

// Everything but letters, digits and "-._~" as %XX.
std::string percent_encode(std::string_view text);

}  // namespace engine
