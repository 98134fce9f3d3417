#pragma once
// The language of model shaders: GLSL ES 3.00 with two stages of fixed form, and one line that says how it is drawn.
// Plain text, so that one shader can be made from another's.
//
//     render unshaded, no_fog, hide_nothing;
//     uniform vec4 tint;
//     uniform sampler2D pattern : nearest;
//     global float wind;                       the same for all shaders of a scene
//     varying vec3 beside;                     from the first stage to the second
//     void vertex(inout Corner corner) { corner.place.x += wind; beside = corner.normal; }
//     void fragment(inout Surface surface) { surface.albedo *= tint.rgb * texture(pattern, surface.uv).rgb; }
//
// Corner (skinned already, in the model's space): vec3 place, normal, rest (before the skin moved it); vec2 uv, free;
// vec4 color; ivec4 bones; vec4 weights. world(vec3) takes a place there, world_way(vec3) a direction. Surface: vec3
// albedo, emission, normal, place (the latter two in the world); float alpha, roughness, metallic, specular, away; vec2
// uv, free; vec4 color. Colours are linear: linear_color(vec3) makes them so.
//
// Words of `render`: unshaded; lambert, burley or steps (how light falls), schlick (it glints); no_fog; add, subtract
// or multiply; hide_nothing or hide_fronts; blended (drawn after all that is solid); depth_always or depth_never
// (whether it hides what is behind it); no_depth_test.
#include <set>

#include "engine/canvas/resources.h"

namespace engine::model {

struct ShaderText {
    explicit ShaderText(std::string text);

    std::set<std::string, std::less<>> words;  // of `render`
    bool has(std::string_view word) const { return words.contains(word); }
    bool smooth = true;  // textures
    std::string declarations, vertex, fragment;
};

inline constexpr int most_lights = 8;

// For a skin of so many bones; 0: none.
ShaderRef compile(const std::string& name, const ShaderText& text, int bones);

// Puts a statement at the end of a stage: "vertex" or "fragment". Empty when the text has no such stage.
std::string insert_at_end(std::string_view text, std::string_view stage, std::string_view statement);

}  // namespace engine::model
