#pragma once
// A floor in words, one line for each thing, as data/ports/exterior-facade-v1/rooms-v1.json lists them. Turn 0 looks
// toward the viewer; every next one a quarter further to the right.
//   beyond COLOUR [COLOUR]                  what lies around and above; the second by night
//   above sky                               the real one; or "stars", where it is always night
//   floor NAME x z width depth              to stand on, from its far left corner
//   tile NAME x z width depth               the same, but only painted on what lies there
//   wall x z turn NAME NAME … | NAME …      from its left end as seen from inside; "-" is a gap, "|" ends a piece
//   far …                                   a wall that nobody reaches
//   put NAME x z [turn [height]]            a tile by its far left corner, all else by its middle
//   row NAME count step-x step-z x z [turn [height]]
#include "art/core/bakery.h"
#include "art/rooms/pieces.h"

namespace art::rooms {

inline constexpr Vec3 ways[4] = {{1, 0, 0}, {0, 0, -1}, {-1, 0, 0}, {0, 0, 1}};  // to the right, for each quarter turn

struct Area {
    double x = 0, z = 0, width = 0, depth = 0;
    Area grown(double by) const { return {x - by, z - by, width + 2 * by, depth + 2 * by}; }
};

struct Plan {
    struct Paving {  // painted in this order
        const Tile* tile;
        Area area;
    };
    struct Wall {  // one piece of it
        Vec3 left;
        int turn;
        std::vector<const Panel*> panels;  // null: a gap
        bool solid;

        double length() const { return panel_width * static_cast<double>(panels.size()); }
    };
    struct Put {  // a block or a thing
        std::string name;
        const Block* block;
        const Thing* thing;
        Vec3 at;
        int turn;

        Vec3 size() const;  // of its body, as it is turned
    };

    std::vector<std::string> beyond;
    std::string above;
    std::vector<Area> floors;
    std::vector<Paving> paving;
    std::vector<Wall> walls;
    std::vector<Put> furniture;

    // What can't be read or breaks a rule is told to the tray.
    static Plan read(Tray& tray, const std::string& floor, const engine::Json& lines);
};

}  // namespace art::rooms
