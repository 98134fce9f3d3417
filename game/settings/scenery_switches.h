#pragma once
// What a small machine can do without. Nobody writes these files but the player.
#include "engine/files/files.h"

namespace game {

inline bool switched_on(const engine::UserFiles& files, std::string_view name) {
    const auto json = files.read_json(name);
    return !json || engine::bool_or(*json, "enabled", true);
}

inline bool grass_wanted(const engine::UserFiles& files) { return switched_on(files, "grass-quality-v1.json"); }
inline bool sky_wanted(const engine::UserFiles& files) { return switched_on(files, "sky-quality-v1.json"); }

}  // namespace game
