#pragma once
// Colours as data files write them: "#rrggbb" or "#rrggbbaa".
#include <optional>

#include "engine/base/geometry.h"
#include "engine/base/json.h"

namespace game {

std::optional<engine::Color> parse_color(std::string_view text);  // the "#" may be missing
engine::Color read_color(const engine::JsonReader& value);

}  // namespace game
