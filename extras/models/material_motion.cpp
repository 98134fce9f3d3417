/*
 * Turns material data into the constants of a damped spring and moves a caller's state along it in
 * fixed steps. A profile comes either from authored coefficients or from measured cloth, both
 * already in kilograms and metres, so stepping needs no knowledge of the source. The state carries
 * leftover time from call to call and must stay with one swinging thing. Model units return only
 * when the offset is read out.
 */
#include "extras/models/material_motion.h"

namespace models {

using engine::Error;
using engine::Result;
using engine::Vec3;

namespace {

bool at_least_zero(double value) { return std::isfinite(value) && value >= 0; }

// Mass must be above zero because each step divides by it. A freedom that is not a number fails
// both comparisons and is refused as well.
bool valid(const MaterialMotion::Profile& profile) {
    return at_least_zero(profile.mass) && profile.mass > 0 && at_least_zero(profile.stiffness) &&
           at_least_zero(profile.damping) && at_least_zero(profile.limit) && profile.freedom >= 0 &&
           profile.freedom <= 1;
}

}  // namespace

Result<MaterialMotion::Data> MaterialMotion::Data::load(const engine::Package& package) {
    return read_document(package, "actor-material-v2.json", [](const engine::JsonReader& read) {
        Data data;
        for (const engine::JsonReader& preset : read["presets"].members())
            data.presets[preset.key()] = {.density = preset["density"].number(),
                                          .frequency = preset["frequency"].number(),
                                          .damping = preset["damping"].number(),
                                          .limit = preset["limit"].number()};
        data.least_mass = read["evaluatedCalibration"]["minimumRegionMassKg"].number();
        data.tolerance = read["evaluatedCalibration"]["accumulatorToleranceSeconds"].number();
        data.reference_meters = read["garment"]["authoredReferenceMetersPerUnit"].number();
        data.garment_mass = read["garment"]["generalizedModalMassKg"].number();
        data.gravity = read["world"]["gravity"].vec3();
        const engine::JsonReader clock = read["world"]["clock"], solver = read["materials"]["solver"];
        data.steps_per_second = clock["hz"].number();
        data.most_steps = int(clock["maxSteps"].integer());
        data.longest_frame = clock["maxFrameSeconds"].number();
        data.substeps = int(solver["substeps"].integer());
        data.most_acceleration = solver["maxDriverAcceleration"].number();
        return data;
    });
}

// Authored stiffness and damping are per kilogram. Multiplying them by the mass here cancels the
// division by mass in the step, so the swing follows the authored numbers whatever the garment's
// mass. Units must be above zero, since reading the offset divides by them.
Result<MaterialMotion::Profile> MaterialMotion::garment(const Authored& coefficients, double units) const {
    if (!at_least_zero(units) || units == 0) return Error{"Invalid garment units"};
    for (const double value :
         {coefficients.stiffness, coefficients.damping, coefficients.max_offset, coefficients.inertia})
        if (!at_least_zero(value)) return Error{"Invalid authored garment coefficient"};
    // With an inertia of 0.5 and a reference of 1.2 the gain is 0.6. It becomes the profile's
    // freedom, which may not pass 1.
    const double gain = coefficients.inertia * data_.reference_meters;
    if (gain > 1) return Error{"Garment modal gain exceeds declared domain"};
    return Profile{.mass = data_.garment_mass,
                   .stiffness = coefficients.stiffness * data_.garment_mass,
                   .damping = coefficients.damping * data_.garment_mass,
                   .limit = coefficients.max_offset * units,
                   .freedom = gain,
                   .meters_per_source_unit = units};
}

Result<MaterialMotion::Profile> MaterialMotion::derive(std::string_view preset, double area, double length,
                                                       double freedom, double units) const {
    const auto found = data_.presets.find(preset);
    if (found == data_.presets.end() || !at_least_zero(area) || !at_least_zero(length) || length == 0 ||
        !at_least_zero(freedom) || freedom > 1 || !at_least_zero(units) || units == 0)
        return Error{"Invalid measured material profile"};
    const Material& material = found->second;
    // Area is in square units, hence units twice: 5000 at 0.01 metres per unit is 0.5 m², and at
    // 0.3 kg/m² that weighs 0.15 kg. The floor keeps tiny pieces from getting next to no mass.
    const double mass = std::max(data_.least_mass, area * units * units * material.density);
    // The spring is chosen so that the mass swings at the material's own frequency: 2 Hz gives
    // about 12.57 radians per second, and 0.15 kg then needs about 23.7 N/m. Damping is a share of
    // the critical value, 2 · mass · swing. The limit shrinks with freedom, so a freedom of 0
    // gives a limit of 0, which the step treats as never moving.
    const double swing = 2 * engine::pi * material.frequency;
    return Profile{.mass = mass,
                   .stiffness = mass * swing * swing,
                   .damping = 2 * material.damping * std::abs(mass * swing),
                   .limit = length * units * material.limit * freedom,
                   .freedom = freedom,
                   .meters_per_source_unit = units};
}

Result<int> MaterialMotion::step(State& state, double dt, Vec3 acceleration, const Profile& profile,
                                 std::optional<Vec3> gravity) const {
    const Vec3 pull = gravity.value_or(data_.gravity);
    // All checks come before the first write, so refused input leaves the state as it was.
    if (!at_least_zero(dt) || !is_finite(acceleration) || !is_finite(pull) || !is_finite(state.position) ||
        !is_finite(state.velocity) || !at_least_zero(state.accumulator) || !valid(profile))
        return Error{"Invalid material motion input/profile"};
    // Resets leftover time along with position and velocity, so a long pause is not caught up on
    // later. A frame of exactly the longest length is still stepped.
    if (dt > data_.longest_frame || profile.limit == 0) {
        state = {};
        return 0;
    }
    const double h = 1 / (data_.steps_per_second * data_.substeps);
    const int most = data_.most_steps * data_.substeps;
    state.accumulator += dt;
    int taken = 0;
    // At 60 steps per second and 2 substeps, h is 1/120 s, and a frame of 1/60 s takes two rounds.
    // The tolerance lets a round happen when rounding leaves the sum a hair short of h. Time
    // beyond the cap stays in the accumulator for later calls.
    for (; state.accumulator + data_.tolerance >= h && taken < most; ++taken) {
        for (double Vec3::*axis : {&Vec3::x, &Vec3::y, &Vec3::z}) {
            const double driven = std::clamp(acceleration.*axis, -data_.most_acceleration, data_.most_acceleration);
            // The body's acceleration counts against the cloth, which therefore lags behind its
            // wearer. Freedom scales this drive and gravity, but not the spring or the damping.
            const double force = profile.mass * (pull.*axis - driven) * profile.freedom -
                                 profile.stiffness * state.position.*axis - profile.damping * state.velocity.*axis;
            // Velocity first, then position from the new velocity: this order keeps a spring from
            // gaining energy the way it does when both use old values.
            state.velocity.*axis += force / profile.mass * h;
            state.position.*axis += state.velocity.*axis * h;
        }
        // Shortens the whole vector, so its direction stays: (0.3, 0, 0.4) with a limit of 0.1
        // becomes (0.06, 0, 0.08). Dropping the velocity stops the cloth from pushing on against
        // the limit.
        if (const double length = state.position.length(); length > profile.limit) {
            state.position = state.position * (profile.limit / length);
            state.velocity = {};
        }
        // A round granted by the tolerance would leave slightly less than zero, which the next
        // call would refuse.
        state.accumulator = std::max(0.0, state.accumulator - h);
    }
    return taken;
}

Result<int> MaterialMotion::step_garment(State& state, double dt, Vec3 acceleration, const Profile& profile,
                                         std::optional<Vec3> gravity) const {
    // Height is checked here because the call below replaces it with 0, and a bad value there
    // would go unnoticed. A state that starts level stays level, as nothing drives its y.
    const Vec3 pull = gravity.value_or(data_.gravity);
    if (!is_finite(acceleration) || !is_finite(pull)) return Error{"Invalid garment driver"};
    return step(state, dt, {acceleration.x, 0, acceleration.z}, profile, Vec3(pull.x, 0, pull.z));
}

engine::Vec2 MaterialMotion::garment_offset(const State& state, const Profile& profile) {
    return engine::Vec2(state.position.x, state.position.z) / profile.meters_per_source_unit;
}

}  // namespace models
