#include "game/view/navigation.h"

#include <algorithm>
#include <cmath>

#include "engine/base/digest.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Error;
using engine::JsonReader;
using engine::pi;
using engine::Result;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr char camera_file[] = "ports/pixel-horizon-camera-v1/policy-v1.json";
constexpr char navigation_file[] = "ports/pixel-landscape-v1/navigation-v1.json";

constexpr Vec2 behind_camera{0, 100000};
constexpr double beyond_horizon = -10000;

Vec2 cell_center(const Corner& corner) { return {corner.x + 0.5, corner.z + 0.5}; }

}  // namespace

Result<HorizonCamera> HorizonCamera::load(const engine::Package& package) {
    auto policy = package.read_json(camera_file);
    if (!policy) return Error{policy.error()};
    JsonReader read(*policy, camera_file);
    HorizonCamera camera{.focal = read["focalMeters"].number(),
                         .near = read["nearMeters"].number(),
                         .fog_start = read["fogStartMeters"].number(),
                         .fog_end = read["fogEndMeters"].number(),
                         .day_ground = read["dayGround"].color(),
                         .night_ground = read["nightGround"].color()};

    std::string view_file = read["bakeView"].text();
    auto view_bytes = package.read(view_file);
    if (!view_bytes) return Error{view_bytes.error()};
    camera.bake.sha256 = engine::sha256_hex(*view_bytes);
    if (camera.bake.sha256 != read["bakeViewSha256"].text()) read["bakeViewSha256"].refuse("the bake view is another");
    auto view = engine::parse_json(engine::text_view(*view_bytes));
    if (!view) return Error{view_file + ": " + view.error()};
    JsonReader baked(*view, view_file);
    double pitch = baked["pitchDegrees"].number();
    camera.bake.pitch = pitch * pi / 180;
    camera.bake.pixels_per_meter = baked["pixelsPerMeter"].number();
    camera.bake.camera_distance = baked["cameraDistanceMeters"].number();
    if (pitch != read["pitchDegreesAboveGround"].number())
        read["pitchDegreesAboveGround"].refuse("differs from the bake view");
    if (auto done = baked.done(); !done) return Error{done.error()};
    return read.done(camera);
}

Result<NavigationPolicy> NavigationPolicy::load(const engine::Package& package) {
    return engine::read_document(package, navigation_file, [](const JsonReader& json) {
        return NavigationPolicy{json["entryRadiusMeters"].number(), json["exitRadiusMeters"].number(),
                                json["minScale"].number(), json["maxScale"].number()};
    });
}

Vec2 Navigation::local_ground(Vec2 ground) const {
    Vec2 d = ground - focus;
    double c = std::cos(view_angle()), s = std::sin(view_angle());
    return {c * d.x - s * d.y, s * d.x + c * d.y};
}

Vec2 Navigation::world_axis(Vec2 local) const {
    double c = std::cos(view_angle()), s = std::sin(view_angle());
    return {c * local.x + s * local.y, c * local.y - s * local.x};
}

double Navigation::depth(Vec2 ground) const {
    return camera_.focal - std::cos(camera_.bake.pitch) * local_ground(ground).y;
}

Vec2 Navigation::project_world(Vec3 point) const {
    Vec2 local = local_ground({point.x, point.z});
    double down = std::sin(camera_.bake.pitch), along = std::cos(camera_.bake.pitch);
    double distance = camera_.focal - along * local.y - down * point.y;
    if (distance < camera_.near) return behind_camera;
    return Vec2{local.x, down * local.y - along * point.y} * (camera_.bake.pixels_per_meter * camera_.focal / distance);
}

Vec2 Navigation::ground_inverse(Vec2 image) const {
    double down = std::sin(camera_.bake.pitch), along = std::cos(camera_.bake.pitch);
    double flat = image.y / (camera_.bake.pixels_per_meter * down);
    double denominator = camera_.focal + along * flat;
    if (denominator <= 0.00001) return focus + world_axis({beyond_horizon, beyond_horizon});
    double v = camera_.focal * flat / denominator;
    double scale = camera_.focal / (camera_.focal - along * v);
    return focus + world_axis({image.x / (camera_.bake.pixels_per_meter * scale), v});
}

double Navigation::scale_at(Vec2 ground) const {
    double distance = depth(ground);
    return distance < camera_.near ? 0 : camera_.focal / distance;
}

// As far as one looks down it follows the perspective. What stands before the lower edge of a wide screen doesn't swell
// any more: its pixels would be twice as coarse as all others.
double Navigation::picture_scale(Vec2 ground) const {
    const double scale = scale_at(ground);
    return scale <= 0 ? 0 : std::clamp(scale, policy_.min_scale, policy_.max_scale);
}

int Navigation::depth_order(Vec2 ground) const {
    return order::focus + static_cast<int>(local_ground(ground).y * order::per_meter);
}

int Navigation::standing_order(Vec2 ground, double foot) const {
    return std::clamp(depth_order(ground) + static_cast<int>(std::round(foot * order::per_meter_up)), order::farthest,
                      order::nearest);
}

double Navigation::horizon() const {
    return camera_.bake.pixels_per_meter * camera_.focal * std::tan(camera_.bake.pitch);
}

Facing Navigation::facing(Facing world) const { return nearest_facing(yaw_of(world) - view_angle()); }

bool Navigation::tick(Vec2 position, const std::vector<Corner>& corners) {
    auto key = [](const Corner& corner) { return std::pair(corner.x, corner.z); };
    auto distance = [&](const Corner& corner) { return (cell_center(corner) - position).length(); };
    std::erase_if(latched_, [&](const auto& cell) {
        auto corner = std::find_if(corners.begin(), corners.end(), [&](const Corner& c) { return key(c) == cell; });
        return corner == corners.end() || distance(*corner) > policy_.exit_radius;
    });
    for (const Corner& corner : corners) {
        if (latched_.contains(key(corner)) || distance(corner) > policy_.entry_radius) continue;
        latched_.insert(key(corner));
        quarter = quarter == corner.target_view ? corner.return_view : corner.target_view;
        return true;
    }
    return false;
}

void Navigation::reset() {
    quarter = 0;
    render_angle.reset();
    latched_.clear();
}

}  // namespace game
