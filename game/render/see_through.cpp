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

const std::shared_ptr<const engine::Material>& giving_way() {
    static const std::shared_ptr<const engine::Material> material =
        std::make_shared<engine::Material>(std::make_shared<engine::Shader>("giving way", "", R"(
float drawn(ivec2 at) { return texelFetch(source, clamp(at, ivec2(0), textureSize(source, 0) - 1), 0).a; }
vec4 fragment(vec2 uv, vec4 color) {
    ivec2 at = ivec2(uv * vec2(textureSize(source, 0))), x = ivec2(1, 0), y = ivec2(0, 1);
    vec4 own = texelFetch(source, at, 0);
    if (own.a < 0.5) return vec4(0.0);
    int order[16] = int[16](0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5);  // in which a square of 4 × 4 goes
    float left = (color.a - 0.2) / 0.8 * 16.0 - 0.5;                                // 0.2: as thin as it gets
    if (float(order[(at.y & 3) * 4 + (at.x & 3)]) < left) return vec4(own.rgb * color.rgb, 1.0);
    float around = min(min(drawn(at + x), drawn(at - x)), min(drawn(at + y), drawn(at - y)));
    bool dash = around < 0.5 && (at.x + at.y) % 6 < 4;
    return dash ? vec4(vec3(1.0, 0.82, 0.85) * color.rgb, 1.0) : vec4(0.0);
})"));
    return material;
}

}  // namespace game
