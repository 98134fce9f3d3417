/*
 * Holds the shader texts. The opaque and the transparent template share their inputs and
 * functions, and differ in one render word and one last line; the texts of the ground and the
 * canvas stand alone. A fragment gathers colour and glow from the material, then either hands both
 * on as they are (toon) or paints sunlight, headlamp and fog itself. The canvas turns depth into
 * metres and compares four neighbours: at 10 metres a jump of 0.035 + 0.06 = 0.095 makes an edge,
 * and the ink fades out between 70 and 200.
 */
#include "extras/models/style/templates.h"

#include <fmt/format.h>

namespace models::style {

namespace {

constexpr std::string_view declarations = R"(uniform vec4 source_albedo;
uniform bool has_texture, use_vertex_color, vertex_srgb, has_normal, double_sided;
uniform sampler2D albedo_texture : linear;
uniform float source_alpha_cutoff;
uniform vec4 source_emission;
uniform bool has_emission_texture;
uniform sampler2D emission_texture : linear;
uniform bool is_hair, graphite_hair, is_sakura, sakura_atlas;
uniform vec2 source_uv_scale, source_uv_offset;
uniform float source_roughness, source_metallic, source_specular;
uniform bool has_roughness_texture, has_metallic_texture, has_normal_texture;
uniform sampler2D roughness_texture : linear;
uniform sampler2D metallic_texture : linear;
uniform sampler2D normal_texture : linear;
uniform vec4 roughness_channel, metallic_channel;
uniform float source_normal_scale;
uniform bool ink_mode, toon_mode;
uniform bool source_fog;
uniform vec2 source_fog_range;
uniform vec3 source_fog_color;
uniform bool crowd_parts, crowd_use_shared_clock;
uniform int crowd_glow_mode;
uniform vec3 crowd_body, crowd_arms, crowd_legs, crowd_glow_color;
uniform float crowd_phase, crowd_power, crowd_time;
global float dor119_crowd_clock;
uniform bool dor119_headlamp_enabled;
uniform vec3 dor119_headlamp_position, dor119_headlamp_direction, dor119_headlamp_color;
uniform float dor119_headlamp_range, dor119_headlamp_inner_cos, dor119_headlamp_outer_cos, dor119_headlamp_intensity;
varying vec3 world_normal, crowd_world;
varying float crowd_part;
)";

// Colours are snapped to tones before light is added. tone(0.5, 6.0) is (3 + 0.65) / 6, about
// 0.61; inked() clamps to 0.99, since 1.0 would reach a sixth tone: white gives 0.93 and ends near
// 0.76. The headlamp falls off by the square, to a quarter at half its range, and is multiplied by
// 0.2 + albedo so that black things still catch it. Fog comes last and so covers lamp and glow
// too. The result goes to `surface.albedo` without emission, because the looks draw unshaded.
constexpr std::string_view stages = R"(
void vertex(inout Corner corner) {
    world_normal = normalize(world_way(corner.normal));
    crowd_world = world(corner.place);
    crowd_part = corner.free.x;
}

// Eight families of colour, each with a hue that goes with the others.
vec3 family0(vec3 c) {
    float high = max(c.r, max(c.g, c.b)), low = min(c.r, min(c.g, c.b)), span = high - low;
    if (span < 0.06) return vec3(0.86, 0.88, 0.96);
    float hue = high == c.r ? mod((c.g - c.b) / span, 6.0) : high == c.g ? (c.b - c.r) / span + 2.0 : (c.r - c.g) / span + 4.0;
    if (hue < 0.45 || hue > 5.6) return vec3(0.93, 0.52, 0.5);
    if (hue < 0.85) return vec3(0.88, 0.64, 0.46);
    if (hue < 1.35) return vec3(0.95, 0.82, 0.55);
    if (hue < 2.5) return vec3(0.58, 0.76, 0.54);
    if (hue < 3.3) return vec3(0.5, 0.78, 0.76);
    if (hue < 4.3) return vec3(0.52, 0.66, 0.88);
    return vec3(0.76, 0.64, 0.9);
}
// Few tones, so that a picture is made of planes.
float tone(float value, float steps) { return (floor(value * steps) + 0.65) / steps; }
float brightness(vec3 c) { return dot(c, vec3(0.2126, 0.7152, 0.0722)); }
vec3 muted(vec3 linear_source) {
    vec3 seen = perceptual(linear_source);
    float high = max(seen.r, max(seen.g, seen.b)), span = high - min(seen.r, min(seen.g, seen.b));
    vec3 wanted = mix(vec3(0.94, 0.93, 0.96), family0(seen), clamp(span / max(high, 0.01) * 1.5, 0.0, 1.0));
    return linear_color(mix(seen, wanted * tone(high, 6.0), 0.72));
}
vec3 inked(vec3 linear_source) { return vec3(mix(0.03, 0.86, pow(tone(clamp(brightness(perceptual(linear_source)) * 1.1, 0.0, 0.99), 5.0), 1.7))); }
float sunlight(vec3 normal) {
    if (!has_normal) return 1.0;
    float facing = dot(normal, vec3(0.42, 0.78, 0.46));
    return facing > 0.45 ? 1.08 : facing > -0.1 ? 0.86 : 0.62;
}
vec3 headlamp(vec3 place, vec3 normal) {
    if (!dor119_headlamp_enabled) return vec3(0.0);
    vec3 way = place - dor119_headlamp_position;
    float far = length(way) / max(dor119_headlamp_range, 0.01);
    float cone = smoothstep(dor119_headlamp_outer_cos, dor119_headlamp_inner_cos + 0.0001, dot(normalize(way), dor119_headlamp_direction));
    return dor119_headlamp_color * dor119_headlamp_intensity * cone * pow(max(0.0, 1.0 - far), 2.0) * max(0.25, dot(normal, -normalize(way)));
}

void fragment(inout Surface surface) {
    vec2 uv = surface.uv * source_uv_scale + source_uv_offset;
    vec4 original = source_albedo;
    if (has_texture) { vec4 texel = texture(albedo_texture, uv); original *= vec4(linear_color(texel.rgb), texel.a); }
    if (use_vertex_color) original *= vec4(vertex_srgb ? linear_color(surface.color.rgb) : surface.color.rgb, surface.color.a);
    if (original.a < source_alpha_cutoff) discard;
    vec3 albedo = clamp(original.rgb, 0.0, 1.0);
    if (crowd_parts) albedo *= crowd_part < 0.5 ? crowd_body : crowd_part < 1.5 ? crowd_arms : crowd_legs;
    vec3 emission = max(source_emission.rgb, 0.0);
    if (has_emission_texture) emission *= linear_color(texture(emission_texture, uv).rgb);
    if (crowd_glow_mode > 0) {
        float clock = crowd_use_shared_clock ? dor119_crowd_clock : crowd_time;
        emission += crowd_glow_color * crowd_power * (0.6 + 0.4 * sin(clock * 3.0 + crowd_phase + crowd_world.y * 2.0));
    }
    surface.roughness = has_roughness_texture ? source_roughness * dot(texture(roughness_texture, uv), roughness_channel) : source_roughness;
    surface.metallic = has_metallic_texture ? source_metallic * dot(texture(metallic_texture, uv), metallic_channel) : source_metallic;
    surface.specular = source_specular;
    if (toon_mode) {
        surface.albedo = albedo;
        surface.emission = emission;
    } else {
        if (is_hair) albedo = graphite_hair ? vec3(0.03, 0.032, 0.045) : albedo * 0.8;
        if (is_sakura || sakura_atlas) albedo = mix(albedo, vec3(0.83, 0.36, 0.46), 0.35);
        vec3 styled = (ink_mode ? inked(albedo) : muted(albedo)) * sunlight(double_sided ? surface.normal : normalize(world_normal));
        styled += headlamp(surface.place, surface.normal) * (0.2 + albedo);
        styled += ink_mode ? vec3(brightness(emission)) : emission;
        if (source_fog) styled = mix(styled, source_fog_color, smoothstep(source_fog_range.x, source_fog_range.y, surface.away));
        surface.albedo = styled;
        surface.emission = vec3(0.0);
    }
)";

// `stages` stops inside the fragment, so `end` still belongs to it, and the doubled brace is fmt's
// way to write the one that closes it. The shader's own braces come in as arguments, which fmt
// doesn't parse. variant() looks for that last brace as the end of the stage.
std::string composed(std::string_view words, std::string_view end) {
    return fmt::format("render unshaded, no_fog, hide_nothing{};\n{}{}{}}}\n", words, declarations, stages, end);
}

}  // namespace

