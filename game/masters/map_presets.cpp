/*
 * Builds the maps one can begin with from two shipped documents, and small pictures of maps. Three
 * presets are the starting map with its ground repainted by a function of the cell, and the last
 * is the hallway as read, with a place to stand. A document that fails, or a tile name that the
 * catalog lacks, ends the loading with an error and no presets.
 */
#include "game/masters/map_presets.h"

#include <algorithm>
#include <cmath>

#include "game/hud/map_marks.h"

namespace game {

using engine::Error;
using engine::Result;

namespace {

constexpr char folder[] = "ports/pixel-landscape-v1/";

Result<MapDocument> read(const engine::Package& package, const char* name, const MapCatalog& catalog) {
    const std::string file = std::string(folder) + name;
    const auto document = package.read_json(file);
    if (!document) return Error{document.error()};
    auto map = MapDocument::read(*document, catalog);
    // Errors from the map's content get the file's name in front here.
    if (!map) return Error{file + ": " + map.error()};
    return map;
}

const char* clearing(int, int z) { return z == 7 || z == 8 ? "ground-1" : "ground-0"; }
// Columns 4 to 19 and rows 3 to 12 make a plaza of 16 by 10 cells.
const char* plaza(int x, int z) { return x >= 4 && x <= 19 && z >= 3 && z <= 12 ? "ground-2" : "ground-0"; }
// Rows 7, 8 and 9 are less than 2 away from row 8, so the trail is three cells wide.
const char* trail(int, int z) { return std::abs(z - 8) < 2 ? "ground-1" : "ground-3"; }

constexpr struct {
    const char* name;
    const char* (*tile)(int x, int z);
} grounds[] = {{"Rudada clearing", clearing}, {"Corporate plaza", plaza}, {"Rocky trail", trail}};

}  // namespace

Result<std::vector<MapPreset>> load_map_presets(const engine::Package& package, const MapCatalog& catalog) {
    const auto start = read(package, "starting-map-v3.json", catalog),
               hallway = read(package, "hallway-map-v2.json", catalog);
    for (const auto* map : {&start, &hallway})
        if (!*map) return Error{map->error()};

    std::vector<MapPreset> presets;
    for (const auto& [name, tile] : grounds) {
        // A full copy, so everything but the ground stays as in the starting map. The reference
        // holds until the next preset is added.
        MapPreset& preset = presets.emplace_back(MapPreset{name, *start});
        for (int z = 0; z < MapDocument::depth; ++z)
            for (int x = 0; x < MapDocument::width; ++x) {
                // The patterns give names, but the document stores indices into this catalog, so
                // each name is looked up.
                const auto found = std::ranges::find(catalog.ground, tile(x, z));
                if (found == catalog.ground.end()) return Error{std::string(tile(x, z)) + " isn't in the atlas"};
                preset.map.ground[MapDocument::cell(x, z)] = static_cast<std::uint16_t>(found - catalog.ground.begin());
            }
    }
    presets.push_back({"Hallway test", *hallway, engine::Vec2{7.5, 8.5}});
    return presets;
}

// The ground alone is drawn, one pixel to a cell with z running down. Each ground index needs its
// entry in ground_colors.
engine::TextureRef picture_of(const MapDocument& map, const MapCatalog& catalog) {
    engine::Image picture(MapDocument::width, MapDocument::depth);
    for (int z = 0; z < picture.height; ++z)
        for (int x = 0; x < picture.width; ++x)
            put(picture, x, z, catalog.ground_colors[map.ground[MapDocument::cell(x, z)]]);
    return std::make_shared<engine::Texture>(std::move(picture));
}

}  // namespace game
