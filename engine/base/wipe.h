#pragma once
// Overwrites a secret before its memory is given back.
#include <string>

namespace engine {

inline void wipe(std::string& secret) {
    secret.resize(secret.capacity());  // what an earlier, longer value left behind goes too
    for (volatile char* at = secret.data(); at != secret.data() + secret.size(); ++at) *at = 0;
    secret.clear();
}

}  // namespace engine
