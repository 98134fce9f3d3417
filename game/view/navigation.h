#pragma once
// How the ground is seen: a perspective camera that looks down at a focus from one of four sides, or from between
// two of them during a turn. Ground points are (x, z) in metres. Image pixels have their origin at the focus, y
// downwards, and are those of the baked art; the world room turns them into screen pixels.
#include <limits>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/files/files.h"
#include "game/view/facing.h"

namespace game {

// The view that all art is baked for. Its file's digest is pinned by every atlas.
struct BakeView {
    double pitch = 0;  // radians above the ground
    double pixels_per_meter = 0;
    double camera_distance = 0;  // metres
    std::string sha256;
};

struct HorizonCamera {
    BakeView bake;
    double focal = 0, near = 0;              // metres
    double fog_start = 0, fog_end = 0;       // metres from the camera
    engine::Color day_ground, night_ground;  // what far ground fades into

    static engine::Result<HorizonCamera> load(const engine::Package& package);
};

struct NavigationPolicy {
    double entry_radius = 0, exit_radius = 0;                                   // of corner seams, metres
    double min_scale = 0, max_scale = std::numeric_limits<double>::infinity();  // of pictures: 1 at the focus

    static engine::Result<NavigationPolicy> load(const engine::Package& package);
};

// A place in the map where the view turns by itself.
struct Corner {
    int x = 0, z = 0;                      // its cell
    int target_view = 0, return_view = 0;  // quarters
    bool depth = true;                     // documents say so; the view has it in any case
    friend bool operator==(const Corner&, const Corner&) = default;
};

class Navigation {
public:
    Navigation(HorizonCamera camera, NavigationPolicy policy) : camera_(std::move(camera)), policy_(policy) {}

    engine::Vec2 focus;
    int quarter = 0;                     // 0 to 3; during a turn the nearest one
    std::optional<double> render_angle;  // radians, while a turn is animated

    double view_angle() const { return render_angle.value_or(quarter * engine::pi / 2); }
    const HorizonCamera& camera() const { return camera_; }

    engine::Vec2 local_ground(engine::Vec2 ground) const;   // from the focus: right, and towards the viewer
    engine::Vec2 world_axis(engine::Vec2 local) const;      // the way back, for directions
    engine::Vec2 project_world(engine::Vec3 point) const;   // far below every screen for what is behind the camera
    engine::Vec2 ground_inverse(engine::Vec2 image) const;  // far outside every map for pixels above the horizon
    double scale_at(engine::Vec2 ground) const;             // 1 at the focus, 0 behind the camera
    double picture_scale(engine::Vec2 ground) const;        // of what stands there: within the policy's limits
    int depth_order(engine::Vec2 ground) const;             // draw order of what stands there
    double depth(engine::Vec2 ground) const;                // metres from the camera
    double horizon() const;                                 // image pixels above the focus
    // The draw order of what stands in a room, its foot so high above the floor.
    int standing_order(engine::Vec2 ground, double foot) const;

    Facing facing(Facing world) const;  // how the view shows it

    // Turns `quarter` where the character at `position` walks up to a corner; true if it did.
    bool tick(engine::Vec2 position, const std::vector<Corner>& corners);
    void reset();

private:
    HorizonCamera camera_;
    NavigationPolicy policy_;
    std::set<std::pair<int, int>> latched_;  // corners that acted and were not left yet
};

}  // namespace game
