#pragma once
// Takes a picture of the training room in each of its deeds, so that a change of figures or gear can be looked at.
#include <filesystem>

#include "engine/app/application.h"

namespace game {

// Writes room-idle-v1.png, room-combat-v1.png and so on. The room has to be known to the stage.
engine::Result<void> capture_gearing(engine::Application& application, const std::filesystem::path& folder);

}  // namespace game
