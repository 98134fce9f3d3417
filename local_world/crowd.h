#pragma once
// Who stands where, and of whom a game hears. Telling everyone of everyone would cost a crowd's square, and games draw
// only those nearest to their own character.
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/files/files.h"

namespace local_world {

struct Point {
    float x = 0, y = 0, z = 0;  // metres, y up

    static Point at(engine::Vec3 point) {
        return {static_cast<float>(point.x), static_cast<float>(point.y), static_cast<float>(point.z)};
    }
    static Point at(engine::Vec2 point) { return at({point.x, 0, point.y}); }  // on the ground
};

// A person or a mob. All rows about it share it.
struct Being {
    std::string id;
    std::size_t number = 0;  // small, and taken again when nobody knows of it any more
};
using BeingRef = std::shared_ptr<const Being>;
constexpr std::size_t nobody = 0;  // the number of what is about none of them

// Somebody near a viewer.
struct Neighbour {
    explicit Neighbour(BeingRef who, bool far_away = false)
        : being(std::move(who)), number(being->number), afar(far_away) {}

    BeingRef being;
    std::size_t number;  // its own
    bool afar;           // told of with every second beat only
};

// Who came near a viewer, and who is no longer.
struct Passage {
    std::vector<Neighbour> come, gone;
};

// For whom rows are told.
class Viewer {
public:
    std::string actor;  // 32 hexadecimal digits; names the character in every table
    BeingRef self;      // the same
    // The last transactions that it knows of: what they did to those far away, and all else.
    std::uint64_t heard_afar = 0, heard = 0;
    bool hears_afar = true;  // with the news that are written for it now

    void turn_to(std::vector<Neighbour> near) { near_ = std::move(near); }
    Passage passage_to(const std::vector<Neighbour>& near) const;

    // visit(number, heard): each near it of whom it hears now, and what it knows.
    template <class Visit>
    void each_due(Visit visit) const {
        for (const Neighbour& each : near_)
            if (!each.afar || hears_afar) visit(each.number, each.afar ? heard_afar : heard);
    }

private:
    std::vector<Neighbour> near_;  // by number
};

class WorldTables;

class Crowd {
public:
    struct Limit {
        float metres = std::numeric_limits<float>::infinity();
        std::size_t count = std::numeric_limits<std::size_t>::max();
    };
    struct Limits {
        Limit people, mobs;

        static engine::Result<Limits> load(const engine::Package& package);
    };

    BeingRef being(const std::string& id);

    void gather(const WorldTables& tables);  // as everyone stands now, until somebody comes or goes
    std::vector<Neighbour> around(const BeingRef& self, const Point& place) const;  // by number, with itself

    Limits limits;

private:
    struct Member {
        float x = 0, z = 0;
        const BeingRef* being = nullptr;
    };
    struct Candidate {
        float away = 0;  // metres
        const BeingRef* being = nullptr;
    };
    using Members = std::vector<Member>;  // from west to east: whoever is near stands near in it
    static void find_nearest(const Members& members, const Member& self, Limit limit, std::vector<Candidate>& found);

    std::unordered_map<std::string, BeingRef> beings_;
    std::vector<std::size_t> free_numbers_;
    Members people_, mobs_;
    mutable std::vector<Candidate> found_;  // kept for its memory
};

}  // namespace local_world
