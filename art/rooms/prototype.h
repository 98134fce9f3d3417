#pragma once
// A piece as the game gets it: faces in metres, and where their pictures lie. Whatever has no faces is drawn as a
// sprite, with a frame for each quarter turn.
#include <array>

#include "art/rooms/plan.h"

namespace art::rooms {

struct Face {
    std::vector<Vec3> points;  // upper left first, clockwise as seen from its front
    Vec3 normal;
    int frame;
};

// A picture and what it shows: the part of a view of the piece, turned by as many quarters as its place among the
// frames says and seen straight from 30 degrees above.
struct Shot {
    Picture picture;
    double x = 0, y = 0, width = 0, height = 0;  // its middle and size in that view, in metres; y goes down
    double pixels_per_metre = Board::texels;
    std::vector<Picture> next;  // of what moves; equally large
};

struct Prototype {
    std::string id;
    Vec3 low, high;  // what it takes up
    std::vector<Face> faces;
    std::array<Shot, 4> frames;
    double seconds = 0;  // that each picture of its movement is shown
};

Prototype ground_piece(const std::string& id, const Area& area, Picture picture);
Prototype tile_piece(const Tile& tile, bool by_night);
Prototype wall_piece(const Plan::Wall& wall, bool by_night);
std::array<Prototype, 2> block_pieces(const Block& block);  // its sides, and its top
Prototype thing_piece(const Thing& thing, const View& view);

}  // namespace art::rooms
