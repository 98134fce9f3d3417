#pragma once
// A map of the shared world as its server sees it: how many there are of whom, where they are, and what can be said of
// each.
#include <optional>
#include <vector>

#include "engine/base/json.h"

namespace game {

// Kinds of what is on a map, in the order in which the console shows them.
enum class LiveKind : std::uint8_t { player, mob, boss, actor, event };
constexpr std::size_t live_kinds = 5;

struct LiveEntry {
    std::string id, name;
    std::optional<engine::Vec2> place;  // in the world, along x and z
    double health = 0, max_health = 0;  // neither: it has none
    std::string details;                // "name: Horn Slime", a line each

    // What was seen, for actions. It goes back to the server unchanged, and isn't shown.
    struct Sighting {
        engine::Json updated_at;
        std::int64_t version = 0;
        bool operator==(const Sighting&) const { return true; }
    } seen;

    friend bool operator==(const LiveEntry&, const LiveEntry&) = default;
};

struct LiveMap {
    struct Group {
        std::int64_t count = 0;  // on the server, which may list fewer
        std::vector<LiveEntry> entries;
        friend bool operator==(const Group&, const Group&) = default;
    };

    std::string id, summary;  // "meadow-2 · 64 × 64m · open"
    engine::Vec2 size, origin, spawn;
    std::array<Group, live_kinds> groups;

    // `lists`: the names of the groups. What makes no sense isn't there.
    static LiveMap read(const engine::Json& selected, const std::vector<std::string>& lists);
    const Group& group(LiveKind kind) const { return groups[static_cast<std::size_t>(kind)]; }
    friend bool operator==(const LiveMap&, const LiveMap&) = default;
};

}  // namespace game
