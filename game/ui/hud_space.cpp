#include "game/ui/hud_space.h"

namespace game {

HudSpace HudSpace::of(const engine::Display& display) {
    constexpr double height = 720;
    const double scale = display.size().y / height;
    const engine::Insets safe = display.safe_area();
    return {.size = {display.size().x / scale, height},
            .scale = scale,
            .safe_area = {safe.left / scale, safe.top / scale, safe.right / scale, safe.bottom / scale},
            .touch = display.screen().touch};
}

}  // namespace game
