#pragma once
// What is written over the world is as large as what is written on the glass before it: the shorter side of the screen
// counts.
#include "game/view/screen_mapping.h"

namespace game {

inline double writing_scale(const ScreenMapping& screen) {
    return std::min(screen.viewport().width, screen.viewport().height) / ScreenMapping::canvas_height;
}

}  // namespace game
