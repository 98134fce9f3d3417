/*
 * Turns the plain text of a model shader into two GLSL stages and the rules by which they draw.
 * The constructor takes out the render line and cuts both stage functions from the text, which
 * leaves declarations and helpers. compile() sets these parts into two frames: the first unpacks
 * and projects a vertex, the second lights the surface, fogs it and encodes its colour. The words
 * of the render line choose the pieces in between. insert_at_end() works on text that is not
 * parsed yet.
 */
#include "extras/space/shader_text.h"

#include <fmt/format.h>

#include <regex>

namespace engine::model {
namespace {

// Goes into both frames as an argument, so its braces stand single; the frames are format strings
// and must double theirs.
constexpr std::string_view shared_text = R"(
vec3 linear_color(vec3 c) { return mix(c / 12.92, pow((c + 0.055) / 1.055, vec3(2.4)), step(0.04045, c)); }
vec3 perceptual(vec3 c) { return mix(c * 12.92, 1.055 * pow(max(c, 0.0), vec3(1.0 / 2.4)) - 0.055, step(0.0031308, c)); }
)";

// Undoes what geometry.cpp packs.
constexpr std::string_view vertex_frame = R"(
uniform vec4 model_rows[3], view_rows[4];
struct Corner {{ vec3 place, normal, rest; vec2 uv, free; vec4 color; ivec4 bones; vec4 weights; }};
out vec3 surface_place, surface_normal;
out vec2 surface_free;
out float surface_away;
vec3 world(vec3 p) {{
    vec4 at = vec4(p, 1.0);
    return vec3(dot(model_rows[0], at), dot(model_rows[1], at), dot(model_rows[2], at));
}}
vec3 world_way(vec3 p) {{ return world(p) - world(vec3(0.0)); }}
vec3 bytes(float held) {{
    return vec3(mod(held, 256.0), mod(floor(held / 256.0), 256.0), floor(held / 65536.0));
}}
{0}
{1}
void vertex(inout vec2 position) {{
    Corner corner;
    corner.place = corner.rest = mesh_position.xyz;
    corner.normal = (bytes(mesh_position.w) - 128.0) / 127.0;
    corner.uv = mesh_uv;
    corner.free = mesh_extra.zw;
    corner.color = mesh_color;
    int held = int(mesh_extra.x);
    corner.bones = ivec4(held, held >> 6, held >> 12, held >> 18) & 63;
    corner.weights.xyz = bytes(mesh_extra.y) / 255.0;
    corner.weights.w = max(0.0, 1.0 - corner.weights.x - corner.weights.y - corner.weights.z);
    {2}
    vertex(corner);
    surface_place = world(corner.place);
    surface_normal = world_way(corner.normal);
    surface_free = corner.free;
    vec4 at = vec4(surface_place, 1.0);
    surface_away = dot(view_rows[3], at);
    float away = abs(surface_away) < 0.0001 ? 0.0001 : surface_away;
    position = vec2(dot(view_rows[0], at), dot(view_rows[1], at)) / away;
    canvas_z = dot(view_rows[2], at) / away;
    canvas_away = away;
}}
)";

// Runs before the shader's own vertex(), which therefore sees a skinned corner. Bone 5 starts at
// row 15, three rows to a bone. The place has w = 1 and takes a bone's offset, the normal has w =
// 0 and does not.
constexpr std::string_view skinning = R"(
    vec4 spot = vec4(corner.place, 1.0), way = vec4(corner.normal, 0.0);
    corner.place = corner.normal = vec3(0.0);
    for (int i = 0; i < 4; ++i) {
        int row = corner.bones[i] * 3;
        corner.place += corner.weights[i] * vec3(dot(bone_rows[row], spot), dot(bone_rows[row + 1], spot), dot(bone_rows[row + 2], spot));
        corner.normal += corner.weights[i] * vec3(dot(bone_rows[row], way), dot(bone_rows[row + 1], way), dot(bone_rows[row + 2], way));
    }
)";

