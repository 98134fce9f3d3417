#pragma once
// Where a wished step of the own character really ends: in the current place, among the bodies and boxes that the
// world's tables hold. It only reads them; other players stand where the server puts them.
#include <functional>
#include <map>
#include <set>

#include "game/fighting/mob_kinds.h"
#include "game/net/mount_state.h"
#include "game/net/tables.h"
#include "game/places/solids.h"

namespace game {

class ContactSolver {
public:
    static engine::Result<ContactSolver> load(const engine::Package& package);

    // `present`: whether another player is in the same place; none: all are.
    using Present = std::function<bool(const Row& player)>;
    void apply_snapshot(const Tables& tables, std::string_view actor_id, const Present& present = {});
    void go_to(const Place& place) { place_ = &place; }  // which has to stay; before, all is open land
    void set_actors(std::vector<Hull> hulls) { actors_ = std::move(hulls); }  // solid ones, which no table holds
    // By which tables name the map that one is on.
    std::string_view map_id() const { return place_->map_id.empty() ? place_->id : place_->map_id; }

    // `pushes`: other people give way.
    MoveResult move(engine::Vec3 from, engine::Vec3 to, bool in_air, bool pushes = false) const;
    bool touches_people(engine::Vec3 position) const;
    double support(engine::Vec3 position) const { return solids().floor(position); }  // the floor below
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
        MobKinds mobs;
    };
    void read_assets(const Tables& tables);
    void read_mounts(const Tables& tables);
    double mob_radius(std::string_view mob) const;
    void gather_bodies(const Tables& tables, std::string_view self, const Present& present);
    void gather_hulls(const Tables& tables, std::string_view self, const Present& present);
    const Solids& solids() const;
    void find_near(engine::Vec3 from, engine::Vec3 to, bool pushes) const;

    Shapes shapes_;
    HullSweep sweep_;
    static const Place open_land;
    const Place* place_ = &open_land;

    std::map<std::string, double, std::less<>> asset_radius_;         // assets that are colliders
    std::map<std::string, std::string, std::less<>> asset_collider_;  // characters → their collider's asset
    std::set<std::string, std::less<>> read_assets_;                  // each is read once for good
    std::map<std::string, std::string, std::less<>> bindings_;        // actor → asset
    std::map<std::string, MountState, std::less<>> mounts_;
    std::uint64_t asset_revision_ = 0, binding_revision_ = 0, mount_revision_ = 0;  // of their tables, as last read
    double own_radius_ = 0;
    std::vector<ContactBody> bodies_;
    std::vector<Hull> hulls_, actors_;
    // What matters to the step under way; kept for their memory.
    mutable std::vector<ContactBody> near_bodies_;
    mutable HullSweep::Hulls near_things_;
};

}  // namespace game
