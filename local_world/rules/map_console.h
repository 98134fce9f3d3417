#pragma once
// The maps of the world as game masters see them: who and what is where, and what they do about one of them. Games ask
// anew every few seconds, and an action says of whom it is about what was seen, and when.
#include "local_world/rules/king.h"
#include "local_world/rules/sluice.h"

namespace local_world {

class MapConsole {
public:
    struct Map {
        std::string id, name, area;
        Point spawn;
        std::string cohort = "shared";  // for whom this copy of the place is
        std::string status = "open";
        std::size_t expedition = 0;  // how many are on it; 0: it is none
    };
    struct Data {
        std::string path;

        static engine::Result<Data> load(const engine::Package& package);
    };

    MapConsole(const Realm& realm, Requests& requests, Slimes& slimes, King& king, const Sluice& sluice,
               const Data& data);

private:
    using Maps = std::vector<Map>;  // floors of one place from the lowest up
    static Maps lasting(const game::Places& places, const Point& revival);
    struct Sighting {
        std::string map, id;
        std::int64_t at = 0, version = 0;
    };

    ApiReply answer(const engine::Json& body);
    ApiReply read(const std::string& wanted) const;
    Result<bool> act(const std::string& action, const Sighting& seen);  // false: that isn't so any more

    Maps maps() const;  // as they are now: expeditions come and go
    const Map* map_at(const Maps& maps, const Point& place) const;
    engine::Json person(const PlayerRow& row, const Fighter* fighter) const;
    engine::Json about(const Mob& mob) const;
    engine::Json events(const Map& map) const;

    World& world_;
    const Ways ways_;
    Mobs& mobs_;
    Fighters& fighters_;
    const Parties& parties_;
    Slimes& slimes_;
    King& king_;
    const Sluice& sluice_;
    const Maps maps_;
};

}  // namespace local_world
