#pragma once
// Writes the pages of a land: ground tiles in three sizes, and what stands there from all four sides, with its depth.
#include "art/core/bakery.h"
#include "art/place/ground.h"
#include "art/place/models.h"

namespace art::place {

// Gives the manifest that leads to both pages. What moves has, beside `rect`, the corners of its `next` pictures, each
// as large and shown for so many `seconds`.
engine::Json write_scenery(Tray& tray, const std::string& colour_page, const std::string& depth_page,
                           const std::vector<GroundTile>& tiles, const std::vector<const Thing*>& things);

}  // namespace art::place
