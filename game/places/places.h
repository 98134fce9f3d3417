#pragma once
// All places of the world and the ways between them: the game and the world go by this one table.
#include "game/places/meadow_solids.h"
#include "game/places/sluice_plan.h"

namespace game {

struct Door {
    std::string portal, area;     // the latter: the id of the place that it is in
    std::string text;             // for whoever stands there
    engine::Rect zone;            // x and z in the world: where one has to stand; around the doorway
    engine::Vec3 sign, leads_to;  // in the world; at the former floats the text
    double looks = 0;             // the yaw of whoever comes out of it
    engine::Vec2 leaves;          // metres: how wide both are together, and how high; 0: one sees none
};

// The elevator of the tower, on each of its floors.
struct Lift {
    static constexpr char portal[] = "android-tamrik-elevator-v1:";  // and the floor it goes to
    static constexpr double looks = 0;                               // the yaw of whoever comes out of it
    engine::Rect zone;
    engine::Vec2 exit;  // x and z in the world
    std::vector<Floor> floors;
};

// A copy shares what carries the feet, but has gates of its own.
class Places {
public:
    static engine::Result<Places> load(const engine::Package& package);
    Places() = default;
    explicit Places(std::vector<Place> places) : places_(std::move(places)) {}  // the first is outdoors

    std::size_t find(engine::Vec3 feet) const;     // outdoors for what lies nowhere
    const Place* within(engine::Vec3 feet) const;  // by bounds alone; null: nowhere, where nobody is held
    const Place& operator[](std::size_t place) const { return places_[place]; }
    const Place& outdoors() const { return places_.front(); }
    std::span<const Place> all() const { return places_; }
    std::span<const Place> lasting() const {  // without those that are made for a party
        return all().first(places_.size() - static_cast<std::size_t>(sluice_.slots));
    }
    engine::Vec3 arrival(const Place& place) const;  // where one comes in: by a door, or the elevator
    // The yaw of the way on, for who has come from there and stands so.
    double ahead(const Place& here, const Place& left, engine::Vec3 feet) const;
    const std::vector<Door>& doors() const { return doors_; }
    const Lift& lift() const { return lift_; }
    const SluicePlan& sluice() const { return sluice_; }

    void shut_gates(int slot, std::size_t first);   // of the sluice: from that one on
    void set_map_things(std::vector<Hull> things);  // outdoors

private:
    void mark_ways();
    void find_houses();
    std::size_t sluice_at(int slot) const { return places_.size() - static_cast<std::size_t>(sluice_.slots - slot); }

    std::shared_ptr<const MeadowSolids> meadow_;
    std::vector<Place> places_;  // each floor of the tower is one; those of the sluice are the last
    std::vector<Door> doors_;
    Lift lift_;
    SluicePlan sluice_;
};

}  // namespace game
