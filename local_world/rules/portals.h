#pragma once
// Doors and the elevator: from where each can be used, and where it leads. Whoever has doors of his own adds them.
#include "game/places/places.h"
#include "local_world/rules/fighters.h"

namespace local_world {

class Portals {
public:
    using Use = std::function<Result<void>(Visitor&)>;

    Portals(World& world, Fighters& fighters, const game::Places& places);

    void add(std::string id, Use use) { others_[std::move(id)] = std::move(use); }

private:
    struct Portal {
        std::string id;
        engine::Rect ground;        // from which it can be used
        std::vector<float> floors;  // on one of which one stands
        Point to;
        float looks = 0;  // the yaw there

        bool is_near(const Point& place) const;
    };
    Result<void> enter(const std::string& actor, const Portal& portal);

    Fighters& fighters_;
    std::vector<Portal> portals_;
    std::map<std::string, Use> others_;
};

}  // namespace local_world
