#pragma once
// The party sluice as it is planned: equal places side by side in the world, one for each expedition, with gates that
// packs of slimes keep shut, and things that stand in the way.
#include "engine/files/files.h"
#include "game/places/hull.h"
#include "game/places/place.h"

namespace game {

struct SluicePlan {
    struct Pack {
        std::string name;
        double gate_z = 0;
    };
    struct Foreman {
        std::string name;
        double health = 0, scale = 1, z = 0;
        double body_radius = 0, shockwave_radius = 0;
    };
    struct Thing {
        std::string id, asset;
        engine::Vec2 place;  // x from the middle
        double half_width = 0, half_length = 0, height = 0;
    };
    struct Entry {
        engine::Vec2 place;  // in the world
        double radius = 0;
        std::string portal;
    };

    static constexpr char id[] = "slime-dungeon-v1";
    static constexpr std::size_t pack_count = 3;  // the stage after them is the Foreman's
    static constexpr float comes_along = 6;       // metres from whoever enters: the rest of the party

    std::string name;
    double first_x = 0, spacing = 1, width = 0, depth = 0, middle_z = 0, spawn_z = 0;
    int slots = 0;
    std::vector<Pack> packs;
    Foreman foreman;
    double health_per_extra_player = 0;
    std::vector<Thing> things;
    Entry entry;
    std::string exit_portal;

    static engine::Result<SluicePlan> load(const engine::Package& package);

    double origin(int slot) const { return first_x - slot * spacing; }  // x of its middle line
    int slot_at(double x) const;                                        // -1: none lies there
    Place place(int slot) const;

    // Of one place, whose middle line has that x: the gates that are still shut, and what stands around.
    std::vector<Hull> gates(std::size_t stage, double x) const;
    std::vector<Hull> props(double x) const;

    static bool boss(std::string_view mob);                          // whether that is the Foreman's id
    double maximum(std::string_view mob, double base_health) const;  // larger parties meet stronger slimes
};

}  // namespace game
