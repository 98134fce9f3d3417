/*
 * Draws from the random device once for each byte, keeps the low eight bits and returns them all
 * as hex.
 */
#include "engine/base/unguessable.h"

#include <random>

#include "engine/base/digest.h"

namespace engine {

std::string unguessable_hex(std::size_t bytes) {
    std::random_device chance;
    Bytes content(bytes);
    for (std::uint8_t& byte : content) byte = static_cast<std::uint8_t>(chance());
    return to_hex(content);
}

}  // namespace engine
