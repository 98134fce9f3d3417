/*
 * Draws a scene as one camera sees it into a target of its own, then puts that picture into an
 * area of the painter. Each draw gathers the visible nodes, sums up camera, air and lights as
 * Surroundings, and hands the surfaces of meshes and the places of crowds to add. There prepared
 * finds the shader and material, the inputs are set anew and the drawing order is chosen. Compiled
 * shaders are kept by text and number of bones, materials by node and surface; a material that a
 * draw does not use is dropped at its end.
 */
#include "extras/space/scene_view.h"

#include <fmt/format.h>

namespace engine::model {

namespace {

// Energy is multiplied in after the curve is gone, so twice the energy is twice the light.
std::array<float, 3> light(const Color& color, double energy = 1) {
    const Vec3 parts = linear(color) * energy;
    return {float(parts.x), float(parts.y), float(parts.z)};
}

// Each row is multiplied with (x, y, z, 1) of a place in the world. The last gives the distance
// ahead of the camera, which looks along its -z; the others are divided by it. Depth then runs
// from -1 at near to 1 at far: with near 1 and far 3 the third row is -2z - 3, so z = -1 gives -1
// / 1 and z = -3 gives 3 / 3.
std::array<Vec4f, 4> projection(const CameraNode& camera, double wide) {
    std::array<Vec4f, 3> rows = camera.global().inverse().rows();
    const double focal = 1 / std::tan(camera.field / 2), span = camera.far - camera.near;
    const auto scaled = [](const Vec4f& row, double by, double more = 0) {
        return Vec4f{float(row[0] * by), float(row[1] * by), float(row[2] * by), float(row[3] * by + more)};
    };
    return {scaled(rows[0], focal / wide), scaled(rows[1], focal),
            scaled(rows[2], -(camera.far + camera.near) / span, -2 * camera.far * camera.near / span),
            scaled(rows[2], -1)};
}

// The text may depend only on what drawn_as tells apart, since add keeps it under that key.
// Anything else, such as alpha_cutoff, has to come in as a uniform through set_standard.
std::string standard_shader(const StandardMaterial& look) {
    const std::string_view lit = look.shaded ? (look.steps ? "steps" : "burley, schlick") : "unshaded";
    return fmt::format(R"(render {}{};
uniform vec4 albedo, emission;
uniform vec4 gloss;  // roughness, metallic, specular, the least alpha that is drawn
uniform vec4 uv_place;
uniform bool vertex_colors;
uniform sampler2D albedo_texture{}, emission_texture;
void fragment(inout Surface surface) {{
    vec2 uv = surface.uv * uv_place.xy + uv_place.zw;
    vec4 texel = texture(albedo_texture, uv);
    vec4 mixed = vec4(linear_color(texel.rgb), texel.a) * albedo;
    if (vertex_colors) mixed *= vec4(linear_color(surface.color.rgb), surface.color.a);
    if (mixed.a < gloss.w) discard;
    surface.albedo = mixed.rgb;
    surface.alpha = {};
    surface.emission = emission.rgb * linear_color(texture(emission_texture, uv).rgb);
    surface.roughness = gloss.x, surface.metallic = gloss.y, surface.specular = gloss.z;
}}
)",
                       lit, look.drawing_words(), look.filter == StandardMaterial::Filter::nearest ? " : nearest" : "",
                       look.transparency == StandardMaterial::Transparency::blended ? "mixed.a" : "1.0");
}

void set_standard(const StandardMaterial& look, Material& inputs) {
    // A material that does not emit gets energy 0, so its emission is black whatever the colour or
    // texture.
    const auto albedo = light(look.albedo), emission = light(look.emission, look.emits ? look.emission_energy : 0);
    inputs.set("albedo", Vec4f{albedo[0], albedo[1], albedo[2], look.albedo.a});
    inputs.set("emission", Vec4f{emission[0], emission[1], emission[2], 1});
    // Without cut the limit is 0, and the shader's discard lets every alpha from 0 up pass.
    const bool cut = look.transparency == StandardMaterial::Transparency::cut;
    inputs.set("gloss", Vec4f{float(look.roughness), float(look.metallic), float(look.specular),
                              cut ? float(look.alpha_cutoff) : 0});
    inputs.set("uv_place",
               Vec4f{float(look.uv_scale.x), float(look.uv_scale.y), float(look.uv_offset.x), float(look.uv_offset.y)});
    inputs.set("vertex_colors", int(look.vertex_colors));
    inputs.set("albedo_texture", look.albedo_texture);
    inputs.set("emission_texture", look.emission_texture);
}

// A node and all below, as far as they are to be seen.
void gather(Node& node, const Scene& scene, std::vector<Node*>& seen) {
    // The scene being drawn is a Scene too, so it must be let through by its address. Returning
    // here leaves out all below as well.
    if (!node.visible || (&node != &scene && dynamic_cast<Scene*>(&node))) return;
    seen.push_back(&node);
    for (const auto& child : node.children()) gather(*child, scene, seen);
}

// How the bones move what hangs on them; empty without a skin.
std::vector<Vec4f> bone_rows(const MeshNode& mesh, const Space& space) {
    std::vector<Vec4f> bones;
    if (!mesh.skin || !mesh.skeleton) return bones;
    // model_rows places the mesh in the world later, so its own place is taken out here, or it
    // would count twice.
    const Space to_mesh = space.inverse() * mesh.skeleton->global();
    // Three rows for each bind, in the order of the binds; add divides by three to count the
    // bones.
    for (const Skin::Bind& bind : mesh.skin->binds)
        for (const Vec4f& row : (to_mesh * mesh.skeleton->bone_space(bind.bone) * bind.space).rows())
            bones.push_back(row);
    return bones;
}

}  // namespace

