#pragma once
// What an actor wears, and how the tables tell it.
#include "engine/files/files.h"
#include "local_world/rows.h"
#include "local_world/store.h"

namespace local_world {

class Wearables {
public:
    struct Kind {
        std::string slot;       // "weapon", "mount" or a place on the body
        std::uint32_t bit = 0;  // in the armour mask
    };

    static engine::Result<Wearables> load(const engine::Package& package);
    const Kind* find(const std::string& kind) const;

private:
    std::map<std::string, Kind> kinds_;
};

struct Outfit {
    std::uint32_t armor = 0;
    std::string weapon, mount;
    std::vector<std::string> formal_wear;  // pieces without a bit
    bool mounted = false;
};

Outfit outfit_of(const Wearables& catalog, const std::vector<std::string>& worn, bool mounted = false);
void wear(WorldTables& tables, const std::string& actor, const Outfit& outfit);
void undress(WorldTables& tables, const std::string& actor);  // no rows are left

}  // namespace local_world
