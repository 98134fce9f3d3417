#pragma once
// Which place of the world the own character is in, and who shares it. Its row decides.
#include "game/live/player_columns.h"
#include "game/places/places.h"

namespace game {

class Whereabouts {
public:
    explicit Whereabouts(const Places& places) : places_(places) {}

    const Place* read(const Tables& tables, std::string_view self);  // the place that it left, if it did
    const Place& place() const { return places_[current_]; }

    // Whether another player is on the same floor, in the same room. All others are neither seen nor solid, nor is who
    // plays the club's records: the club shows that one.
    bool shares(const Row& player) const;

private:
    const Places& places_;
    std::size_t current_ = 0;              // outdoors
    std::optional<PlayerColumns> column_;  // of the players last read
    std::string disc_jockey_;
};

}  // namespace game
