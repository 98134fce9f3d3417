#pragma once
// Words on the screen: how those on buttons are compared, and how an id is shown.
#include "engine/base/utf8.h"

namespace game {

// Without blanks around them, and without capitals.
inline std::string normal_label(std::string_view text) { return engine::lower_case(engine::trimmed(text)); }

// "map_legend" as "Map Legend", "attackPower" as "Attack Power", "strike3" as "Strike 3".
std::string in_words(std::string_view id);

}  // namespace game
