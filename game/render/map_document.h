#pragma once
// The starting area: 24 × 16 cells of one metre, each with a ground tile and whether one can stand on it, up to one
// decoration a cell, and corners that turn the view. A document is read whole or refused with one of a few texts.
#include <array>
#include <map>
#include <string>
#include <vector>

#include "game/places/place.h"
#include "game/view/navigation.h"

namespace game {

// What the atlas offers to a map.
struct MapCatalog {
    std::string view_sha256;
    std::vector<std::string> ground, decoration;                // ids
    std::vector<engine::Color> ground_colors{};                 // of the tiles seen from afar
    std::map<std::string, std::string, std::less<>> labels{};   // of both
    std::map<std::string, engine::Vec3, std::less<>> bodies{};  // what is solid: half extents, and the height as y
};

std::string cell_key(int x, int z);  // "3:4", as documents name a cell

struct Decoration {
    std::string asset;
    int x = 0, z = 0;  // its cell; it stands in the middle
    int turn = 0;      // quarters

    std::string key() const { return cell_key(x, z); }
    engine::Vec2 ground() const { return {x + 0.5, z + 0.5}; }
    friend bool operator==(const Decoration&, const Decoration&) = default;
};

class MapDocument {
public:
    static constexpr int width = 24, depth = 16, cell_count = width * depth, most_corners = 40;

    static engine::Result<MapDocument> read(const engine::Json& document, const MapCatalog& catalog);
    std::string write(const MapCatalog& catalog) const;  // for people: lines of their own, keys in order

    std::int64_t revision = 0;
    std::array<std::uint16_t, cell_count> ground{};  // places in the catalog's list
    std::array<bool, cell_count> walkable{};
    std::vector<Decoration> decorations;  // at most one a cell, row by row
    std::vector<Corner> corners;          // likewise
    std::vector<MapMarker> markers;
    engine::Json others = engine::Json::object();  // what else the document says; it is kept

    static constexpr engine::Rect area{0, 0, width, depth};
    static bool holds(int x, int z) { return x >= 0 && z >= 0 && x < width && z < depth; }
    static std::size_t cell(int x, int z) { return static_cast<std::size_t>(z * width + x); }

    friend bool operator==(const MapDocument&, const MapDocument&) = default;
};

}  // namespace game
