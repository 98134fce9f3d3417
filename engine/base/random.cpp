/*
 * Steps a 64-bit state by an odd constant and scrambles a copy, so the state takes all 2^64 values
 * before it repeats.
 */
#include "engine/base/random.h"

#include <random>

namespace engine {

Random Random::unseeded() {
    std::random_device device;
    return Random(static_cast<std::uint64_t>(device()) << 32 | device());
}

std::uint64_t Random::next() {
    state_ += 0x9e3779b97f4a7c15;
    std::uint64_t z = state_;
    z = (z ^ z >> 30) * 0xbf58476d1ce4e5b9;
    z = (z ^ z >> 27) * 0x94d049bb133111eb;
    return z ^ z >> 31;
}

}  // namespace engine
