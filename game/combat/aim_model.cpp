/*
 * Picks whom a blow is turned toward. AimModel::profile says how far an ability reaches and
 * whether it is aimed at all; select goes through the targets from the nearest outward and returns
 * the first whose line of sight isn't blocked. The policy limits targets, sight tests and hulls,
 * and going over a limit means no aim or a blocked line, not a partial answer. select writes to
 * between_ although it is const, so one model can't serve two threads at once.
 */
#include "game/combat/aim_model.h"

#include <cmath>

namespace game {

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr char aim_file[] = "ports/nearest-enemy-aim-v1/policy-v1.json";
constexpr char bodies_file[] = "ports/city-playability-v1/controls-policy-v1.json";
constexpr double equal = 0.00001;

bool before(const AimModel::Aim& a, const AimModel::Aim& b) {
    // The tolerance grows with distance, 0.0002 m at 20 m, and the id settles near ties so that
    // the order of the list doesn't.
    if (std::abs(a.distance - b.distance) >= equal * std::max(1.0, a.distance)) return a.distance < b.distance;
    return a.target->id < b.target->id;
}

}  // namespace

engine::Result<AimModel> AimModel::load(const engine::Package& package) {
    engine::Documents documents(package);
    AimModel model;
    model.policy_ = documents.read(aim_file, [](const engine::JsonReader& json) {
        const engine::JsonReader palette = json["palette"];
        return Policy{.handlers = json["handlers"].texts(),
                      .preview_seconds = json["previewIntervalSeconds"].number(),
                      .maximum_targets = static_cast<std::size_t>(json["maximumCandidates"].integer()),
                      .maximum_sight_tests = static_cast<std::size_t>(json["maximumLOSChecks"].integer()),
                      .maximum_hulls = static_cast<std::size_t>(json["maximumHulls"].integer()),
                      .minimum_direction = json["minimumDirectionMeters"].number(),
                      .aim_height = json["aimHeightMeters"].number(),
                      .marker = {.step = json["markerPixelStep"].number(),
                                 .half_size = json["markerHalfSizePixels"].number(),
                                 .corner = json["markerCornerPixels"].number(),
                                 .outline = palette["outline"].color(),
                                 .target = palette["target"].color()}};
    });
    model.mob_radius_ = documents.read(
        bodies_file, [](const engine::JsonReader& json) { return json["normalMobBodyRadiusMeters"].number(); });
    model.mobs_ = documents.load<MobKinds>();
    return documents.done(std::move(model));
}

double AimModel::wider(std::string_view mob) const { return std::max(0.0, mobs_.of(mob).body - mob_radius_); }

AimModel::Profile AimModel::profile(const Ability* ability, bool in_air) const {
    if (!ability) return {};
    const AbilityVariant& variant = ability->variant(in_air);
    const bool by_hand = ability->handler == "melee";
    // Blows by hand are aimed unless they smash, other abilities when the policy lists their
    // handler. The empty profile has a range of 0, which select turns away.
    if (by_hand ? variant.smash : !std::count(policy_.handlers.begin(), policy_.handlers.end(), ability->handler))
        return {};
    return {.range = variant.range + (by_hand ? mob_radius_ : 0),
            .minimum_range = variant.minimum_range,
            .max_vertical_distance = variant.max_vertical_distance,
            .allow_unfocused = variant.allow_unfocused};
}

std::optional<AimModel::Aim> AimModel::select(Vec3 origin, const std::vector<Target>& targets, const Profile& profile,
                                              std::string_view map_id, const FindHulls& find_hulls) const {
    if (!is_finite(origin) || targets.size() > policy_.maximum_targets || !(profile.range > 0)) return {};
    // With a positive minimum_direction this also keeps the division by distance below from
    // meeting 0.
    const double nearest = std::max(profile.minimum_range, policy_.minimum_direction);
    const auto reach = [&](const Target& target) -> std::optional<Aim> {
        if (!is_finite(target.position) || !(target.health > 0) || (!target.map_id.empty() && target.map_id != map_id))
            return {};
        const Vec3 way = target.position - origin;
        const double distance = std::hypot(way.x, way.z);
        // The minimum is measured to the middle, the range to the side: a target 5 m off and 1.5
        // wider lies at 3.5, within a range of 4.
        if (distance < nearest || distance - target.wider > profile.range ||
            std::abs(way.y) > profile.max_vertical_distance)
            return {};
        // Direction divides by the whole distance to stay a unit vector. The pointer leads into
        // the caller's list, which has to outlive the result.
        return Aim{&target, distance - target.wider, Vec2(way.x, way.z) / distance};
    };
    // One after the other, the nearest first, until one can be seen.
    std::optional<Aim> last;
    for (std::size_t tests = 0; tests < policy_.maximum_sight_tests; ++tests) {
        // Finds the nearest one that comes after last, so nothing has to be sorted. Two targets
        // with the same id and distance count as one here.
        std::optional<Aim> next;
        for (const Target& target : targets)
            if (const auto aim = reach(target); aim && (!last || before(*last, *aim)) && (!next || before(*aim, *next)))
                next = aim;
        if (!next) return {};
        const Vec3 eyes(0, policy_.aim_height, 0);
        // find_hulls adds to the list, so the hulls of the target before have to go first.
        between_.clear();
        find_hulls(origin, next->target->position, between_);
        if (!blocked(origin + eyes, next->target->position + eyes, between_)) return next;
        last = next;
    }
    return {};
}

bool AimModel::blocked(Vec3 from, Vec3 to, const HullSweep::Hulls& hulls) const {
    if (hulls.size() > policy_.maximum_hulls) return true;
    for (const Hull* hull : hulls) {
        const Vec2 a = hull->local(from), b = hull->local(to);
        const double wide = std::abs(hull->half_width), deep = std::abs(hull->half_length);
        const struct {
            double from, to, low, high;
        } axes[] = {{a.x, b.x, -wide, wide}, {from.y, to.y, hull->bottom, hull->top}, {a.y, b.y, -deep, deep}};
        double enter = 0.001, leave = 0.999;  // what touches an end of the line hides nothing
        for (const auto& axis : axes) {
            const double way = axis.to - axis.from;
            if (std::abs(way) < equal) {
                // Along this axis the line hardly moves: either it is within the span throughout,
                // or the -1 keeps leave below enter for good.
                if (axis.from < axis.low || axis.from > axis.high) leave = -1;
                continue;
            }
            // Shares of the way at which the line meets the two faces: from -4 to 6, a span of -1
            // to 1 gives 0.3 and 0.5. Going the other way swaps them, hence min and max below.
            const double low = (axis.low - axis.from) / way, high = (axis.high - axis.from) / way;
            enter = std::max(enter, std::min(low, high));
            leave = std::min(leave, std::max(low, high));
        }
        // The line is inside the hull where its stretches on the three axes overlap.
        if (enter <= leave) return true;
    }
    return false;
}

}  // namespace game