// What all surfaces of one draw share. lights holds two rows for each light: place and range, then
// colour.
struct SceneView::Surroundings {
    // Without an AirNode the background is still that of a fresh one, while ambient and fog stay
    // black.
    Color background = AirNode().background;
    std::vector<Vec4f> lights, view;
    std::array<float, 3> eye{}, ambient{}, fog{};
    std::array<float, 2> fog_range{};
    float exposure = 1;
    Vec3 from, ahead;
};

// Depth is kept because draw hands it to finish_.
SceneView::SceneView(Scene& scene, CameraNode& camera, int width, int height)
    : scene_(scene), camera_(camera), target_(std::make_shared<Target>(width, height, Target::Depth::kept)) {}

void SceneView::draw(Painter painter, const Rect& area) {
    const Vec2 size(target_->width(), target_->height());
    std::vector<Node*> seen;
    gather(scene_, scene_, seen);
    // Taken before the first add, since a light or air may come later in the tree than the meshes
    // it acts on.
    const Surroundings around = surroundings(seen);
    for (auto& [place, held] : prepared_) held.used = false;
    Painter inside = painter.into(target_);
    // Order -1 puts the background below solid surfaces, which are drawn at 0.
    inside.at(-1).rect({0, 0, size.x, size.y}, around.background);
    // From the picture's middle, a unit to each edge, y up.
    Painter pen = inside.transformed({size.x / 2, 0, 0, -size.y / 2, size.x / 2, size.y / 2});
    for (const Node* node : seen) {
        if (const auto* mesh = dynamic_cast<const MeshNode*>(node); mesh && mesh->geometry) {
            const Space space = mesh->global();
            const std::vector<Vec4f> bones = bone_rows(*mesh, space);
            for (std::size_t i = 0; i < mesh->geometry->surfaces().size(); ++i)
                add(pen, around, mesh, i, mesh->material(i), mesh->geometry->mesh(i), space, bones);
        }
        // The number of the place takes the part of the surface in the key of prepared_, so each
        // place has a material, and with it model_rows, of its own.
        if (const auto* crowd = dynamic_cast<const CrowdNode*>(node); crowd && crowd->geometry)
            for (std::size_t i = 0; i < crowd->places.size(); ++i)
                add(pen, around, crowd, i, crowd->material(0), crowd->geometry->mesh(0),
                    crowd->global() * crowd->places[i], {});
    }
    std::erase_if(prepared_, [](const auto& entry) { return !entry.second.used; });
    if (finish_) {
        finish_->set("depth", target_->depth());
        painter = painter.with(finish_);
    }
    painter.picture(target_, area);
}

SceneView::Surroundings SceneView::surroundings(const std::vector<Node*>& seen) const {
    Surroundings around;
    const auto view = projection(camera_, double(target_->width()) / target_->height());
    around.view.assign(view.begin(), view.end());
    const Space eye = camera_.global();
    around.from = eye.origin, around.ahead = eye.basis.z * -1;
    around.eye = {float(eye.origin.x), float(eye.origin.y), float(eye.origin.z)};
    for (const Node* node : seen) {
        if (const auto* air = dynamic_cast<const AirNode*>(node)) {
            around.background = air->background;
            around.ambient = light(air->ambient, air->ambient_energy);
            around.fog = light(air->fog);
            around.fog_range = {float(air->fog_range.x), float(air->fog_range.y)};
            around.exposure = float(air->exposure);
        }
        const auto* lamp = dynamic_cast<const LightNode*>(node);
        // Two rows make one light, so lights beyond most_lights are left out in tree order.
        if (!lamp || around.lights.size() >= 2 * most_lights) continue;
        const Space space = lamp->global();
        // A sun shines along its -z, so its +z points towards it. The fourth number is then 0
        // instead of a range.
        const Vec3 at = lamp->sun ? space.basis.z : space.origin;
        const auto color = light(lamp->color, lamp->energy);
        around.lights.push_back({float(at.x), float(at.y), float(at.z), lamp->sun ? 0 : float(lamp->range)});
        around.lights.push_back({color[0], color[1], color[2], 0});
    }
    return around;
}

