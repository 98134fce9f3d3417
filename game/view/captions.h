#pragma once
// Where names stand over the world: over a head, or below the feet where they would lie on somebody. Of names that
// would lie over one another the nearest to the player is read.
//     captions.begin(own_body);
//     if (const auto spot = captions.place({.id = id, .away = away, .figure = body, .size = size})) letters.draw(…);
#include <optional>
#include <utility>
#include <vector>

#include "engine/base/geometry.h"

namespace game {

class Captions {
public:
    struct Caption {
        std::size_t id;       // whose it is
        double away;          // metres from the player
        engine::Rect figure;  // on the screen
        engine::Vec2 size;
        bool yields = true;  // to whoever stands before it and to nearer names; else to the own character alone
        bool sinks = true;   // where there is no room above
    };

    void begin(const engine::Rect& own);  // each frame: where the own character is seen
    // Somebody else. Those who stand farther back than a figure may lie under its name, but no large one's face, and
    // no name of loot, which counts as one.
    void stands(std::size_t id, const engine::Rect& figure, bool large = false) {
        seen_.push_back({id, figure, large});
    }
    // The last frame decides, so it doesn't matter who comes first in this one. None: there is no room.
    std::optional<engine::Rect> place(const Caption& caption);
    engine::Rect over_player(const Caption& caption) const;  // for what has to be read

private:
    struct Written {
        engine::Rect place;
        std::pair<double, std::size_t> rank;  // lower wins
        bool below;
    };
    struct Seen {
        std::size_t id;
        engine::Rect figure;
        bool large;
    };
    bool covers_somebody(const engine::Rect& place, const Caption& caption) const;

    engine::Rect own_;
    std::vector<Seen> seen_before_, seen_;
    std::vector<Written> before_, now_;
};

}  // namespace game
