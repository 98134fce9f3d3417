#pragma once
// How surfaces of models look. A standard material says it with numbers and textures; a shader material computes it.
#include "engine/base/json.h"
#include "engine/canvas/resources.h"

namespace engine::model {

// Without the curve that screens expect: what light can be reckoned with.
Vec3 linear(const Color& color);

struct SurfaceMaterial {
    virtual ~SurfaceMaterial() = default;
    std::string name;
    Json marks = Json::object();  // notes of whoever works with it
    int priority = 0;             // of what is translucent: higher is drawn later
};
using MaterialRef = std::shared_ptr<SurfaceMaterial>;

struct StandardMaterial final : SurfaceMaterial {
    enum class Transparency { none, blended, cut };  // cut: where alpha is below alpha_cutoff, nothing is drawn
    enum class Depth { if_solid, always, never };
    enum class Filter { nearest, linear };
    struct Map {  // a texture of which one part counts; 4: the grey of all
        TextureRef texture;
        int channel = 0;
        friend bool operator==(const Map&, const Map&) = default;
    };

    Color albedo;  // as written in palettes, like all colours here
    TextureRef albedo_texture;
    bool vertex_colors = false;
    Vec2 uv_scale{1, 1}, uv_offset;
    double roughness = 1, metallic = 0, specular = 0.5;
    Map roughness_map, metallic_map;
    TextureRef normal_texture;
    double normal_scale = 1;
    bool emits = false;
    Color emission = Color::rgb(0);
    double emission_energy = 1;
    TextureRef emission_texture;

    bool shaded = true, steps = false;  // steps: light falls in flat tones
    Transparency transparency = Transparency::none;
    double alpha_cutoff = 0.5;
    ShaderRules::Mix mix = ShaderRules::Mix::over;
    ShaderRules::Hide hide = ShaderRules::Hide::backs;
    Depth depth = Depth::if_solid;
    bool heeds_depth = true;
    Filter filter = Filter::linear;

    // The same for all that one shader can draw.
    std::uint32_t drawn_as() const {
        std::uint32_t key = 0;
        for (const int part : {int(shaded), int(steps), int(transparency == Transparency::blended), int(mix), int(hide),
                               int(depth), int(heeds_depth), int(filter)})
            key = key << 2 | std::uint32_t(part);
        return key;
    }
    std::string drawing_words() const;  // of the same, for a shader's `render` line (shader_text.h); begin with ", "
};

struct ShaderMaterial final : SurfaceMaterial {
    std::shared_ptr<const std::string> shader;  // see shader_text.h
    std::map<std::string, ShaderValue> values;
};

}  // namespace engine::model
