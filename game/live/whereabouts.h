#pragma once
// Which place of the world the own character is in, and who shares it. Its row decides.
#include "game/live/player_columns.h"
#include "game/places/dungeon_template.h"
#include "game/places/place.h"

namespace game {

class Whereabouts {
public:
    explicit Whereabouts(std::vector<Place> places, DungeonTemplate dungeon = {});
    // The first is outdoors. Each floor of the tower is a place.
    static std::vector<Place> read(engine::Documents& documents);

    const Place* read(const Tables& tables, std::string_view self);  // the place that it left, if it did
    const Place& place() const { return places_[current_]; }

    // Whether another player is on the same floor, in the same room. All others are neither seen nor solid, nor is who
    // plays the club's records: the club shows that one.
    bool shares(const Row& player) const;

private:
    std::size_t find(engine::Vec3 stands) const;

    const DungeonTemplate dungeon_;
    std::vector<Place> places_;  // those of the dungeon are the last
    std::size_t current_ = 0;
    std::optional<PlayerColumns> column_;  // of the players last read
    std::string disc_jockey_;              // in the club
};

}  // namespace game
