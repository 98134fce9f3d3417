#pragma once
// Overwrites a secret before its memory is given back.
#include <string>

#include "engine/base/json.h"

namespace engine {

inline void wipe(std::string& secret) {
    secret.resize(secret.capacity());  // what an earlier, longer value left behind goes too
    for (volatile char* at = secret.data(); at != secret.data() + secret.size(); ++at) *at = 0;
    secret.clear();
}

inline void wipe(Json& document) {  // every text in it
    if (auto* text = document.get_ptr<std::string*>()) return wipe(*text);
    if (document.is_structured())
        for (Json& part : document) wipe(part);
}

}  // namespace engine
