#pragma once
// Two preferences that the game keeps but has no use for: with how many pixels models are drawn, and how they look.
#include "engine/ui/containers.h"
#include "game/settings/preferences.h"

namespace reserve {

class ModelSettings final : public engine::Column {
public:
    explicit ModelSettings(game::Preferences& preferences);
};

}  // namespace reserve
