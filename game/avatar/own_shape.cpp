#include "game/avatar/own_shape.h"

#include <cmath>

namespace game {

using engine::Rect;
using engine::Transform;
using engine::Vec2;

namespace {

constexpr char vertex[] = R"(
uniform vec4 to_character;  // from the screen to the pixels of its picture
uniform vec2 corner;        // of that, on the screen
out vec2 on_character;
void vertex(inout vec2 position) {
    vec2 inside = position - corner;
    on_character = vec2(dot(to_character.xy, inside), dot(to_character.zw, inside));
}
)";

// `source` is who hides the character. Three tones keep hair, face and blade apart; faded, the rim alone stays whole.
constexpr char fragment[] = R"(
uniform sampler2D character;
in vec2 on_character;
const vec3 rim = vec3(0.83, 1.0, 0.94), bright = vec3(0.12, 0.69, 0.72),  // of the palette's neon
           middle = vec3(0.07, 0.44, 0.54), dark = vec3(0.05, 0.23, 0.33);
float drawn(ivec2 at) {
    bool outside = any(lessThan(at, ivec2(0))) || any(greaterThanEqual(at, textureSize(character, 0)));
    return outside ? 0.0 : texelFetch(character, at, 0).a;
}
vec4 fragment(vec2 uv, vec4 color) {
    ivec2 at = ivec2(floor(on_character)), x = ivec2(1, 0), y = ivec2(0, 1);
    if (min(drawn(at), textureLod(source, uv, 0.0).a) < 0.5) return vec4(0.0);
    float around = min(min(drawn(at + x), drawn(at - x)), min(drawn(at + y), drawn(at - y)));
    float light = dot(texelFetch(character, at, 0).rgb, vec3(0.3, 0.6, 0.1));
    if (around < 0.5) return vec4(rim, 1.0);
    return vec4(light > 0.55 ? bright : light > 0.3 ? middle : dark, color.a);
}
)";

constexpr Rect body{-7, -34, 14, 34};  // about the foot, pixels of the art: what is in each of its pictures

// The upright box that holds it once it is placed.
Rect around(const Rect& area, const Transform& place) {
    const Vec2 middle = place(area.center()), size{std::abs(area.width * place.xx) + std::abs(area.height * place.xy),
                                                   std::abs(area.width * place.yx) + std::abs(area.height * place.yy)};
    return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
}

}  // namespace

const engine::ShaderRef& OwnShape::shader() {
    static const engine::ShaderRef shared = std::make_shared<engine::Shader>("own shape", vertex, fragment);
    return shared;
}

void OwnShape::set(const FigurePicture* picture, Vec2 foot, double scale, const Jolt& jolt, int order) {
    hidden_ = false;
    place_ = {};
    if (!picture || scale <= 0) return;
    const Transform place = placed(*picture, foot, scale, jolt);
    place_ = around({0, 0, double(picture->texture->width()), double(picture->texture->height())}, place);
    body_ = around(body.moved(picture->pivot), place);
    order_ = order;
    const double size = place.xx * place.yy - place.xy * place.yx;  // of a pixel, on the screen
    material_->set("character", picture->texture);
    material_->set("corner", std::array{float(place.dx), float(place.dy)});
    material_->set("to_character", engine::Vec4f{float(place.yy / size), float(-place.xy / size),
                                                 float(-place.yx / size), float(place.xx / size)});
}

std::optional<engine::Painter> OwnShape::pen(const engine::Painter& screen, const Rect& area, int order) {
    if (order <= order_ || area.intersection(place_).empty()) return {};
    hidden_ |= !area.intersection(body_).empty();
    return screen.at(order).clipped(place_).with(material_);
}

}  // namespace game
