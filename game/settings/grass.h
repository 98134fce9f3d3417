#pragma once
// Whether grass grows on this device: a small machine can do without. Nobody writes this file but the player.
#include "engine/files/files.h"

namespace game {

inline bool grass_wanted(const engine::UserFiles& files) {
    const auto file = files.read("grass-quality-v1.json");
    const auto json = file ? engine::parse_json(engine::text_view(*file)) : engine::Error{file.error()};
    return !json || engine::bool_or(*json, "enabled", true);
}

}  // namespace game