const std::string& opaque_template() {
    // Built at the first call and kept, so the reference stays good until the program ends.
    static const std::string text = composed("", "");
    return text;
}

const std::string& transparent_template() {
    // `original` still holds the product of the alphas here: 0.8 of the material times 0.5 of the
    // texel gives 0.4. The looks change only a copy of its colour.
    static const std::string text = composed(", blended", "    surface.alpha = original.a;\n");
    return text;
}

// World metres in x and z choose the tile, so the tiles run on from one body to the next: at (5.3,
// 2.7) the picture is read at (0.3, 0.7), in patch (2, 1). Each patch of two by two metres gets
// one factor from 0.94 to 1.06. variant() drops the word `lambert`, since the looks light the
// ground themselves.
const std::string_view ground_tiles = R"(render lambert;
uniform sampler2D ground_atlas : nearest;
varying vec2 ground_place;
vec3 ground_tile() { return linear_color(texture(ground_atlas, fract(ground_place)).rgb); }
void vertex(inout Corner corner) { ground_place = world(corner.place).xz; }
void fragment(inout Surface surface) {
    float patch_of_ground = fract(sin(dot(floor(ground_place / 2.0), vec2(17.13, 43.1))) * 43758.5453);
    surface.albedo = ground_tile() * (0.94 + 0.12 * patch_of_ground);
}
)";

// Metres from the camera; an edge belongs to what is nearer. The corner of the depth holds where the planes lie.
const std::string_view depth_edges = R"(
uniform sampler2D depth;
uniform vec2 planes;
uniform bool ink_mode;
float meters(vec2 uv) {
    float z = texture(depth, uv).r * 2.0 - 1.0;
    return 2.0 * planes.x * planes.y / (planes.y + planes.x - z * (planes.y - planes.x));
}
vec4 fragment(vec2 uv, vec4 color) {
    vec4 drawn = texture(source, uv);
    vec2 pixel = 1.0 / source_size;
    float here = meters(uv), jump = 0.0;
    for (int i = 0; i < 4; ++i) {
        vec2 way = i == 0 ? vec2(1.0, 0.0) : i == 1 ? vec2(-1.0, 0.0) : i == 2 ? vec2(0.0, 1.0) : vec2(0.0, -1.0);
        // A floor that leads away is no edge: what lies as far on the other side is taken off.
        float ahead = meters(uv + way * pixel) - here, behind = here - meters(uv - way * pixel);
        jump = max(jump, ahead - max(0.0, behind));
    }
    float edge = step(0.035 + 0.006 * here, jump) * (1.0 - smoothstep(70.0, 200.0, here)) * 0.92;
    vec3 ink = ink_mode ? vec3(0.05) : vec3(0.1, 0.11, 0.2);
    return vec4(mix(drawn.rgb / max(drawn.a, 0.001), ink, edge), drawn.a) * color;
}
)";

}  // namespace models::style
