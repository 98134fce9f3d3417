#pragma once
// How far a garment hangs behind its wearer: a mass on a damped spring, driven by what the body does, in steps of fixed
// length. Whoever has something that swings keeps its State, and a Profile of what it is made of.
#include "engine/files/files.h"

namespace models {

class MaterialMotion {
public:
    struct State {
        engine::Vec3 position, velocity;  // metres, and metres per second
        double accumulator = 0;           // seconds that no step has taken yet
        friend bool operator==(const State&, const State&) = default;
    };
    struct Profile {
        double mass = 1, stiffness = 0, damping = 0;  // kg, N/m, N·s/m
        double limit = 0;                             // metres; 0: it never leaves its place
        double freedom = 0;                           // 0 to 1: how much of what the body does it feels
        double meters_per_source_unit = 1;
    };
    struct Material {                       // by the names in the data
        double density = 0, frequency = 0;  // kg/m², Hz
        double damping = 0, limit = 0;      // 1: critical; of the length
    };
    struct Authored {  // as artists write it: per kilogram, lengths in units of the model
        double stiffness = 0, damping = 0, max_offset = 0, inertia = 0;
    };
    struct Data {
        std::map<std::string, Material, std::less<>> presets;
        double least_mass = 0, tolerance = 0, reference_meters = 1, garment_mass = 1;
        engine::Vec3 gravity;
        double steps_per_second = 60, longest_frame = 0.25, most_acceleration = 0;
        int most_steps = 1, substeps = 1;

        static engine::Result<Data> load(const engine::Package& package);
    };
    explicit MaterialMotion(Data data) : data_(std::move(data)) {}

    engine::Result<Profile> garment(const Authored& coefficients, double units) const;
    // For a piece of cloth; area and length in source units.
    engine::Result<Profile> derive(std::string_view preset, double area, double length, double freedom,
                                   double units) const;

    // Steps taken. A frame that took too long puts the state to rest.
    engine::Result<int> step(State& state, double dt, engine::Vec3 acceleration, const Profile& profile,
                             std::optional<engine::Vec3> gravity = {}) const;
    // The same, but it swings sideways only.
    engine::Result<int> step_garment(State& state, double dt, engine::Vec3 acceleration, const Profile& profile,
                                     std::optional<engine::Vec3> gravity = {}) const;
    // East and south, in source units.
    static engine::Vec2 garment_offset(const State& state, const Profile& profile);

private:
    Data data_;
};

}  // namespace models
