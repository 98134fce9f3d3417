#pragma once
// The signs on the small map, seven pixels wide, drawn into a picture.
#include <string_view>

#include "engine/base/geometry.h"
#include "engine/canvas/image.h"

namespace game {

enum class MapMark : std::uint8_t { self, peer, npc, quest, shop, portal, mob, boss, tree };
MapMark map_mark(std::string_view kind);  // a slime for any unknown one

void put(engine::Image& picture, int x, int y, engine::Color color);  // nothing outside of it
// Its middle stands at x, y. `quarters`: clockwise, for arrows.
void draw_mark(engine::Image& picture, MapMark mark, int x, int y, engine::Color color, int quarters = 0);

}  // namespace game
