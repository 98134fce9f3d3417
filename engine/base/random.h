#pragma once
// Chance is passed in. The same seed gives the same numbers on every machine.
#include <cstdint>

namespace engine {

class Random {
public:
    explicit Random(std::uint64_t seed) : state_(seed) {}
    static Random unseeded();

    std::uint64_t next();
    double unit() { return static_cast<double>(next() >> 11) * 0x1p-53; }  // 0 <= x < 1
    double between(double low, double high) { return low + (high - low) * unit(); }
    // Both ends included.
    std::int64_t integer(std::int64_t low, std::int64_t high) {
        return low + static_cast<std::int64_t>(next() % static_cast<std::uint64_t>(high - low + 1));
    }

private:
    std::uint64_t state_;
};

}  // namespace engine