// A light takes the entries 2 * i and 2 * i + 1. With a reach of 10, a light 5 away has the
// strength (1 - 0.25) squared, about 0.56, and none from 10 on. Emission is added after the light
// and before the fog; perceptual() comes last, as all before it is linear.
constexpr std::string_view fragment_frame = R"(
struct Surface {{ vec3 albedo, emission, normal, place; float alpha, roughness, metallic, specular, away; vec2 uv, free; vec4 color; }};
in vec3 surface_place, surface_normal;
in vec2 surface_free;
in float surface_away;
uniform vec3 eye, ambient, fog_color;
uniform vec2 fog_range;
uniform vec4 lights[{3}];  // for each: where it stands and how far it reaches (0: the way to a sun); its colour
uniform int light_count;
uniform float exposure;
{0}
{1}
vec3 lit(Surface surface) {{
    vec3 sum = ambient * surface.albedo;
    vec3 to_eye = normalize(eye - surface.place);
    for (int i = 0; i < light_count; ++i) {{
        vec4 from = lights[2 * i];
        vec3 way = from.xyz;
        float strength = 1.0;
        if (from.w > 0.0) {{
            way -= surface.place;
            float far = length(way) / from.w;
            strength = pow(max(0.0, 1.0 - far * far), 2.0);
        }}
        way = normalize(way);
        vec3 half_way = normalize(way + to_eye);
        float facing = max(0.0, dot(surface.normal, way)), share = facing;
{2}
        sum += lights[2 * i + 1].rgb * strength * (surface.albedo * share * (1.0 - surface.metallic * 0.6) + glint);
    }}
    return sum;
}}
vec4 fragment(vec2 uv, vec4 color) {{
    Surface surface;
    surface.albedo = vec3(1.0);
    surface.emission = vec3(0.0);
    surface.normal = normalize(surface_normal) * (gl_FrontFacing ? 1.0 : -1.0);
    surface.place = surface_place;
    surface.alpha = 1.0, surface.roughness = 1.0, surface.metallic = 0.0, surface.specular = 0.5;
    surface.away = surface_away;
    surface.uv = uv, surface.free = surface_free, surface.color = color;
    fragment(surface);
    vec3 seen = {4} + surface.emission;
    {5}
    return vec4(perceptual(seen * exposure), surface.alpha);
}}
)";

// Nothing to add: the frame has already set share to facing.
constexpr std::string_view lambert = "";
// Each factor is 1 where the surface squarely faces the light or the eye, and nears grazing
// towards the rim.
constexpr std::string_view burley = R"(
        float grazing = 0.5 + 2.0 * surface.roughness * pow(dot(way, half_way), 2.0);
        share *= (1.0 + (grazing - 1.0) * pow(1.0 - facing, 5.0)) *
                 (1.0 + (grazing - 1.0) * pow(1.0 - max(0.0, dot(surface.normal, to_eye)), 5.0));
)";
// A facing of 0.3 gives 0.55. Even a side turned away keeps 0.15 of the light.
constexpr std::string_view steps = "        share = facing > 0.55 ? 1.0 : facing > 0.12 ? 0.55 : 0.15;\n";
// Declares the glint that the frame adds. Roughness 0.5 gives a gloss of 2 / 0.0625 = 32, and the
// floor of 0.002 caps it at 1000.
constexpr std::string_view schlick = R"(
        float gloss = 2.0 / max(0.002, pow(surface.roughness, 4.0));
        vec3 mirrored = mix(vec3(0.08 * surface.specular), surface.albedo, surface.metallic);
        mirrored += (1.0 - mirrored) * pow(1.0 - max(0.0, dot(half_way, to_eye)), 5.0);
        vec3 glint = mirrored * facing * pow(max(0.0, dot(surface.normal, half_way)), gloss) * (gloss + 8.0) / 25.0;
)";

// From the name of a function up to the brace that closes it.
struct Stage {
    std::size_t begin = std::string::npos, end = 0;  // end: after the closing brace
};
// Wants exactly one space after void. Braces are counted wherever they stand, so those in comments
// must balance too. A stage that is never closed counts as none.
Stage find_stage(std::string_view text, std::string_view name) {
    const std::size_t called = text.find(fmt::format("void {}(", name));
    if (called == std::string::npos) return {};
    int open = 0;
    for (std::size_t at = called; at < text.size(); ++at) {
        if (text[at] == '{') ++open;
        if (text[at] == '}' && --open == 0) return {called, at + 1};
    }
    return {};
}

std::string cut(std::string& text, std::string_view name) {
    const Stage stage = find_stage(text, name);
    if (stage.begin == std::string::npos) return {};
    std::string found = text.substr(stage.begin, stage.end - stage.begin);
    text.erase(stage.begin, stage.end - stage.begin);
    return found;
}

