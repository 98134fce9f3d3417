/*
 * Makes the shader texts of a look by editing strings. A standard material gets a whole template
 * with a render line of its own, built once and kept in `made_`; a shader of the scene's own keeps
 * its code and gets pieces of the opaque template at the end of its stages. The pieces are found
 * by exact phrases, one of them a comment in the shader text, so the templates and the phrases
 * searched for here must change together.
 */
#include "extras/models/style/style_shaders.h"

#include <fmt/format.h>

#include <regex>

#include "extras/models/style/painted_surfaces.h"
#include "extras/models/style/templates.h"

namespace models::style {

using engine::model::insert_at_end;
using engine::model::ShaderMaterial;
using engine::model::ShaderText;
using engine::model::StandardMaterial;

const std::string_view hash_function =
    "float h(vec3 p) { return fract(sin(dot(p, vec3(17.13, 91.7, 43.1))) * 43758.5453); }\n";

// Thirteen cells to a unit, and three cells to the side of a patch: local.x = 0.5 lies in cell 6,
// patch 2. The tests add up, so a patch of 0.8 with a chip of 0.03 is first lightened by 1.13 and
// then mixed 14% towards grey. Needs h() from hash_function.
const std::string_view stone_pattern = R"(
    vec3 stone_cell = floor(local * 13.0);
    float patch_of_stone = h(floor(stone_cell / 3.0)), chip = h(stone_cell);
    if (patch_of_stone > 0.74) surface.albedo *= 1.13;
    if (patch_of_stone < 0.22) surface.albedo *= 0.87;
    if (chip > 0.92 && patch_of_stone < 0.45) surface.albedo *= 0.84;
    if (chip < 0.045 && patch_of_stone > 0.62) surface.albedo = mix(surface.albedo, vec3(0.66, 0.64, 0.69), 0.14);
)";

std::string replaced_once(std::string text, std::string_view from, std::string_view to) {
    if (const std::size_t at = text.find(from); at != std::string::npos) text.replace(at, from.size(), to);
    return text;
}

namespace {

constexpr std::string_view ground_name = "scripts/ground_v2";

// Starts with `from` and stops before `to`. `from` has to be there, or substr throws; without `to`
// the piece runs to the end of the text.
std::string between(const std::string& text, std::string_view from, std::string_view to) {
    const std::size_t begin = text.find(from);
    return text.substr(begin, text.find(to, begin) - begin);
}

// The text's `render` line with other words: those that `keep` says stay.
template <class Keep>
std::string with_words(std::string text, std::string added, Keep keep) {
    // The old line is cut out with its semicolon, and the new one goes to the very front: `render
    // lambert, blended;` with `unshaded, no_fog` added becomes `render unshaded, no_fog, blended;`
    // when `keep` refuses only `lambert`.
    const std::size_t begin = text.find("render "), end = text.find(';', begin);
    const ShaderText parsed(begin == std::string::npos ? "" : text.substr(begin, end - begin + 1));
    for (const std::string& word : parsed.words)
        if (keep(word)) added += ", " + word;
    if (begin != std::string::npos) text.erase(begin, end - begin + 1);
    return fmt::format("render {};{}", added, text);
}

// What the cutaway's own shader calls the inputs of the template.
std::string cutaway_names(const std::string& body) {
    static const std::map<std::string, std::string> names = {
        {"source_albedo", "cut_source_albedo"},       {"has_texture", "cut_has_albedo_texture"},
        {"albedo_texture", "cut_albedo_texture"},     {"source_alpha_cutoff", "cut_source_alpha_cutoff"},
        {"source_emission", "cut_source_emission"},   {"has_emission_texture", "cut_has_emission_texture"},
        {"emission_texture", "cut_emission_texture"}, {"source_roughness", "cut_source_roughness"},
        {"source_metallic", "cut_source_metallic"},   {"source_specular", "cut_source_specular"}};
    // Whole words in one pass: `has_texture` inside `has_emission_texture` is left alone, and a
    // name just put in isn't looked at again.
    static const std::regex word(R"(\b[a-z_]+\b)");
    std::string made;
    auto last = body.begin();
    for (std::sregex_iterator at(body.begin(), body.end(), word), end; at != end; ++at) {
        const auto found = names.find(at->str());
        if (found == names.end()) continue;
        made.append(last, (*at)[0].first).append(found->second);
        last = (*at)[0].second;
    }
    made.append(last, body.end());
    // Searches for the name as it is after the renaming, so it has to come last. The cutaway's
    // energy is a separate input, for which the template has no factor.
    return replaced_once(made, "max(cut_source_emission.rgb, 0.0)",
                         "max(cut_source_emission.rgb * cut_source_emission_energy, 0.0)");
}

std::string prop_pattern(std::string_view part, bool has_stone) {
    if (part == "rock") return has_stone ? "" : std::string(stone_pattern);
    if (part == "bark")
        return R"(
    vec3 bark_cell = floor(local * vec3(18.0, 32.0, 18.0));
    float grain = h(vec3(bark_cell.x, floor(bark_cell.y / 6.0), bark_cell.z));
    surface.albedo *= grain < 0.2 ? 0.8 : grain > 0.78 ? 1.18 : 1.0;
)";
    if (part == "end")  // of a log: rings, and a crack
        return R"(
    vec2 across = floor(local.xy * 13.0) / 13.0;
    float year = mod(floor(length(across) * 12.0), 3.0);
    surface.albedo *= year < 1.0 ? 0.82 : year < 2.0 ? 1.04 : 1.14;
    if (abs(across.x + 0.45 * across.y) < 0.045 && across.y < 0.1) surface.albedo *= 0.82;
)";
    return "    surface.albedo *= h(floor(local * 10.0)) >= 0.63 ? 1.12 : 0.9;\n";
}

}  // namespace