std::optional<Vec2> SceneView::project(Vec3 place, const Rect& area) const {
    const auto rows = projection(camera_, double(target_->width()) / target_->height());
    const auto along = [&](const Vec4f& row) {
        return row[0] * place.x + row[1] * place.y + row[2] * place.z + row[3];
    };
    const double away = along(rows[3]);
    // Level with the camera or behind it there is no point to give. Places beyond the picture's
    // edges still get one, outside the area.
    if (away <= 0) return {};
    // After the division the picture spans -1 to 1: in an area at 0 and 200 wide, 0.5 falls at 200
    // * 0.75 = 150. The second is subtracted because y grows downwards in the area.
    return Vec2(area.x + area.width * (0.5 + along(rows[0]) / away / 2),
                area.y + area.height * (0.5 - along(rows[1]) / away / 2));
}

SceneView::Prepared& SceneView::prepared(const void* owner, std::size_t surface,
                                         const std::shared_ptr<const std::string>& text, int bones) {
    Prepared& held = prepared_[{owner, surface}];
    held.used = true;
    // Comparing the pointers first spares comparing whole texts.
    if (held.text && (held.text == text || *held.text == *text)) return held;
    auto found = shaders_.find({*text, bones});
    if (found == shaders_.end()) {
        ShaderText parsed(*text);
        ShaderRef shader = compile("model", parsed, bones);
        found = shaders_.emplace(std::pair(*text, bones), std::pair(std::move(parsed), std::move(shader))).first;
    }
    held.text = text;
    // This points into shaders_, so entries there must stay in place as long as it is held.
    held.parsed = &found->second.first;
    // The shader is shared, the material is not, since its inputs differ from surface to surface.
    held.material = std::make_shared<Material>(found->second.second);
    return held;
}

void SceneView::add(Painter& painter, const Surroundings& around, const void* owner, std::size_t surface,
                    const MaterialRef& look, const MeshRef& mesh, const Space& space, const std::vector<Vec4f>& bones) {
    if (!look) return;
    const auto* standard = dynamic_cast<const StandardMaterial*>(look.get());
    const auto* own = dynamic_cast<const ShaderMaterial*>(look.get());
    if (own && !own->shader) return;
    std::shared_ptr<const std::string> text;
    if (own) {
        text = own->shader;
    } else {
        // A reference into standard_: filling it once gives all looks with this key the same text,
        // which prepared then knows by its pointer.
        std::shared_ptr<const std::string>& known = standard_[standard->drawn_as()];
        if (!known) known = std::make_shared<const std::string>(standard_shader(*standard));
        text = known;
    }
    Prepared& held = prepared(owner, surface, text, int(bones.size() / 3));
    Material& inputs = *held.material;
    // What is set later wins: a material's own values over the globals, and the inputs of the view
    // below over both.
    for (const auto& [name, value] : scene_.globals) inputs.set(name, value);
    if (own)
        for (const auto& [name, value] : own->values) inputs.set(name, value);
    else
        set_standard(*standard, inputs);
    const auto rows = space.rows();
    inputs.set("model_rows", std::vector<Vec4f>(rows.begin(), rows.end()));
    inputs.set("view_rows", around.view);
    if (!bones.empty()) inputs.set("bone_rows", bones);
    inputs.set("eye", around.eye);
    inputs.set("ambient", around.ambient);
    inputs.set("fog_color", around.fog);
    inputs.set("fog_range", around.fog_range);
    inputs.set("exposure", around.exposure);
    inputs.set("lights", around.lights);
    inputs.set("light_count", int(around.lights.size() / 2));

    // What one can see through comes after all that is solid, the farthest first.
    int order = 0;
    if (!held.material->shader()->rules().keeps_depth) {
        // Measured to the origin of the space, straight ahead of the camera; everything beyond
        // 1000 counts as equally far.
        const double away = std::clamp(dot(space.origin - around.from, around.ahead), 0.0, 1000.0);
        // Distance adds at most 9000, so a step of priority, 10000, outweighs it. At priority 0, a
        // surface 20 away gets 1288821 and one 10 away 1288911, so the farther comes first.
        // Priorities from -128 up stay above the 0 of what is solid.
        order = 1 + (look->priority + 128) * 10000 + int((1000 - away) * 9);
    }
    painter.at(order).with(held.material).filtered(held.parsed->smooth ? Filter::linear : Filter::nearest).mesh(mesh);
}

}  // namespace engine::model
