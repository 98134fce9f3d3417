/*
 * Decides which cloth may carry brushwork, marks its material, and writes the shader text that
 * lightens and darkens surfaces. prepare_cloth compares a declaration with the policy and the
 * mesh, then leaves a mark on the source material; cloth_kind reads it back to tell which text
 * compose_cloth has to weave in. Meshes can share a material, so the mark stays until the last
 * prepared one is dropped, and then what stood there before returns. Ground and stone need no
 * mark: their text is extended directly.
 */
#include "extras/models/style/painted_surfaces.h"

#include <fmt/format.h>

#include "extras/models/style/render_style.h"

namespace models::style {

using engine::JsonReader;
using engine::model::MaterialRef;
using engine::model::MeshNode;
using engine::model::StandardMaterial;

namespace {

constexpr const char *mark = "web122PaintedCloth", *policy_name = "render/davoz-painted-body-cloth-v1@4",
                     *enabled = "web122_painted_surfaces";

// 1 near the eye, 0 where the detail can't be seen any more.
std::string fade(double start, double end) {
    // Both ends are squared because the shader compares squared distances and so needs no root.
    // With 10 and 20, a distance of 15 gives smoothstep(100, 400, 225), about 0.38, which leaves
    // 0.62 of the detail. start has to lie below end, as smoothstep is undefined otherwise.
    return fmt::format("(1.0 - smoothstep({:.6f}, {:.6f}, surface.away * surface.away))", start * start, end * end);
}

bool contains(const std::vector<std::string>& list, const std::string& wanted) {
    return std::find(list.begin(), list.end(), wanted) != list.end();
}

}  // namespace

engine::Result<PaintedSurfaces::Policy> PaintedSurfaces::Policy::load(const engine::Package& package) {
    engine::Documents documents(package);
    Policy policy;
    documents.read("painted-surfaces-web122-v1.json", [&](const JsonReader& read) {
        const JsonReader character = read["character"];
        for (const char* kind : {"cloth", "verdantCloth"}) {
            const JsonReader from = character[kind];
            Cloth& cloth = policy.cloth[kind];
            cloth = {.source_sha256 = from["sourceSha256"].text(),
                     .mesh_names = from["meshNames"].texts(),
                     .object_metadata = from["objectMetadata"].json(),
                     .grain = from["grainStrength"].number(),
                     .grain_cells = from["grainCellsPerSourceUnit"].number(),
                     .fade_start = from["detailFadeStartMeters"].number(),
                     .fade_end = from["detailFadeEndMeters"].number(),
                     .luma = from["lumaStrength"].number(),
                     .luma_center = from["textureLumaCenter"].number(),
                     .luma_scale = from["textureLumaScale"].number()};
            for (const JsonReader& target : from["authoredTargets"].items())
                cloth.authored_targets.push_back(
                    {target["asset"].text(), target["materialName"].text(), int(target["slot"].integer())});
        }
        for (const JsonReader& model : character["body"]["modelSources"].items())
            policy.models[model["modelKey"].text()] = model["sha256"].text();
        for (const char* kind : {"ground", "stone"}) {
            const JsonReader from = read["world"][kind];
            policy.world[kind] = {from["detailFadeStartMeters"].number(), from["detailFadeEndMeters"].number(),
                                  from["broadStrength"].number(),         from["detailStrength"].number(),
                                  from["textureLumaCenter"].number(),     from["textureLumaScale"].number()};
        }
    });
    // prepare_equipment declares these digests, and prepare_cloth wants them equal to those in
    // policy.models. When a model changes, both documents have to follow, or its equipment gets no
    // brushwork.
    documents.read("character-dor119.json", [&](const JsonReader& read) {
        for (const JsonReader& model : read["models"].members())
            policy.characters[model.key()] = model["sha256"].text();
    });
    return documents.done(std::move(policy));
}

// The tests come before the first write, so a mesh that fails them leaves its material as it was.
// Just one surface is allowed, because only material 0 is looked at.
bool PaintedSurfaces::prepare_cloth(MeshNode& mesh, const Declaration& declared) {
    if (!mesh.geometry || mesh.geometry->surfaces().size() != 1) return false;
    const auto found = policy_.cloth.find(declared.kind);
    const auto model = policy_.models.find(declared.character_key);
    if (found == policy_.cloth.end() || model == policy_.models.end() || model->second != declared.model_sha256)
        return false;
    const Cloth& cloth = found->second;
    const std::string name = mesh.marks.value("dor119SourceName", mesh.name);
    if (declared.source_sha256 != cloth.source_sha256 || declared.mesh_name != name ||
        !contains(cloth.mesh_names, name))
        return false;
    // The mesh may be showing a style's variant at this moment; the mark belongs on the mesh's own
    // material.
    const MaterialRef source = source_material(mesh, 0);
    if (!dynamic_cast<StandardMaterial*>(source.get())) return false;
    if (std::none_of(cloth.authored_targets.begin(), cloth.authored_targets.end(), [&](const Cloth::Target& target) {
            return target.asset == declared.asset && target.slot == declared.slot &&
                   target.material_name == source->name;
        }))
        return false;
    // Each entry that the policy names has to be declared with the same value; a missing one
    // counts as null. Further entries in the declaration do no harm.
    for (const auto& [key, value] : cloth.object_metadata.items())
        if (declared.object_metadata.value(key, engine::Json()) != value) return false;

    // Preparing a mesh again adds no second entry. It succeeds only for the same kind and
    // material, so after a change of either the mesh has to be released first.
    for (const Prepared& known : prepared_)
        if (known.mesh.get() == &mesh) return known.kind == declared.kind && known.source == source;
    // The first mesh on a material saves the mark found there, or null for none, so that drop can
    // put it back. Later meshes share the new mark; another kind is refused, as a material holds
    // one mark.
    if (!earlier_marks_.contains(source)) {
        earlier_marks_[source] = source->marks.value(mark, engine::Json());
        source->marks[mark] = {{"kind", declared.kind},
                               {"validated", true},
                               {"policy", policy_name},
                               {"sourceSha256", cloth.source_sha256}};
        remarked.emit(source);
    } else if (source->marks[mark].value("kind", "") != declared.kind) {
        return false;
    }
    prepared_.push_back({mesh, source, declared.kind});
    return true;
}

// Fills the declarations from the policy, so that prepare_cloth is left to test the mesh, its
// material and the character's digest. A mesh prepared earlier is counted again.
int PaintedSurfaces::prepare_equipment(const std::string& character_key,
                                       const std::vector<std::pair<MeshNode*, std::string>>& worn) {
    const auto character = policy_.characters.find(character_key);
    if (character == policy_.characters.end()) return 0;
    int count = 0;
    for (const auto& [mesh, source_sha256] : worn)
        for (const auto& [kind, cloth] : policy_.cloth) {
            const std::string name = mesh->marks.value("dor119SourceName", "");
            if (!mesh->visible || source_sha256 != cloth.source_sha256 || !contains(cloth.mesh_names, name)) continue;
            for (const Cloth::Target& target : cloth.authored_targets)
                if (prepare_cloth(*mesh, {kind, character_key, character->second, source_sha256, target.asset, name,
                                          target.slot, cloth.object_metadata})) {
                    ++count;
                    break;
                }
        }
    return count;
}

void PaintedSurfaces::drop(std::size_t index) {
    const MaterialRef source = prepared_[index].source;
    prepared_.erase(prepared_.begin() + std::ptrdiff_t(index));
    for (const Prepared& other : prepared_)
        if (other.source == source) return;
    // The entry exists, because prepare_cloth saves one before it adds a material's first mesh.
    // Taking it out lets a later preparation save afresh.
    const engine::Json earlier = earlier_marks_.extract(source).mapped();
    if (earlier.is_null())
        source->marks.erase(mark);
    else
        source->marks[mark] = earlier;
    remarked.emit(source);
}

void PaintedSurfaces::release(const MeshNode& mesh) {
    // Runs from the back because drop erases at i: the indices still to come lie below it and
    // don't shift.
    for (std::size_t i = prepared_.size(); i-- > 0;)
        if (prepared_[i].mesh.get() == &mesh) drop(i);
}

void PaintedSurfaces::tidy() {
    for (std::size_t i = prepared_.size(); i-- > 0;)
        if (MeshNode* mesh = prepared_[i].mesh.get(); !mesh || !mesh->scene()) drop(i);
}

std::vector<MeshNode*> PaintedSurfaces::live_targets() const {
    std::vector<MeshNode*> live;
    for (const Prepared& held : prepared_)
        if (MeshNode* mesh = held.mesh.get()) live.push_back(mesh);
    return live;
}

// A mark counts only if its policy, kind and digest fit what prepare_cloth writes. The view points
// at a key of the const policy_, so it lasts as long as this object.
std::string_view PaintedSurfaces::cloth_kind(const StandardMaterial& material) const {
    const auto found = material.marks.find(mark);
    if (found == material.marks.end() || !found->is_object() || found->value("validated", engine::Json()) != true ||
        found->value("policy", engine::Json()) != policy_name)
        return {};
    for (const auto& [kind, cloth] : policy_.cloth)
        if (found->value("kind", engine::Json()) == kind &&
            found->value("sourceSha256", engine::Json()) == cloth.source_sha256)
            return kind;
    return {};
}

std::string PaintedSurfaces::compose_cloth(std::string text, std::string_view kind) const {
    // kind has to be a key of policy_.cloth, such as cloth_kind returns when it finds one.
    const Cloth& cloth = policy_.cloth.find(kind)->second;
    text =
        replaced_once(std::move(text), "varying float crowd_part;",
                      fmt::format("varying float crowd_part;\nglobal bool {};\nvarying vec3 painted_rest;", enabled));
    text = replaced_once(std::move(text), "crowd_part = corner.free.x;",
                         "crowd_part = corner.free.x;\n    painted_rest = corner.rest;");
    std::string grain;
    // floor gives all points of one cell the same q, and so the same offset between -grain and
    // +grain. With 50 cells per unit a cell is 0.02 wide. Strength 0 leaves these lines out of the
    // shader.
    if (cloth.grain > 0)
        grain = fmt::format(R"(
    vec3 q = fract(floor(painted_rest * {:.6f}) * vec3(0.1031, 0.1030, 0.0973));
    q += dot(q, q.yzx + 33.33);
    painted += {:.6f} * (2.0 * fract((q.x + q.y) * q.z) - 1.0);)",
                            cloth.grain_cells, cloth.grain);
    // The gain follows how far the texture's brightness lies from its centre. With strength 0.2,
    // centre 0.5, scale 2 and no grain, a brightness of 0.8 gives 0.2 * 0.6 = 0.12, so 1.12 near
    // the eye and 1 far away. It goes ahead of the toon branch so that the lines changed below can
    // use it.
    const std::string gain = fmt::format(
        R"(float painted = {:.6f} * clamp((brightness(original.rgb) - {:.6f}) * {:.6f}, -1.0, 1.0);{}
    float painted_gain = {} ? 1.0 + painted * {} : 1.0;
    if (toon_mode) {{)",
        cloth.luma, cloth.luma_center, cloth.luma_scale, grain, enabled, fade(cloth.fade_start, cloth.fade_end));
    text = replaced_once(std::move(text), "if (toon_mode) {", gain);
    text = replaced_once(std::move(text), "surface.albedo = albedo;", "surface.albedo = albedo * painted_gain;");
    text =
        replaced_once(std::move(text), "surface.emission = emission;", "surface.emission = emission * painted_gain;");
    return replaced_once(std::move(text), "        if (source_fog)",
                         "        styled *= painted_gain;\n        if (source_fog)");
}

std::string PaintedSurfaces::world_gain(std::string_view kind) const {
    const World& world = policy_.world.find(kind)->second;
    const bool stone = kind == "stone";
    const std::string detail =
        stone ? "(chip <= 0.045 ? 1.0 : chip >= 0.92 ? -1.0 : 0.0)"
              : fmt::format("clamp((dot(surface.albedo, vec3(0.2126, 0.7152, 0.0722)) - {:.4f}) * {:.4f}, -1.0, 1.0)",
                            world.luma_center, world.luma_scale);
    // Only the fine detail fades with the distance; the broad part stays. With a broad strength of
    // 0.1, a patch value of 0.75 adds 0.05 and one of 0.25 takes 0.05 away. The patch value, and
    // chip for stone, have to be declared earlier in the fragment stage.
    return fmt::format("    float painted_gain = {} ? 1.0 + {:.4f} * ({} - 0.5) * 2.0 + {:.4f} * {} * {} : 1.0;\n",
                       enabled, world.broad, stone ? "patch_of_stone" : "patch_of_ground", world.detail, detail,
                       fade(world.fade_start, world.fade_end));
}

// A look takes the last statement away, and lightens what it has made itself.
std::string PaintedSurfaces::with_gain(const std::string& text, std::string_view kind, std::string_view pattern) const {
    // The markers enclose the multiplication alone, so a look that cuts it out still finds
    // painted_gain computed above it.
    return engine::model::insert_at_end(text, "fragment",
                                        fmt::format("{}{}/*{}*/ surface.albedo *= painted_gain; /*{}*/\n", pattern,
                                                    world_gain(kind), gain_marker, gain_end_marker));
}

std::string PaintedSurfaces::stone_shader(std::string text) const {
    // A text without this uniform is handed back unchanged. The new declarations go right in front
    // of it, outside any function.
    const std::size_t declared = text.find("uniform vec2 prop_center");
    if (declared == std::string::npos) return text;
    text.insert(declared, fmt::format("global bool {};\nvarying vec3 stone_local;\n{}", enabled, hash_function));
    text = engine::model::insert_at_end(text, "vertex", "    stone_local = corner.place;\n");
    return with_gain(text, "stone",
                     fmt::format("    // {}\n    vec3 local = stone_local;{}", stone_marker, stone_pattern));
}

std::string PaintedSurfaces::ground_shader(std::string text) const {
    const std::size_t declared = text.find("uniform sampler2D ground_atlas");
    if (declared == std::string::npos) return text;
    text.insert(declared, fmt::format("global bool {};\n", enabled));
    return with_gain(text, "ground", "");
}

void PaintedSurfaces::set_enabled(engine::model::Scene& scene, bool on) { scene.globals[enabled] = int(on); }

}  // namespace models::style