ShaderSource StyleShaders::shader_for(const StandardMaterial& source, Mode mode) {
    const std::string_view cloth = painted_ ? painted_->cloth_kind(source) : "";
    // A reference into the map: a new key makes an empty slot, which the end of the method fills.
    // The key holds `cloth` only as a view, so its characters have to outlive the cache.
    ShaderSource& made = made_[{source.drawn_as(), mode, cloth}];
    if (made) return made;

    const bool blended = source.transparency == StandardMaterial::Transparency::blended;
    std::string words = mode == Mode::toon && source.shaded ? "burley, schlick" : "unshaded";
    if (mode != Mode::toon) words += ", no_fog";  // the look draws its own
    std::string text = with_words(blended ? transparent_template() : opaque_template(), words + source.drawing_words(),
                                  [](const std::string&) { return false; });  // none of the template's
    // Done before the cloth is composed, so only the template's own samplers change. The colon
    // keeps linear_color() out of it.
    if (source.filter == StandardMaterial::Filter::nearest)
        text = std::regex_replace(text, std::regex(": linear"), ": nearest");
    if (!cloth.empty()) text = painted_->compose_cloth(std::move(text), cloth);
    made = std::make_shared<std::string>(std::move(text));
    return made;
}

std::shared_ptr<ShaderMaterial> ground_material(engine::TextureRef tiles) {
    auto made = std::make_shared<ShaderMaterial>();
    made->shader = std::make_shared<std::string>(ground_tiles);
    made->marks["shader"] = ground_name;  // which it keeps when brushwork is added to it
    made->values["ground_atlas"] = std::move(tiles);
    return made;
}

std::string_view kind(const ShaderMaterial& source) {
    if (!source.shader) return {};
    const std::string& text = *source.shader;
    static const std::regex prop(R"(\buniform\s+vec2\s+prop_center\b)");
    if (text.find(cutaway_marker) != std::string::npos) return "estate_cutaway";
    if (text.find(garment_marker) != std::string::npos) return "garment";
    if (source.marks.value("shader", "") == ground_name) return "ground";
    return std::regex_search(text, prop) ? "prop" : "";
}

std::shared_ptr<ShaderMaterial> variant(const ShaderMaterial& source, std::string_view part) {
    const std::string_view sort = kind(source);
    if (sort.empty()) return nullptr;
    std::string text = *source.shader;
    // The toon gain is cut out from the first marker through the second, and comes back below as a
    // factor on the styled colour; `painted_gain` itself must therefore be declared outside the
    // markers.
    const std::size_t gain = text.find(gain_marker), gain_end = text.find(gain_end_marker);
    const bool painted = gain != std::string::npos && gain_end != std::string::npos;
    if (painted) text.erase(gain, gain_end + gain_end_marker.size() - gain);

    const std::string& from = opaque_template();
    // From the line after the alpha test up to the brace that closes the stage. No line in between
    // may start with a lone brace, or the piece would end there.
    std::string body = between(from, "vec3 albedo = clamp(", "\n}\n");
    if (sort == "estate_cutaway") body = cutaway_names(body);
    if (painted)  // after the look, before its fog
        body =
            replaced_once(body, "        if (source_fog)", "        styled *= painted_gain;\n        if (source_fog)");
    // Inputs and functions without the template's two stages, since the source has stages of its
    // own.
    std::string shared = between(from, "uniform vec4 source_albedo", "void vertex(") +
                         between(from, "// Eight families", "void fragment(");
    std::string pattern;
    if (sort == "prop") {
        shared += "varying vec3 nature_local;\n";
        if (text.find("float h(vec3") == std::string::npos) shared += hash_function;
        const bool has_stone = text.find(stone_marker) != std::string::npos;  // and a `local` of its own
        pattern = "    {\n    vec3 local = nature_local;\n" + prop_pattern(part, has_stone) + "    }\n";
    }

    text = with_words(text, "unshaded, no_fog", [](const std::string& word) {
        return word != "unshaded" && word != "no_fog" && word != "lambert" && word != "burley" && word != "schlick" &&
               word != "steps";
    });
    // npos is the largest value, so min takes whichever is there. The functions have to stand
    // before the stages that call them; with neither word found, they follow the render line.
    const std::size_t first = std::min(text.find("uniform "), text.find("global "));
    text.insert(first == std::string::npos ? text.find(';') + 1 : first, "\n" + shared);
    text = insert_at_end(
        text, "vertex",
        "    world_normal = normalize(world_way(corner.normal));\n    crowd_world = world(corner.place);\n"
        "    crowd_part = corner.free.x;\n" +
            std::string(sort == "prop" ? "    nature_local = corner.place;\n" : ""));
    // The pattern runs before `original` is read, so that the look sees the patterned colour.
    // `original` and `uv` stand in for the template's first lines, which aren't in `body`.
    text = insert_at_end(
        text, "fragment",
        fmt::format("{}    vec4 original = vec4(surface.albedo, 1.0);\n    vec2 uv = surface.uv;\n    {}\n", pattern,
                    body));
    if (text.empty()) return nullptr;  // it lacks a stage
    auto made = std::make_shared<ShaderMaterial>(source);
    made->shader = std::make_shared<std::string>(std::move(text));
    return made;
}

}  // namespace models::style
