#pragma once
// Whole maps to begin with: the shipped one on other ground, and a passage with bends.
#include "engine/canvas/resources.h"
#include "game/render/map_document.h"

namespace game {

struct MapPreset {
    std::string name;
    MapDocument map;
    std::optional<engine::Vec2> start = {};  // where one has to stand to try it
};

// An error names the document.
engine::Result<std::vector<MapPreset>> load_map_presets(const engine::Package& package, const MapCatalog& catalog);

engine::TextureRef picture_of(const MapDocument& map, const MapCatalog& catalog);  // a pixel a metre

}  // namespace game