std::string replaced(const std::string& text, const char* pattern, const char* with) {
    return std::regex_replace(text, std::regex(pattern), with);
}

}  // namespace

ShaderText::ShaderText(std::string text) {
    static const std::regex render(R"(\brender\s+([^;]*);)"), word(R"(\w+)");
    std::smatch found;
    if (std::regex_search(text, found, render)) {
        const std::string list = found[1];
        for (std::sregex_iterator at(list.begin(), list.end(), word), end; at != end; ++at) words.insert(at->str());
        text.erase(std::size_t(found.position(0)), std::size_t(found.length(0)));
    }
    // Asked before the next step strips the hints. One flag serves the whole text, so one nearest
    // sampler settles it for all.
    smooth = text.find(": nearest") == std::string::npos;
    text = replaced(text, R"((sampler2D\s+\w+)\s*:\s*\w+)", "$1");
    text = replaced(text, R"(\bglobal\b)", "uniform");
    vertex = cut(text, "vertex");
    fragment = cut(text, "fragment");
    // Helper functions stay in here too and go into both stages, so they must compile in either.
    declarations = std::move(text);
}

ShaderRef compile(const std::string& name, const ShaderText& text, int bones) {
    // The frame calls vertex(corner) in any case, so a text without that stage needs an empty one.
    const std::string nothing = "void vertex(inout Corner corner) {}";
    const std::string bone_rows = bones > 0 ? fmt::format("uniform vec4 bone_rows[{}];\n", 3 * bones) : "";
    // The first stage writes a varying and the second reads it, so the same declarations go in
    // once with out and once with in.
    const std::string first =
        fmt::format(fmt::runtime(vertex_frame),
                    std::string(shared_text) + bone_rows + replaced(text.declarations, R"(\bvarying\b)", "out"),
                    text.vertex.empty() ? nothing : text.vertex, bones > 0 ? skinning : "");
    // Steps wins over burley when both are given. Lambert is what remains, so its word changes
    // nothing.
    std::string light(text.has("steps") ? steps : text.has("burley") ? burley : lambert);
    // The frame's sum reads glint in any case, so it must be declared even where nothing glints.
    light += text.has("schlick") ? schlick : "        vec3 glint = vec3(0.0);\n";
    // An unshaded surface skips the lights but is still fogged unless no_fog is there. Equal ends
    // of the range switch the fog off while drawing; smoothstep has no defined result for them.
    const std::string second = fmt::format(
        fmt::runtime(fragment_frame), std::string(shared_text) + replaced(text.declarations, R"(\bvarying\b)", "in"),
        text.fragment, light, 2 * most_lights, text.has("unshaded") ? "surface.albedo" : "lit(surface)",
        text.has("no_fog") ? ""
                           : "if (fog_range.y > fog_range.x) seen = mix(seen, fog_color, smoothstep(fog_range.x, "
                             "fog_range.y, surface.away));");
    using Mix = ShaderRules::Mix;
    using Hide = ShaderRules::Hide;
    // What blends leaves the depth alone, so it hides nothing drawn after it, unless depth_always
    // is there; that word also wins over depth_never. Of add, subtract and multiply the first in
    // this order counts.
    const bool blended = text.has("blended") || text.has("add") || text.has("subtract") || text.has("multiply");
    return std::make_shared<Shader>(
        name, first, second,
        ShaderRules{.mix = text.has("add")        ? Mix::add
                           : text.has("subtract") ? Mix::subtract
                           : text.has("multiply") ? Mix::multiply
                                                  : Mix::over,
                    .hide = text.has("hide_nothing")  ? Hide::nothing
                            : text.has("hide_fronts") ? Hide::fronts
                                                      : Hide::backs,
                    .heeds_depth = !text.has("no_depth_test"),
                    .keeps_depth = text.has("depth_always") || (!blended && !text.has("depth_never"))});
}

// The closing brace sits at end - 1, so the statement lands just before it and the brace moves to
// a line of its own. The statement must bring its own semicolon.
std::string insert_at_end(std::string_view text, std::string_view stage, std::string_view statement) {
    const Stage found = find_stage(text, stage);
    if (found.begin == std::string::npos) return {};
    return fmt::format("{}{}\n{}", text.substr(0, found.end - 1), statement, text.substr(found.end - 1));
}

}  // namespace engine::model
