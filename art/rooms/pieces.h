#pragma once
// Everything a floor of the tower is put together from. Metres throughout; the front of a piece looks along +z.
#include "art/interface/board.h"
#include "art/place/models.h"

namespace art::rooms {

inline constexpr double panel_width = 3, wall_height = 3.3;

struct Panel {  // a piece of wall, painted from its lower left corner
    const char* name;
    void (*paint)(Board&);
    bool thin = false;                         // seen from both sides, and no sill is left of it from outside
    void (*paint_by_night)(Board&) = nullptr;  // where it looks otherwise then
};
struct Tile {  // of a floor, repeated over it; or a carpet or light that lies on one
    const char* name;
    double width, depth;
    void (*paint)(Board&);
    bool water = false;  // nobody walks there
    void (*paint_by_night)(Board&) = nullptr;
};
struct Block {  // five painted faces; never both wider and deeper than a metre, or it counts as floor
    const char* name;
    Vec3 size;
    void (*front)(Board&);
    void (*side)(Board&);
    void (*top)(Board&);
};
struct Thing {  // of solids, with a picture for each quarter turn
    const char* name;
    void (*build)(place::Model&);
    Vec3 size;                                   // of its body; what hangs or lies on something has none
    double halo = 0, halo_at = 0;                // of its lamp: radius and height
    enum Sides { all, one, front } sides = all;  // one: the same picture from everywhere; front: none from behind
    int pictures = 1;                            // of its movement, which begins again after the last
    double seconds = 0;                          // that each is shown
    int robot = -1;                              // nothing else builds it then
};

const std::vector<Panel>& panels();
const std::vector<Tile>& tiles();
const std::vector<Block>& blocks();
const std::vector<Thing>& things();

// The company's flower, as on its front.
void paint_flower(Board& b, double x, double y, double radius, Colour ground);

template <class Piece>
const Piece* find(const std::vector<Piece>& all, std::string_view name) {
    for (const Piece& piece : all)
        if (name == piece.name) return &piece;
    return nullptr;
}

}  // namespace art::rooms
