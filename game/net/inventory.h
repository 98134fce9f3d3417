#pragma once
// What the character owns, as the last reply of /api/inventory says. Replies without a list of items are no inventory.
#include <memory>
#include <string>
#include <vector>

#include "engine/base/json.h"

namespace game {

struct OwnedItem {
    std::string id, kind;  // empty where the reply has none
    bool equipped = false;
    engine::Json record;  // all that the reply says about it

    std::int64_t quantity() const { return engine::integer_or(record, "quantity", 1); }
};

struct Inventory {
    struct Mount {
        std::string kind;
        bool active = false;
    };
    struct Progress {
        std::int64_t level = 1, experience = 0;
    };
    struct Gift {  // of a game master: nobody saw it come
        std::string id, kind;
    };
    std::vector<OwnedItem> items;
    std::vector<Gift> gifts;  // the latest, told more than once
    std::optional<Mount> mount;
    Progress progress;

    static std::shared_ptr<const Inventory> read(const engine::Json& reply);  // null: it is none
};

}  // namespace game
