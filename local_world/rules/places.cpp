/*
 * Decides from loaded shapes how high the ground is and whether somebody can have got from one
 * point to another. Both questions first find the area around the point, whose id selects the
 * shapes to ask. For a move, leads collects the hulls nearby in near_, and is_free tests each
 * stretch against that list, so is_free means something only after leads has filled it. Although
 * leads is const it rewrites near_, so two calls on one object must not overlap.
 */
#include "local_world/rules/places.h"

#include <cmath>

namespace local_world {

using engine::JsonReader;
using engine::Vec2;
using engine::Vec3;
using game::AreaDefinition;
using game::Hull;

namespace {

constexpr std::string_view city = "android-start-room-v1", tower = "android-tamrik-interior-v1",
                           club = "android-club-interior-v1";
constexpr double grazing = 0.1;  // metres; a game rounds

Vec3 point_of(const Place& place) { return {place.x, place.y, place.z}; }

// Whether a straight way leads through it. Whoever is in it already may leave.
bool blocks(const Hull& hull, const Vec3& from, const Vec3& to) {
    constexpr double step_up = 0.2, head = 1;
    // What ends at most 0.2 above the higher end is stepped over, and what begins 1 or more above
    // the lower end is passed beneath.
    if (hull.top <= std::max(from.y, to.y) + step_up || hull.bottom >= std::min(from.y, to.y) + head) return false;
    // A cheap test before the exact one. Width and length together are at least the diagonal, so
    // it holds however the hull is turned.
    const double reach = hull.half_width + hull.half_length + std::abs(to.x - from.x) + std::abs(to.z - from.z);
    if (std::abs(hull.x - from.x) > reach || std::abs(hull.z - from.z) > reach) return false;
    const auto sure = [&](double half) {  // its corners may be missing, and its faces are touched
        // With a half of 1 and a corner of 0.5, 0.85 is left, and 0.75 after grazing. A thin wall
        // loses half of what is left at most, so it never shrinks to nothing.
        half -= hull.corner * 0.3;
        return half - std::min(grazing, half / 2);
    };
    const Vec2 half{sure(hull.half_width), sure(hull.half_length)};
    const Vec2 start = hull.local(from), way = hull.local(to) - start;
    if (std::abs(start.x) < half.x && std::abs(start.y) < half.y) return false;
    // The shares of the way at which it enters and leaves the hull. From -2 along 4 with an edge
    // at 1, one side gives 0.25 to 0.75; the other side can only narrow that.
    double enters = 0, leaves = 1;
    const auto clip = [&](double at, double along, double edge) {
        // Parallel to these two faces there is nothing to divide by: the way is either between
        // them throughout or misses the hull, which -1 makes certain.
        if (along == 0) {
            if (std::abs(at) >= edge) leaves = -1;
            return;
        }
        const double a = (-edge - at) / along, b = (edge - at) / along;
        enters = std::max(enters, std::min(a, b));
        leaves = std::min(leaves, std::max(a, b));
    };
    clip(start.x, way.x, half.x);
    clip(start.y, way.y, half.y);
    // Merely touching an edge or a corner gives equal shares and doesn't block.
    return enters < leaves;
}

}  // namespace

engine::Result<Places> Places::load(const engine::Package& package) {
    engine::Documents documents(package);
    Places places;
    places.city_ = documents.load<game::MeadowSolids>();
    places.tower_ = documents.load<game::TowerSolids>();
    places.club_ = documents.load<game::ClubSolids>();
    places.sluice_ = documents.load<game::DungeonTemplate>();
    places.areas_ = documents.read("ports/exterior-facade-v1/exterior-runtime-v1.json", [](const JsonReader& json) {
        std::vector<AreaDefinition> areas;
        for (const JsonReader& area : json["areas"].members()) areas.push_back(AreaDefinition::read(area));
        return areas;
    });
    places.areas_.push_back(documents.read("ports/pixel-club-v1/policy-v4.json",
                                           [](const JsonReader& json) { return AreaDefinition::read(json["area"]); }));
    for (int slot = 0; slot < places.sluice_.slots; ++slot) places.areas_.push_back(places.sluice_.definition(slot));
    // Each slot starts with an empty list, that is, with no gate shut.
    places.gates_.resize(static_cast<std::size_t>(places.sluice_.slots));
    return documents.done(std::move(places));
}

// Replaces the slot's whole list, so a higher first opens gates again. The slot must be from 0 to
// below sluice_.slots.
void Places::shut_gates(int slot, std::size_t first) {
    gates_[static_cast<std::size_t>(slot)] = sluice_.gates(first, sluice_.origin(slot));
}

// Height plays no part and the borders belong to the area. Where areas overlap, the one loaded
// first wins.
const AreaDefinition* Places::area(const Vec3& point) const {
    const auto found = std::ranges::find_if(areas_, [&](const AreaDefinition& area) {
        return std::abs(point.x - area.origin.x) <= area.width / 2 &&
               std::abs(point.z - area.origin.y) <= area.depth / 2;
    });
    return found == areas_.end() ? nullptr : &*found;
}

const AreaDefinition* Places::area_at(const Place& place) const { return area(point_of(place)); }

float Places::floor(const Place& feet) const {
    const Vec3 point = point_of(feet);
    const AreaDefinition* where = area(point);
    if (!where) return 0;
    return static_cast<float>(where->id == city    ? city_.floor(point)
                              : where->id == tower ? tower_.floor(point)
                              : where->id == club  ? club_.floor(point)
                                                   : 0);
}

bool Places::is_free(const Vec3& from, const Vec3& to) const {
    return std::ranges::none_of(near_, [&](const Hull* hull) { return blocks(*hull, from, to); });
}

bool Places::leads(const Place& from, const Place& to, float reach) const {
    const Vec3 start = point_of(from), end = point_of(to);
    const AreaDefinition* where = area(start);
    if (!where) return true;
    const bool stays = where->id == club  // whose walls stand nearer to its edge than anybody comes elsewhere
                           ? area(end) == where
                           : game::planar_distance(end, where->clamped(end)) <= grazing;
    if (!stays) return false;

    // If no branch below fills the list, nothing stands in the way and the straight line is free.
    near_.clear();
    if (where->id == city) {
        city_.find(start, end, reach, near_);
    } else if (where->id == tower) {
        tower_.find(start, end, reach, near_);
    } else if (const int slot = sluice_.slot_at(start.x); slot >= 0) {
        for (const Hull& gate : gates_[static_cast<std::size_t>(slot)]) near_.push_back(&gate);
    }
    if (is_free(start, end)) return true;

    // Tries 48 corners around the middle, 16 directions on each of three rings; a reach of 6 gives
    // rings at 2, 4 and 6 metres. Both legs must be free: blocks lets anyone out of a hull, so a
    // corner inside one is ruled out by the first leg.
    constexpr int ways = 16, rings = 3;
    const Vec3 middle = (start + end) * 0.5;
    for (int ring = 1; ring <= rings; ++ring)
        for (int way = 0; way < ways; ++way) {
            const double yaw = way * 2 * engine::pi / ways, away = reach * ring / rings;
            const Vec3 corner = middle + Vec3{std::sin(yaw), 0, std::cos(yaw)} * away;
            if (is_free(start, corner) && is_free(corner, end)) return true;
        }
    return false;
}

}  // namespace local_world
