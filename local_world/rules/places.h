#pragma once
// Where people can stand and go. The same shapes as in the game decide, so that nobody is stopped who was free there.
#include "game/places/club_solids.h"
#include "game/places/dungeon_template.h"
#include "game/places/meadow_solids.h"
#include "game/places/tower_solids.h"
#include "local_world/crowd.h"

namespace local_world {

class Places {
public:
    static engine::Result<Places> load(const engine::Package& package);

    float floor(const Place& feet) const;  // the height of what is below them
    // Whether someone who goes so far at most can have come from one point to the other: in the same place, and past
    // no more than one corner.
    bool leads(const Place& from, const Place& to, float reach) const;
    // Of the sluice: the gates from that one on are shut.
    void shut_gates(int slot, std::size_t first);
    const game::AreaDefinition* area_at(const Place& place) const;  // null: nowhere, where nobody is held
    const game::DungeonTemplate& sluice() const { return sluice_; }

private:
    const game::AreaDefinition* area(const engine::Vec3& point) const;
    bool is_free(const engine::Vec3& from, const engine::Vec3& to) const;

    game::MeadowSolids city_;
    game::TowerSolids tower_;
    game::ClubSolids club_;
    game::DungeonTemplate sluice_;
    std::vector<game::AreaDefinition> areas_;
    std::vector<std::vector<game::Hull>> gates_;   // by slot
    mutable std::vector<const game::Hull*> near_;  // kept for its memory
};

}  // namespace local_world
