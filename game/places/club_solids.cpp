/*
 * Loads a hall's terrain and stage from three documents and decides where a step in it ends.
 * ground() gives heights of the terrain itself, while feet count from the ground beneath them;
 * level_, the terrain's height in the middle of the hall, ties the two together. walk() first
 * settles x and z, then lifts or lowers the feet between floor and ceiling at that place.
 */
#include "game/places/club_solids.h"

#include <algorithm>
#include <cmath>

#include "engine/base/blend.h"

namespace game {

using engine::JsonReader;
using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {

// x runs from -676 to -624 and z from -436 to -364, so the middle is at -650, -400.
constexpr Rect hall{-676, -436, 52, 72};
constexpr double ceiling = 24, body_height = 1.8;
// Someone walking follows the floor down by up to this much in a step; a deeper drop is a fall.
constexpr double falling_gap = 0.04;

// std::clamp needs its lower bound not to exceed the upper one, so the radius may be at most 26,
// half the shorter side.
Vec3 inside(Vec3 point, double radius) {
    return {std::clamp(point.x, hall.x + radius, hall.right() - radius), point.y,
            std::clamp(point.z, hall.y + radius, hall.bottom() - radius)};
}

}  // namespace

engine::Result<ClubSolids> ClubSolids::load(const engine::Package& package) {
    engine::Documents documents(package);
    ClubSolids club;
    club.stage_ = documents.read("ports/pixel-club-v1/policy-v2.json", [](const JsonReader& json) {
        const JsonReader stage = json["venue"]["stage"];
        return Stage{stage["width"].number(), stage["height"].number(), stage["rampStartZ"].number(),
                     stage["rampEndZ"].number()};
    });
    club.patch_ = documents.read("ports/pixel-club-v1/terrain-patch-v1.json", [](const JsonReader& json) {
        HeightGrid patch{.left = json["minX"].number(),
                         .top = json["minZ"].number(),
                         .step = json["step"].number(),
                         .columns = static_cast<int>(json["columns"].integer()),
                         .rows = static_cast<int>(json["rows"].integer())};
        // The grid divides by the step. Written with a negation, the test turns away NaN as well.
        if (!(patch.step > 0)) json["step"].refuse("isn't above 0");
        // The grid reads the four corners of a square, so it needs two columns and two rows.
        // Returning here also keeps negative counts out of the size below.
        if (patch.columns < 2 || patch.rows < 2) return json.refuse("is too small"), patch;
        patch.heights = json["values"].numbers(static_cast<std::size_t>(patch.columns) * patch.rows);
        return patch;
    });
    club.terraces_ = documents.read("estate-terrain-web144-v1.json", [](const JsonReader& json) {
        std::vector<Terrace> terraces;
        for (const JsonReader& terrace : json["terraces"].items())
            terraces.push_back({{terrace["center"]["x"].number(), terrace["center"]["z"].number()},
                                terrace["width"].number(),
                                terrace["depth"].number(),
                                terrace["height"].number(),
                                terrace["blendMeters"].number()});
        return terraces;
    });
    // Comes last because ground() reads both the patch and the terraces; a patch that failed to
    // load has no heights to sample.
    if (documents.sound()) club.level_ = club.ground({hall.center().x, 0, hall.center().y});
    return documents.done(std::move(club));
}

// Each terrace pulls the height left by those before it towards its own, so their order matters
// where they overlap.
double ClubSolids::ground(Vec3 point) const {
    double height = patch_.at(point.x, point.z);
    for (const Terrace& terrace : terraces_) {
        // The larger overhang counts, not the diagonal. For a terrace 10 wide and 6 deep, a point
        // 7 and 4 from its centre is 2 and 1 outside, so 2; with a blend of 4 the fade is 0.5.
        // Inside, the division is skipped, which lets a blend be 0.
        const double outside = std::max({0.0, std::abs(point.x - terrace.center.x) - terrace.width / 2,
                                         std::abs(point.z - terrace.center.y) - terrace.depth / 2}),
                     fade = outside > 0 ? outside / terrace.blend : 0;
        height += (terrace.height - height) * (1 - engine::smooth(fade));
    }
    return height;
}

bool ClubSolids::admits(Vec3 feet) const {
    constexpr double grazing = 0.03;
    // Adding the relief turns feet above the local ground into a height above the hall's floor,
    // where the limits are constant.
    const double height = feet.y + relief(feet);
    return std::abs(feet.x - hall.center().x) < hall.width / 2 &&
           std::abs(feet.z - hall.center().y) < hall.height / 2 && height >= -grazing && height < ceiling;
}

double ClubSolids::stage(Vec3 point) const {
    if (std::abs(point.x - hall.center().x) > stage_.width / 2) return 0;
    // With a ramp from z -420 to -424, a point at -421 is a quarter of the way up.
    const double up = (stage_.ramp_from - point.z) / (stage_.ramp_from - stage_.ramp_to);
    return stage_.height * std::clamp(up, 0.0, 1.0);
}

MoveResult ClubSolids::walk(Vec3 from, Vec3 to, bool in_air, double radius,
                            const std::vector<ContactBody>& bodies) const {
    Vec3 point = inside(to, radius);
    for (const ContactBody& body : bodies) {
        const Vec2 center{body.x, body.z}, away = Vec2{point.x, point.z} - center;
        const double distance = away.length();
        if (distance >= body.radius) continue;
        const Vec2 rim = center + (distance > 0.001 ? away / distance : Vec2{1, 0}) * body.radius;
        point.x = rim.x, point.z = rim.y;
    }
    // A body near a wall may have pushed the point out of the hall.
    point = inside(point, radius);
    // Whoever flies over a terrace keeps the height in the hall.
    if (in_air || from.y > 0.025) point.y += ground(from) - ground(point);
    // Both are measured from the ground beneath the point. The feet get no higher than 24 - 1.8 =
    // 22.2 above the hall's floor, so that the head stays under the ceiling.
    const double lowest = floor(point), highest = level_ + ceiling - body_height - ground(point);
    const bool falling = !in_air && point.y > lowest + falling_gap;
    const bool stands = point.y < lowest || (!in_air && !falling);  // also on the way down the ramp
    point.y = stands ? lowest : std::min(point.y, highest);
    return {.position = point, .support = lowest, .landed = to.y <= lowest + 0.001, .falling = falling};
}

}  // namespace game
