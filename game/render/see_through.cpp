#include "game/render/see_through.h"

#include <algorithm>

#include "engine/base/blend.h"

namespace game {

using engine::Rect;
using engine::Vec2;

float see_through(const ScreenMapping& screen, Vec2 ground, const Rect& picture, Vec2 character) {
    constexpr double thinnest = 0.2;        // opacity
    constexpr double most_covered = 0.5;    // part of the character: from there on it is no thinner
    constexpr Rect body{-22, -80, 44, 80};  // of the own character, around its foot, at the focus
    const Navigation& navigation = screen.navigation();
    if (navigation.local_ground(ground).y <= navigation.local_ground(character).y) return 1;
    const double scale = screen.sprite_scale(character) / ScreenMapping::art_pixel;
    const Vec2 foot = screen.screen_pixel(character);
    const Rect person{foot.x + body.x * scale, foot.y + body.y * scale, body.width * scale, body.height * scale};
    const Rect shared = person.intersection(picture);
    const double covered = shared.width * shared.height / std::max(1.0, person.width * person.height);
    return static_cast<float>(engine::lerp(1, thinnest, engine::smooth(covered / most_covered)));
}

}  // namespace game
