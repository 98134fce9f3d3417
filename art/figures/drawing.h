#pragma once
// One wearable in one pose, as the game will store it, and whole figures put together again from such layers.
#include <vector>

#include "art/core/render.h"
#include "art/figures/wardrobe.h"

namespace art {

inline constexpr int canvas_width = 256, canvas_height = 192;  // every layer of every frame is drawn on this
inline constexpr int foot_x = 128, foot_y = 142;               // where on it the figure stands

inline constexpr const char* facings[8] = {"front", "front_right", "right", "back_right",
                                           "back",  "back_left",   "left",  "front_left"};

// Its solids where a figure wears them; facing in degrees.
Sculpt sewn(const Wearable& thing, const Pose& pose, double facing, const View& view);
Sprite draw(const Wearable& thing, const Pose& pose, int facing, const View& view);
Sprite draw(const std::vector<Wearable>& things, const Pose& pose, int facing, const View& view);
void dye(Grid<Pixel>& pixels, const std::vector<Dye>& dyes);

// The same that the game's shader does: the nearest layer wins, then ink.
Sprite dressed(const std::vector<Sprite>& layers);

}  // namespace art
