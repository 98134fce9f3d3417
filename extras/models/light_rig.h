#pragma once
// The light of a place as a scene in three dimensions has it: by the document that the game's pictures are lit by.
#include "engine/files/files.h"
#include "extras/space/scene.h"

namespace models {

struct LightRig {
    engine::model::AirNode* ambient = nullptr;
    engine::model::LightNode* sun = nullptr;
    std::vector<engine::model::LightNode*> points;  // each with a flame; as many as throw shadows in the game

    // Adds all of it to the scene.
    static engine::Result<LightRig> populate(engine::model::Scene& scene, const engine::Package& package,
                                             std::string_view document);
};

}  // namespace models
