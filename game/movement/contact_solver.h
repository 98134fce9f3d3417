#pragma once
// Where a wished step of the own character really ends: in the current area, among the bodies and boxes that the
// world's tables hold. It only reads them; other players stand where the server puts them.
#include <functional>
#include <map>
#include <set>

#include "game/net/mount_state.h"
#include "game/net/tables.h"
#include "game/places/club_solids.h"
#include "game/places/dungeon_template.h"
#include "game/places/hull_sweep.h"
#include "game/places/meadow_solids.h"
#include "game/places/tower_solids.h"

namespace game {

class ContactSolver {
public:
    static engine::Result<ContactSolver> load(const engine::Package& package);
    ContactSolver() = default;  // knows no area yet

    // `present`: whether another player is in the same place; none: all are.
    using Present = std::function<bool(const Row& player)>;
    void apply_snapshot(const Tables& tables, std::string_view actor_id, const Present& present = {});
    void select_area(AreaDefinition area) { area_ = std::move(area), furniture_.reset(); }
    // All that stands in this area, from now on: what the tables place elsewhere doesn't matter in it.
    void furnish(std::vector<Hull> hulls) { furniture_ = std::move(hulls); }
    void set_map_things(std::vector<Hull> hulls) { floors_.set_map_things(std::move(hulls)); }  // outdoors
    void set_actors(std::vector<Hull> hulls) { actors_ = std::move(hulls); }  // solid ones, which no table holds
    const AreaDefinition& area() const { return area_; }
    // By which tables name the map that one is on.
    std::string_view map_id() const { return in_club() ? "vale-of-beginnings-01" : std::string_view(area_.id); }

    MoveResult move(engine::Vec3 from, engine::Vec3 to, bool in_air) const;
    double support(engine::Vec3 position) const;  // the floor below
    const Hull* below(engine::Vec3 position) const { return on_solid_floors() ? floors_.below(position) : nullptr; }
    double radius(std::string_view actor_id) const;
    const MountState* mount(std::string_view actor_id) const;
    const std::vector<ContactBody>& bodies() const { return bodies_; }
    const std::vector<Hull>& hulls() const { return hulls_; }  // of placed things and mounts
    // Adds all that can stop a body or a look on the way between two points, and some more.
    void find_hulls(engine::Vec3 from, engine::Vec3 to, HullSweep::Hulls& found) const;

private:
    struct MountShape {
        double yaw = 0, half_width = 0, half_length = 0, height = 0;
    };
    struct Bounds {
        engine::Vec3 low, high;
    };
    struct Shapes {
        std::map<std::string, Bounds, std::less<>> placed;      // by asset, at scale 1
        std::map<std::string, MountShape, std::less<>> mounts;  // by kind; "" for any other
        double player_radius = 0, slime_radius = 0, combat_radius = 0;
        std::string boss;  // a mob with a size of its own
        double boss_radius = 0;
        DungeonTemplate dungeon;
    };
    void read_assets(const Tables& tables);
    void read_mounts(const Tables& tables);
    double mob_radius(std::string_view mob) const;
    void gather_bodies(const Tables& tables, std::string_view self, const Present& present);
    void gather_hulls(const Tables& tables, std::string_view self, const Present& present);
    bool on_solid_floors() const { return area_.id == "android-start-room-v1"; }
    bool in_tower() const { return area_.id == "android-tamrik-interior-v1"; }
    bool in_club() const { return area_.id == "android-club-interior-v1"; }
    void find_near_bodies(engine::Vec3 from, engine::Vec3 to) const;
    MoveResult move_in_tower(engine::Vec3 from, engine::Vec3 to, bool in_air) const;
    MoveResult move_among_bodies(engine::Vec3 from, engine::Vec3 to) const;

    Shapes shapes_;
    HullSweep sweep_;
    MeadowSolids floors_;
    Hull frontage_;  // of the club, in the starting area
    TowerSolids tower_;
    ClubSolids club_;
    AreaDefinition area_;

    std::map<std::string, double, std::less<>> asset_radius_;         // assets that are colliders
    std::map<std::string, std::string, std::less<>> asset_collider_;  // characters → their collider's asset
    std::set<std::string, std::less<>> read_assets_;                  // each is read once for good
    std::map<std::string, std::string, std::less<>> bindings_;        // actor → asset
    std::map<std::string, MountState, std::less<>> mounts_;
    std::uint64_t asset_revision_ = 0, binding_revision_ = 0, mount_revision_ = 0;  // of their tables, as last read
    double own_radius_ = 0;
    std::vector<ContactBody> bodies_;
    std::vector<Hull> hulls_, actors_;
    std::optional<std::vector<Hull>> furniture_;
    // What matters to the step under way; kept for their memory.
    mutable std::vector<ContactBody> near_bodies_;
    mutable HullSweep::Hulls near_hulls_;
};

}  // namespace game
