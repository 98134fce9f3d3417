#pragma once
// Where names stand over the world. Of those that would lie over one another the nearest to the player is read.
//     if (captions.claim(place, away, id)) letters.draw(…);
#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/base/geometry.h"

namespace game {

class Captions {
public:
    void begin() {  // each frame
        std::swap(before_, now_);
        now_.clear();
    }

    // `away`: metres from the player. The last frame decides, so it doesn't matter who comes first in this one.
    bool claim(const engine::Rect& place, double away, std::size_t id) {
        const Claim own{place, {std::floor(away), id}};  // whole metres, or names would take turns with every step
        now_.push_back(own);
        return std::none_of(before_.begin(), before_.end(), [&](const Claim& other) {
            return other.rank < own.rank && !other.place.intersection(place).empty();
        });
    }

private:
    struct Claim {
        engine::Rect place;
        std::pair<double, std::size_t> rank;  // lower wins
    };
    std::vector<Claim> before_, now_;
};

}  // namespace game
