#include "game/avatar/own_shape.h"

#include <cmath>

namespace game {

using engine::Rect;
using engine::Vec2;

namespace {

constexpr Rect body{-7, -34, 14, 34};  // about the foot, pixels of the art

// `source` is the character, `cover` who hides it. Three tones keep hair, face and blade apart.
const engine::ShaderRef& shader() {
    static const engine::ShaderRef shared = std::make_shared<engine::Shader>("own shape", "", R"(
uniform sampler2D cover;
uniform vec4 on_cover;  // where the character's picture lies in the other, in its pixels
const vec3 rim = vec3(0.83, 1.0, 0.94), bright = vec3(0.12, 0.69, 0.72),  // of the palette's neon
           middle = vec3(0.07, 0.44, 0.54), dark = vec3(0.05, 0.23, 0.33);
float drawn(sampler2D picture, ivec2 at) {
    bool outside = any(lessThan(at, ivec2(0))) || any(greaterThanEqual(at, textureSize(picture, 0)));
    return outside ? 0.0 : texelFetch(picture, at, 0).a;
}
vec4 fragment(vec2 uv, vec4 color) {
    ivec2 at = ivec2(uv * vec2(textureSize(source, 0))), x = ivec2(1, 0), y = ivec2(0, 1);
    float covered = drawn(cover, ivec2(floor(on_cover.xy + uv * on_cover.zw)));
    if (min(drawn(source, at), covered) < 0.5) return vec4(0.0);
    float around = min(min(drawn(source, at + x), drawn(source, at - x)),
                       min(drawn(source, at + y), drawn(source, at - y)));
    float light = dot(texelFetch(source, at, 0).rgb, vec3(0.3, 0.6, 0.1));
    return vec4(around < 0.5 ? rim : light > 0.55 ? bright : light > 0.3 ? middle : dark, 1.0);
})");
    return shared;
}

Rect place_of(const FigurePicture& picture, Vec2 foot, double scale) {
    const Vec2 corner = foot - picture.pivot * scale;
    return {std::round(corner.x), std::round(corner.y), picture.texture->width() * scale,
            picture.texture->height() * scale};
}

}  // namespace

void OwnShape::set(const FigurePicture* picture, Vec2 foot, double scale, int order) {
    texture_ = picture ? picture->texture : nullptr;
    hidden_ = false;
    if (!picture) return;
    place_ = place_of(*picture, foot, scale);
    body_ = {foot.x + body.x * scale, foot.y + body.y * scale, body.width * scale, body.height * scale};
    order_ = order;
}

void OwnShape::shine_through(const engine::Painter& painter, const FigurePicture& figure, Vec2 foot, double scale,
                             int order) {
    if (!texture_ || order <= order_) return;
    const Rect place = place_of(figure, foot, scale);
    if (place.intersection(place_).empty()) return;
    hidden_ |= !place.intersection(body_).empty();
    const auto material = std::make_shared<engine::Material>(shader());
    const Vec2 corner = (place_.position() - place.position()) / scale, size = place_.size() / scale;
    material->set("cover", figure.texture);
    material->set("on_cover", engine::Vec4f{float(corner.x), float(corner.y), float(size.x), float(size.y)});
    painter.at(order).with(material).picture(texture_, place_);
}

}  // namespace game
