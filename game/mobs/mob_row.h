#pragma once
// What the world says about one enemy, and about the blow that it prepares.
#include <string>

#include "game/net/tables.h"

namespace game {

struct MobRow {
    explicit MobRow(const Row& row);

    std::string id, profile;  // "meadow:green:7", "green"
    engine::Vec3 place;       // in the world
    double rotation = 0;      // radians: 0 faces +z, π/2 +x
    double health = 0, max_health = 0;
    double mana = 0, max_mana = 0;                                       // the latter 0: it has none
    std::int64_t life = 0;                                               // rises with each rebirth
    std::int64_t hit_at = 0, hop_at = 0, attack_at = 0, updated_at = 0;  // world milliseconds; 0: never

    bool alive() const { return health > 0; }
};

struct MobThreat {
    double started_at = 0, active_at = 0;  // world milliseconds
    double angle = 0;                      // degrees: 360 is all around it
};

struct MobWarning : MobThreat {  // there while it winds up, gone when it has struck
    explicit MobWarning(const Row& row);

    std::string id;
};

}  // namespace game
