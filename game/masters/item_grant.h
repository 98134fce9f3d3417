#pragma once
// A grant that the server has to confirm. It is kept in a file before it is sent, with a number of its own under which
// it happens once: asked again after a lost answer or a crash, it is the same request.
#include <optional>

#include "engine/base/json.h"
#include "engine/files/files.h"

namespace game {

struct ItemGrant {
    struct Player {
        std::string id, name;
        static Player read(const engine::Json& record);
    };
    std::string kind;
    std::int64_t quantity = 1;
    Player recipient;
    std::string request;  // its number, which nobody guesses

    engine::Json body() const;  // as it is sent, each time alike
};

class GrantFile {
public:
    explicit GrantFile(engine::UserFiles& files) : files_(files) {}

    std::optional<ItemGrant> read(std::string_view master) const;  // what this game master left open
    engine::Result<void> keep(std::string_view master, const ItemGrant& grant);
    void clear();  // where it fails, the grant is asked for once more, which does no harm

private:
    engine::UserFiles& files_;
};

}  // namespace game
