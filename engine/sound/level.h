#pragma once
// Loudness as people set it, and as samples are multiplied by.
#include <algorithm>
#include <cmath>

namespace engine {

constexpr int sound_rate = 48000;  // frames that are mixed in a second

constexpr double silent_db = -80;  // and below: nothing is heard

inline double to_db(double gain) { return 20 * std::log10(std::max(gain, 0.00001)); }
inline float gain_of(double db) { return db <= silent_db ? 0.f : static_cast<float>(std::pow(10, db / 20)); }

}  // namespace engine
