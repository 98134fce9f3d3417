#pragma once
// How far the player's expedition into the sluice is, as the world tells it.
#include <string>
#include <vector>

#include "engine/base/json_text.h"

namespace game {

struct Expedition {
    struct Member {
        std::string name;
        bool online = false;
    };
    std::string id;         // empty: the world told none
    std::size_t stage = 0;  // 0 to 2: that pack is fought; 3: the Foreman
    std::int64_t remaining = 0, boss_health = 0, boss_max_health = 0;
    bool completed = false;
    std::vector<Member> roster;

    static std::optional<Expedition> read(const engine::JsonValue& state);  // nothing: the player belongs to none

    std::string progress() const;  // a line each
    std::string company() const;
};

}  // namespace game
