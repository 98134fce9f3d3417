#include "game/avatar/struck.h"

#include <cmath>

namespace game {

const std::shared_ptr<const engine::Material>& struck_material() {
    static const std::shared_ptr<const engine::Material> material =
        std::make_shared<engine::Material>(std::make_shared<engine::Shader>("struck", "", R"(
vec4 fragment(vec2 uv, vec4 color) {
    vec4 drawn = textureLod(source, uv, 0.0) * color;
    float light = dot(drawn.rgb, vec3(0.25, 0.62, 0.13));
    float shine = light * light * 0.5;  // or a face would drown in red
    return vec4(mix(vec3(min(1.0, light * 1.35), shine, shine), drawn.rgb, 0.2), drawn.a);
})"));
    return material;
}

engine::Vec2 recoil(engine::Vec2 way) {
    constexpr double pixels = 3;
    const double length = way.length();
    if (length < 1) return {pixels, 0};
    return {std::round(pixels * way.x / length), std::round(pixels * way.y / length)};
}

}  // namespace game
