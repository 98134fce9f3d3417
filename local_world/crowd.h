#pragma once
// Who stands where, and of whom a game hears. Telling everyone of everyone would cost a crowd's square, and games draw
// only those nearest to their own character.
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/files/files.h"

namespace local_world {

struct Place {
    float x = 0, y = 0, z = 0;  // metres, y up

    static Place at(engine::Vec3 point) {
        return {static_cast<float>(point.x), static_cast<float>(point.y), static_cast<float>(point.z)};
    }
    static Place at(engine::Vec2 point) { return at({point.x, 0, point.y}); }  // on the ground
};

// A person or a mob. All rows about it share it.
struct Being {
    std::string id;
    std::size_t number = 0;  // small, and taken again when nobody knows of it any more
};
using BeingRef = std::shared_ptr<const Being>;
constexpr std::size_t nobody = 0;  // the number of what is about none of them

// Who came near a viewer, and who is no longer.
struct Passage {
    std::vector<BeingRef> come, gone;
};

// For whom rows are told.
class Viewer {
public:
    std::string actor;        // 32 hexadecimal digits; names the character in every table
    std::uint64_t heard = 0;  // the last transaction that it knows of

    bool sees(std::size_t number) const { return number < sees_.size() && sees_[number]; }
    void turn_to(std::vector<BeingRef> near);
    Passage passage_to(const std::vector<BeingRef>& near) const;

private:
    std::vector<BeingRef> near_;
    std::vector<char> sees_{true};  // by number; what is about nobody is for everyone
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

    void gather(const WorldTables& tables);                        // as everyone stands now
    std::vector<BeingRef> around(const std::string& actor) const;  // by number; the actor is among them

    Limits limits;

private:
    struct Member {
        BeingRef being;
        Place place;
    };

    std::unordered_map<std::string, BeingRef> beings_;
    std::vector<std::size_t> free_numbers_;
    std::vector<Member> people_, mobs_;
    struct Candidate {
        float away = 0;  // metres, squared
        std::size_t number = 0;
        const BeingRef* being = nullptr;
    };
    mutable std::vector<Candidate> found_;  // kept for its memory
};

}  // namespace local_world
