#pragma once
// Composes the shaders in which a style draws the materials of a scene: from the templates for standard materials, and
// for four kinds of shaders of the scene's own by putting the template's second half behind what they compute.
#include "extras/space/scene_view.h"

namespace models::style {

enum class Mode { toon, ink, palette };

using ShaderSource = std::shared_ptr<const std::string>;

class PaintedSurfaces;

class StyleShaders {
public:
    explicit StyleShaders(const PaintedSurfaces* painted = nullptr) : painted_(painted) {}
    // One text for all materials that are drawn alike.
    ShaderSource shader_for(const engine::model::StandardMaterial& source, Mode mode);
    void clear() { made_.clear(); }

private:
    const PaintedSurfaces* painted_;
    std::map<std::tuple<std::uint32_t, Mode, std::string_view>, ShaderSource> made_;  // by drawn_as() and cloth
};

std::shared_ptr<engine::model::ShaderMaterial> ground_material(engine::TextureRef tiles);

// "estate_cutaway", "garment", "ground", "prop", or empty: no variant can be made.
std::string_view kind(const engine::model::ShaderMaterial& source);

// A material with the values of its source; null when there is no kind. The part chooses a prop's pattern.
std::shared_ptr<engine::model::ShaderMaterial> variant(const engine::model::ShaderMaterial& source,
                                                       std::string_view part = {});

// Texts that shaders carry, so that others can tell what they are.
inline constexpr std::string_view cutaway_marker = "WEB144_ESTATE_CUTAWAY_SOURCE",
                                  garment_marker = "WEB144_VERDANT_PLANAR_SOURCE",
                                  stone_marker = "WEB120_STONE_SOURCE_PATTERN",
                                  gain_marker = "WEB120_TOON_DIFFUSE_GAIN", gain_end_marker = "WEB120_GAIN_END";

// The pattern of stone, for `local`, a place on the unmoved body. Leaves `patch_of_stone` and `chip`.
extern const std::string_view hash_function, stone_pattern;

std::string replaced_once(std::string text, std::string_view from, std::string_view to);

}  // namespace models::style
