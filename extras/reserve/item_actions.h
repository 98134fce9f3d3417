#pragma once
// What a thing can be used for first, as a catalog of kinds says: worn, or in the bag.
#include "engine/base/json.h"

namespace reserve {

inline engine::Json first_action(const engine::Json& catalog, std::string_view kind, bool equipped) {
    const engine::Json* at = engine::find(catalog, "kinds");
    for (const std::string_view key :
         {kind, std::string_view("actions"), std::string_view(equipped ? "equipped" : "bag")})
        if (at) at = engine::find(*at, key);
    return at && at->is_array() && !at->empty() ? at->front() : engine::Json{{"id", "none"}};
}

}  // namespace reserve
