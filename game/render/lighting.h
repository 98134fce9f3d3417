#pragma once
// One sun or moon and the lanterns: how light anything on the ground is, by day and by night.
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/files/files.h"
#include "game/render/ground_mask.h"
#include "game/render/light.h"

namespace game {

struct PointLight {
    engine::Vec3 position;  // metres, y above the ground
    engine::Color color;
    double energy = 0, range = 0;  // metres
    double shadow_opacity = 0;

    engine::Vec2 ground() const { return {position.x, position.z}; }
    // Where it hangs, seen from a foot so high above the ground there. Nothing: it throws no shadow of what stands
    // there.
    std::optional<engine::Vec3> over(engine::Vec2 foot, double height = 0) const;
    friend bool operator==(const PointLight&, const PointLight&) = default;
};

struct LightingScene {
    static constexpr char outdoors[] = "ports/pose-lighting-v1/scene-v2.json";

    struct {
        engine::Vec3 direction;  // the way of its light
        engine::Color color;
        double energy = 0, night_energy = 0, shadow_opacity = 0;
    } sun;
    Light ambient, night_ambient;
    std::vector<PointLight> points;
    std::map<std::string, PointLight, std::less<>> lamps;  // things that shine wherever they are put, as if at 0, 0
    struct {
        std::size_t point_lights = 0, casters = 0;  // lights that throw shadows; things that do
        double interest = 0, shadow_extent = 0;     // metres
        double shadow_coverage = 0;                 // see ThrownLight
        std::size_t shapes = 0, corners = 0;        // of shadows that are kept; four corners for each texel
    } limits;

    std::span<const PointLight> throwing() const {  // the lamps that throw shadows
        return std::span(points).first(std::min(limits.point_lights, points.size()));
    }
    // What throws shadows, as the sun by its direction or as a lamp by its place.
    ThrownLight thrown(engine::Vec3 direction) const {
        return {direction, {}, limits.shadow_extent, limits.shadow_coverage};
    }
    ThrownLight thrown_from(engine::Vec3 lamp) const {
        return {{}, lamp, limits.shadow_extent, limits.shadow_coverage};
    }
    static engine::Result<LightingScene> load(const engine::Package& package, const std::string& file = outdoors);
};

// At night a lamp lights the ground in flat rings, given by parts of its range.
struct LampRing {
    double radius, strength;
};
inline constexpr LampRing lamp_rings[] = {{0.20, 0.90}, {0.42, 0.55}, {0.68, 0.24}};
Light pool_light(const PointLight& lamp, const LampRing& ring);
engine::Rect lit_by(const PointLight& lamp);  // what the rings reach

class Lighting {
public:
    explicit Lighting(LightingScene scene) : scene_(std::move(scene)) {}

    const LightingScene& scene() const { return scene_; }
    bool night() const { return night_; }
    void set_night(bool night) { night_ = night; }
    // While the King Slime fights, an evening comes over his clearing: 0 to 1. Lamps are lit then.
    double evening() const { return evening_; }
    void set_evening(double evening) { evening_ = evening; }
    Light evening_tint(Light full) const;                   // what an evening multiplies with, as far as it has come
    double lamps() const { return night_ ? 1 : evening_; }  // how much light they give
    void set_points(std::vector<PointLight> points) { scene_.points = std::move(points), ++revision_; }
    int revision() const { return revision_; }  // of the lamps

    Light ground_color(engine::Vec2 ground) const;          // what the colours of the ground are multiplied with
    engine::Color prop_light(engine::Vec2 ground) const;    // the tint of a thing
    engine::Color figure_light(engine::Vec2 ground) const;  // the tint of a figure; it never sinks into the dark
    double sun_shade() const;                               // how much darker its shadows are, 0 to 1
    double lamp_shade(const PointLight& lamp) const;        // the same for those that it throws
    double lamp_shade() const;                              // and by the strongest that throws any

private:
    Light standing(engine::Vec2 ground) const;

    LightingScene scene_;
    bool night_ = false;
    int revision_ = 0;
    double evening_ = 0;
};

// What a full evening does to the colours of the ground, of things and of figures.
inline constexpr Light evening_ground{0.88, 0.78, 0.98}, evening_things{1, 0.82, 0.90}, evening_figures{1, 0.93, 0.95};

}  // namespace game
