/*
 * Loads animation clips and samples their tracks at a time. Values travel as four numbers, x, y,
 * z, w for a rotation and x, y, z, 0 for a vector, so sampling, mixing and writing to a pose share
 * one form. A caller brings its time into the clip, samples each track, may mix the result with
 * another value, and sets it on the bone's pose.
 */
#include "extras/models/motion.h"

namespace models {

using engine::JsonReader;
using engine::Vec3;
using engine::model::Pose;
using engine::model::Quaternion;

namespace {

using Value = std::array<double, 4>;

// Only a quaternion of length 1 is a pure rotation, and stored or mixed numbers may be slightly
// off.
Quaternion turn(const Value& value) { return Quaternion{value[0], value[1], value[2], value[3]}.normalized(); }

Track read_track(const JsonReader& read) {
    Track track;
    const std::string name = read["name"].text();
    // Splits at the last dot, so a bone may have dots in its name: "arm.L.scale" is the scale of
    // "arm.L". Without a dot the property is empty and the track is refused.
    const std::size_t dot = name.rfind('.');
    const std::string property = dot == std::string::npos ? "" : name.substr(dot + 1);
    track.bone = name.substr(0, dot);
    if (property == "quaternion")
        track.property = Track::Property::rotation;
    else if (property == "scale")
        track.property = Track::Property::scale;
    else if (property != "position")
        read.refuse("names no bone's position, quaternion or scale");
    for (const JsonReader& time : read["times"].items()) track.times.push_back(time.number());
    const std::size_t parts = track.property == Track::Property::rotation ? 4 : 3;
    // Values lie flat, one key after another: 3 times of a rotation call for 12 numbers, of a
    // position for 9. Sampling indexes by this layout without checking again.
    track.values = read["values"].numbers(track.times.size() * parts);
    if (track.times.empty()) read.refuse("has no key");
    return track;
}

}  // namespace

// Needs at least one key, which reading ensures, and ascending times for the binary search. With
// keys at 0, 1 and 2 seconds, 1.25 lies between the second and third, a quarter of the way.
std::array<double, 4> Track::at(double seconds) const {
    const std::size_t parts = property == Property::rotation ? 4 : 3;
    const auto key = [&](std::size_t index) {
        Value value{};
        std::copy_n(values.begin() + std::ptrdiff_t(index * parts), parts, value.begin());
        return value;
    };
    const auto after = std::upper_bound(times.begin(), times.end(), seconds);
    // Takes the last key not later than the time; of several keys at the same time, that is the
    // last one. Before the first key it is key 0, and the clamp below holds the amount at 0.
    const std::size_t low = after == times.begin() ? 0 : std::size_t(after - times.begin()) - 1;
    const std::size_t next = std::min(low + 1, times.size() - 1);
    // At or after the last key both indices are the same and their distance is 0; the floor avoids
    // dividing by it.
    const double span = std::max(0.000001, times[next] - times[low]);
    return mixed(property, key(low), key(next), std::clamp((seconds - times[low]) / span, 0.0, 1.0));
}

// For a duration of 2, a loop turns 5 into 1 and -0.5 into 1.5, while other clips stop at 2 and 0.
// A loop without length goes the clamped way, which gives 0 instead of a modulo by 0.
double Clip::within(double seconds) const {
    return loop && duration > 0 ? engine::positive_modulo(seconds, duration) : std::clamp(seconds, 0.0, duration);
}

engine::Result<Motion> Motion::load(const engine::Package& package, std::string_view path) {
    return read_document(package, path, [](const JsonReader& read) {
        Motion motion;
        for (const JsonReader& clip : read["clips"].members()) {
            Clip& made = motion.clips[clip.key()];
            made.duration = clip["duration"].number();
            made.loop = clip["loop"].boolean();
            if (clip.has("rate")) made.rate = clip["rate"].number();
            if (clip.has("locomotionRatePerSpeed")) made.rate_per_speed = clip["locomotionRatePerSpeed"].number();
            for (const JsonReader& track : clip["tracks"].items()) made.tracks.push_back(read_track(track));
        }
        for (const JsonReader& bone : read["rest"].members()) {
            const std::vector<double> q = bone["quaternion"].numbers(4);
            motion.rest[bone.key()] = {bone["position"].vec3(), Quaternion{q[0], q[1], q[2], q[3]}.normalized(),
                                       bone["scale"].vec3()};
        }
        for (const JsonReader& policy : read["blendPolicy"].members())
            motion.blend_policy[policy.key()] = {.action_key = policy["actionKey"].text(),
                                                 .combat = policy["combat"].boolean(),
                                                 .clamp_when_finished = policy["clampWhenFinished"].boolean()};
        if (read.has("gait"))
            for (const JsonReader& gait : read["gait"].members())
                motion.gait[gait.key()] = {gait["stride"].number(), gait["stance"].number(), gait["duration"].number()};
        // Whoever blends can rely on a policy for each loaded clip. A policy without a clip is let
        // through.
        for (const auto& [name, clip] : motion.clips)
            if (!motion.blend_policy.contains(name)) read.refuse("has a clip without a blend policy: " + name);
        return motion;
    });
}

const Clip* Motion::find(std::string_view name) const {
    const auto found = clips.find(name);
    return found == clips.end() ? nullptr : &found->second;
}

// Vectors mix part by part, and their fourth number stays 0. Rotations need the arc between them,
// since mixing their parts singly would turn at an uneven pace.
Value mixed(Track::Property property, const Value& a, const Value& b, double amount) {
    if (property == Track::Property::rotation) {
        const Quaternion between = slerp(turn(a), turn(b), amount);
        return {between.x, between.y, between.z, between.w};
    }
    Value value{};
    for (std::size_t i = 0; i < 3; ++i) value[i] = engine::lerp(a[i], b[i], amount);
    return value;
}

// Touches one property and leaves the others, so the tracks of a bone can be applied in any order.
// A vector's fourth number is ignored.
void set(Pose& pose, Track::Property property, const Value& value) {
    if (property == Track::Property::rotation)
        pose.rotation = turn(value);
    else
        (property == Track::Property::scale ? pose.scale : pose.position) = {value[0], value[1], value[2]};
}

Value get(const Pose& pose, Track::Property property) {
    if (property == Track::Property::rotation)
        return {pose.rotation.x, pose.rotation.y, pose.rotation.z, pose.rotation.w};
    const Vec3& v = property == Track::Property::scale ? pose.scale : pose.position;
    return {v.x, v.y, v.z, 0};
}

}  // namespace models
