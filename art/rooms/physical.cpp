/*
 * Builds one JSON document of the tower's solid shapes from the plans of its floors. The
 * constructor lays out the profile and the empty lists, and add then appends one floor to the
 * profile and its slabs, walls, water and furniture to the geometry. Every shape goes through box,
 * which turns two corners into a centre, a width, a depth and two heights. Each call to add
 * extends the same document, so a floor added twice would appear twice.
 */
#include "art/rooms/physical.h"

namespace art::rooms {
namespace {

using engine::Json;

constexpr double thick = 0.3, barrier = 7.5;  // metres; nobody jumps over a wall

}  // namespace

Solids::Solids(const Json& center)
    : document_{{"schema", "brackenfold.tower-solids.v1"},
                {"profile",
                 {{"center", center},
                  {"baseOffset", 0},
                  {"body", {{"height", 1.8}}},
                  {"door",
                   {{"x", 0},
                    {"z", 40},
                    {"interactionRadius", 4.2},
                    {"verticalTolerance", 0.35},
                    {"cooldownMs", 1500},
                    {"outsideZ", 44},
                    {"insideZ", 38}}},
                  {"elevator",
                   {{"x", -6}, {"z", -23}, {"interactionRadius", 4}, {"cooldownMs", 1500}, {"destinationZ", -22}}},
                  {"floors", Json::array()}}},
                {"geometry", {{"surfaces", Json::array()}, {"walls", Json::array()}, {"fixtures", Json::array()}}}} {}

// Low must not exceed high on any axis, or the sizes come out negative. From x 2 to x 6 gives a
// centre of 4 and a width of 4.
void Solids::box(const char* group, const std::string& id, Vec3 low, Vec3 high) {
    document_["geometry"][group].push_back({{"id", id},
                                            {"x", (low.x + high.x) / 2},
                                            {"z", (low.z + high.z) / 2},
                                            {"width", high.x - low.x},
                                            {"depth", high.z - low.z},
                                            {"bottom", low.y},
                                            {"top", high.y}});
}

void Solids::add(const Json& floor, const Plan& plan) {
    const double height = floor.at("height");
    document_["profile"]["floors"].push_back({{"id", floor.at("id")}, {"height", height}});
    int count = 0;
    // One count runs through all shapes of a floor and starts again with the next, so ids differ
    // only if the floors' own ids do. The first slab of floor 3 is floor-3-1.
    const auto id = [&](const std::string& what) {
        return what + "-" + floor.at("id").get<std::string>() + "-" + std::to_string(++count);
    };
    for (const Area& a : plan.floors)
        box("surfaces", id("floor"), {a.x, height - thick, a.z}, {a.x + a.width, height, a.z + a.depth});
    for (const Plan::Wall& wall : plan.walls) {
        const Vec3 along = ways[wall.turn], out = ways[(wall.turn + 1) % 4] * thick;
        for (std::size_t i = 0; wall.solid && i < wall.panels.size(); i++) {
            if (!wall.panels[i]) continue;
            // Neighbouring panels are joined into one long box. With panels 1, 1, 0, 1 the first
            // box covers 0 and 1, and the second covers 3. Going on from end skips only the gap,
            // which needs no box.
            std::size_t end = i;
            while (end < wall.panels.size() && wall.panels[end]) end++;
            const Vec3 a = wall.left + along * (panel_width * static_cast<double>(i)),
                       b = wall.left + along * (panel_width * static_cast<double>(end)) + out;
            // A wall may run toward smaller x or z, so the corners are sorted before box gets
            // them.
            box("walls", id("wall"), {std::min(a.x, b.x), height, std::min(a.z, b.z)},
                {std::max(a.x, b.x), height + barrier, std::max(a.z, b.z)});
            i = end;
        }
    }
    for (const Plan::Paving& p : plan.paving) {
        // The barrier over water starts this far inside its area, which leaves a rim to walk on.
        constexpr double shore = 0.35;
        if (p.tile->water)
            box("fixtures", id(p.tile->name), {p.area.x + shore, height, p.area.z + shore},
                {p.area.x + p.area.width - shore, height + barrier, p.area.z + p.area.depth - shore});
    }
    for (const Plan::Put& put : plan.furniture) {
        const Vec3 size = put.size();
        // Pieces without a width have no body and use up no number.
        if (size.x <= 0) continue;
        const Vec3 low{put.at.x - size.x / 2, height + put.at.y, put.at.z - size.z / 2}, high = low + size;
        const std::string name = id(put.name);
        box("fixtures", name, low, high);
        box("surfaces", name + "-top", {low.x, high.y - 0.05, low.z}, high);  // whoever jumps up there can stand
    }
}

}  // namespace art::rooms
