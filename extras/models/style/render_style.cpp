/*
 * Shows every body of the scene in the chosen look by putting variants in place of its materials,
 * while body.own keeps the originals. apply searches the scene: adopt sorts out what is the body's
 * own, variants no longer used are dropped, and swap puts the right material in each slot. Between
 * searches, update copies each source's current values into its variant, so changes to a source
 * still show. SceneOverrides shares variants_ and handles lights, air and fog, which is why its
 * pass runs before apply.
 */
#include "extras/models/style/render_style.h"

#include "engine/base/utf8.h"
#include "extras/models/style/templates.h"

namespace models::style {

using engine::model::MaterialRef;
using engine::model::Node;
using engine::model::ShaderMaterial;
using engine::model::StandardMaterial;

namespace {

constexpr const char* exclude_mark = "dor119PaletteExclude";
// A new node triggers a search at the next update; this is the longest wait for changes that no
// signal reports, such as another material on an old mesh.
constexpr double rescan_seconds = 0.5;

bool is_crowd(const MaterialRef& material) {
    return dynamic_cast<const StandardMaterial*>(material.get()) && material->marks.contains("dor119Crowd");
}

engine::Vec4f linear(const engine::Color& color, double energy = 1) {
    const engine::Vec3 parts = engine::model::linear(color) * energy;
    return {float(parts.x), float(parts.y), float(parts.z), float(color.a * energy)};
}

// A mask to multiply a texel with: 1 gives (0, 1, 0, 0), which picks green. Anything above 3 gives
// the mean of red, green and blue. A negative number is not allowed, as it becomes an index.
engine::Vec4f channel(int which) {
    if (which > 3) return {0.333333f, 0.333333f, 0.333333f, 0};
    engine::Vec4f made{};
    made[std::size_t(which)] = 1;
    return made;
}

}  // namespace

// Once a style has taken a body over, its own materials are in body.own and no longer in
// body.materials. over_all wins whatever surface is asked for; an index past the last surface
// gives null.
MaterialRef source_material(const engine::model::BodyNode& body, int surface) {
    const engine::model::BodyNode::Materials& own = body.own ? *body.own : body.materials;
    if (own.over_all || surface < 0) return own.over_all;
    if (!body.geometry || std::size_t(surface) >= body.geometry->surfaces().size()) return nullptr;
    return body.material(std::size_t(surface), own);
}

engine::Result<RenderStyle::Policy> RenderStyle::Policy::load(const engine::Package& package) {
    return read_document(package, "ui-world-dor119.json", [](const engine::JsonReader& read) {
        const engine::JsonReader hair = read["palette"]["hairInk"];
        return Policy{hair["materialNames"].texts(), hair["graphiteMaterialNames"].texts()};
    });
}

RenderStyle::RenderStyle(engine::model::Scene& main, engine::model::SceneView& view,
                         const engine::model::CameraNode& camera, Policy policy, PaintedSurfaces* painted)
    : main_(main),
      view_(view),
      policy_(std::move(policy)),
      painted_(painted),
      shaders_(painted),
      overrides_(main, variants_),
      edges_(std::make_shared<engine::Material>(
          std::make_shared<engine::Shader>("depth edges", "", std::string(depth_edges)))) {
    edges_->set("planes", std::array{float(camera.near), float(camera.far)});
    // Only notes that something came. The search waits for update, so many nodes added in one
    // frame cost one pass.
    heard_.push_back(main_.added.connect([this](Node&) { discovery_pending_ = true; }));
    if (painted_)
        heard_.push_back(painted_->remarked.connect([this](const MaterialRef& source) {
            if (const auto found = variants_.find(source.get()); found != variants_.end()) sync(found->second);
        }));
}

RenderStyle::~RenderStyle() {
    // Toon first gives lights and air their own values back. Crowds and painted cloth still show
    // variants in toon, so their materials are put back separately.
    set_mode("toon");
    retire_subtree(main_);
}

bool RenderStyle::set_mode(std::string_view mode) {
    if (mode != "toon" && mode != "ink" && mode != "palette") return false;
    mode_ = mode == "toon" ? Mode::toon : mode == "ink" ? Mode::ink : Mode::palette;
    edges_->set("ink_mode", int(mode_ == Mode::ink));
    view_.finish_with(enabled() ? edges_ : nullptr);
    // Has to come before apply: pass settles the fog and headlamp values that new variants are
    // given when they are made.
    overrides_.pass(mode_);
    apply();
    for (auto& [source, variant] : variants_) sync(variant);
    return true;
}

void RenderStyle::update(double dt) {
    if (painted_) painted_->tidy();
    for (auto& [source, variant] : variants_) sync(variant);
    overrides_.sync_headlamps();
    timer_ += dt;
    if (timer_ < rescan_seconds && !discovery_pending_) return;
    timer_ = 0;
    discovery_pending_ = false;
    // Skipped in toon, where pass would write the first seen values over whatever others have
    // since changed on lights and air.
    if (enabled()) overrides_.pass(mode_);
    apply();
}

template <class Visit>
void RenderStyle::each_body(Node& root, const Visit& visit) const {
    root.each([&](Node& node) {
        auto* body = dynamic_cast<Body*>(&node);
        // Bodies below the root can belong to another scene, which is not this style's to change.
        // The exclude mark counts for a MeshNode only; other bodies are visited even with it.
        if (!body || !body->geometry || body->scene() != &main_) return;
        const bool single = dynamic_cast<engine::model::MeshNode*>(body);
        if (!single || !body->marks.value(exclude_mark, false)) visit(*body);
    });
}

bool RenderStyle::is_variant(const MaterialRef& material) const {
    return std::any_of(variants_.begin(), variants_.end(),
                       [&](const auto& entry) { return entry.second.shown() == material; });
}

// What others have put on a mesh since the last pass is its own now.
void RenderStyle::adopt(Body& body) const {
    // The first visit takes everything as the body's own. Later, a slot that holds a variant was
    // filled by swap and says nothing new, while anything else was put there by others and
    // replaces the own material. That includes an empty slot: clearing one clears the own material
    // too.
    if (!body.own) body.own = body.materials;
    if (!is_variant(body.materials.over_all)) body.own->over_all = body.materials.over_all;
    const std::size_t surfaces = body.geometry->surfaces().size();
    body.own->over_surfaces.resize(surfaces);
    body.materials.over_surfaces.resize(surfaces);
    for (std::size_t i = 0; i < surfaces; ++i)
        if (!is_variant(body.materials.over_surfaces[i])) body.own->over_surfaces[i] = body.materials.over_surfaces[i];
}

void RenderStyle::apply() {
    std::set<const engine::model::SurfaceMaterial*> used;
    // Adopting has to be finished for all bodies before variants are erased. is_variant knows a
    // variant only while it is in variants_, so one erased too early would be taken for a mesh's
    // own material.
    each_body(main_, [&](Body& body) {
        adopt(body);
        for (int i = 0; i < int(body.geometry->surfaces().size()); ++i) used.insert(source_material(body, i).get());
    });
    // Variants are found by their source's address. One whose source is gone has to go before a
    // new material at that address is mistaken for it.
    std::erase_if(variants_, [&](const auto& entry) { return !entry.second.source() || !used.contains(entry.first); });
    each_body(main_, [&](Body& body) { swap(body); });
    if (enabled() || !painted_) return;
    for (engine::model::MeshNode* mesh : painted_->live_targets()) {  // their brushwork is part of the shader
        // prepare_cloth admits meshes with one surface, so 0 covers the whole mesh. The variant
        // goes into over_all where that is set, because it would hide the slot of the surface.
        const MaterialRef source = source_material(*mesh, 0);
        const auto* standard = dynamic_cast<const StandardMaterial*>(source.get());
        if (!standard || mesh->scene() != &main_ || painted_->cloth_kind(*standard).empty()) continue;
        (mesh->materials.over_all ? mesh->materials.over_all : mesh->materials.over_surfaces[0]) =
            shown_for(source, {});
    }
}

void RenderStyle::swap(Body& body) {
    // A crowd body named "guests:arms" asks for the part "arms"; without a colon, or on any other
    // body, the part is empty.
    const std::size_t colon = body.name.find(':');
    const std::string part = dynamic_cast<engine::model::CrowdNode*>(&body) && colon != std::string::npos
                                 ? body.name.substr(colon + 1)
                                 : std::string();
    // Crowd materials are replaced in toon as well, since their parts, glow and time reach the
    // shader through the variant.
    const auto wanted = [&](const MaterialRef& source) {
        return enabled() || is_crowd(source) ? shown_for(source, part) : source;
    };
    // Starting from the own materials clears what the previous look left behind, also in slots
    // that get no variant now.
    body.materials = *body.own;
    if (body.own->over_all) {
        body.materials.over_all = wanted(body.own->over_all);
        return;
    }
    for (std::size_t i = 0; i < body.materials.over_surfaces.size(); ++i)
        if (const MaterialRef& source = body.material(i, *body.own); source && (enabled() || is_crowd(source)))
            body.materials.over_surfaces[i] = wanted(source);
}

MaterialRef RenderStyle::shown_for(const MaterialRef& source, std::string_view part) {
    // All bodies with the same source share one variant, so part matters only when it is first
    // made.
    if (const auto found = variants_.find(source.get()); found != variants_.end()) return found->second.shown();
    std::shared_ptr<ShaderMaterial> shown;
    if (const auto* own = dynamic_cast<const ShaderMaterial*>(source.get())) {
        shown = variant(*own, part);
        if (!shown) return source;
    } else {
        shown = std::make_shared<ShaderMaterial>();
    }
    Variant& made = variants_.emplace(source.get(), Variant(source, shown)).first->second;
    sync(made);
    return shown;
}

bool RenderStyle::is_hair(const StandardMaterial& source, const std::vector<std::string>& names) const {
    // A listed "Hair" fits "Hair" and "Hair anime toon", but not "Hair 2".
    return std::any_of(names.begin(), names.end(), [&](const std::string& name) {
        return source.name == name || source.name == name + " anime toon";
    });
}

void RenderStyle::sync(Variant& variant) {
    const MaterialRef source = variant.source();
    if (!source) return;
    if (const auto* standard = dynamic_cast<const StandardMaterial*>(source.get())) {
        sync_standard(variant, *standard);
    } else {
        const auto& own = dynamic_cast<const ShaderMaterial&>(*source);
        for (const auto& [name, value] : own.values) variant.set(name, value);
        variant.set("double_sided", int(own.shader->find("hide_nothing") != std::string::npos));
    }
    variant.shown()->priority = source->priority;
    variant.set("ink_mode", int(mode_ == Mode::ink));
    overrides_.sync_fog(variant, mode_);
}

void RenderStyle::sync_standard(Variant& variant, const StandardMaterial& source) {
    const auto pair = [](engine::Vec2 v) { return std::array{float(v.x), float(v.y)}; };
    // Chosen anew at each sync, because the mode or the brushwork mark may have changed since the
    // last one.
    variant.shown()->shader = shaders_.shader_for(source, mode_);
    variant.set("toon_mode", int(mode_ == Mode::toon));
    variant.set("source_albedo", linear(source.albedo));
    variant.set("has_texture", int(source.albedo_texture != nullptr));
    variant.set("albedo_texture", source.albedo_texture);
    variant.set("use_vertex_color", int(source.vertex_colors));
    variant.set("vertex_srgb", 1);
    variant.set("has_normal", int(source.shaded));
    variant.set("double_sided", int(source.hide == engine::ShaderRules::Hide::nothing));
    const bool cut = source.transparency == StandardMaterial::Transparency::cut;
    variant.set("source_alpha_cutoff", cut ? float(source.alpha_cutoff) : 0.f);
    variant.set("source_emission",
                source.emits ? linear(source.emission, source.emission_energy) : engine::Vec4f{0, 0, 0, 1});
    variant.set("has_emission_texture", int(source.emission_texture != nullptr));
    variant.set("emission_texture", source.emission_texture);
    variant.set("is_hair", int(source.marks.value("hairInk", false) || is_hair(source, policy_.hair)));
    variant.set("graphite_hair", int(is_hair(source, policy_.graphite_hair)));
    variant.set("is_sakura", int(source.marks.value("paletteSakura", false) ||
                                 engine::lower_case(source.name).find("sakura") != std::string::npos));
    variant.set("sakura_atlas", int(source.marks.value("paletteSakuraAtlas", false)));
    variant.set("source_uv_scale", pair(source.uv_scale));
    variant.set("source_uv_offset", pair(source.uv_offset));
    variant.set("source_roughness", float(source.roughness));
    variant.set("source_metallic", float(source.metallic));
    variant.set("source_specular", float(source.specular));
    // For "roughness" this sets has_roughness_texture, roughness_texture and roughness_channel.
    const auto map = [&](const std::string& name, const StandardMaterial::Map& held) {
        variant.set("has_" + name + "_texture", int(held.texture != nullptr));
        variant.set(name + "_texture", held.texture);
        variant.set(name + "_channel", channel(held.channel));
    };
    map("roughness", source.roughness_map);
    map("metallic", source.metallic_map);
    variant.set("has_normal_texture", int(source.normal_texture != nullptr));
    variant.set("normal_texture", source.normal_texture);
    variant.set("source_normal_scale", float(source.normal_scale));
    overrides_.sync_crowd(variant, source);
}

void RenderStyle::retire_subtree(Node& root) {
    // Call this while the subtree still stands in the scene, as bodies outside it are passed over.
    // adopt runs first so that materials set since the last pass survive. Bodies that stay are
    // taken up again by the next apply.
    root.each([this](Node& node) {
        auto* body = dynamic_cast<Body*>(&node);
        if (!body || !body->own || body->scene() != &main_) return;
        adopt(*body);
        body->materials = *body->own;
        body->own.reset();
    });
}

RenderStyle::Snapshot RenderStyle::snapshot() const {
    Snapshot now{.patched_materials = int(variants_.size())};
    each_body(main_, [&](const Body& body) { now.tracked_meshes += body.own.has_value(); });
    // The writes of dropped variants go with them, so this sum can fall between two snapshots.
    for (const auto& [source, variant] : variants_) now.uniform_writes += variant.writes();
    return now;
}

}  // namespace models::style
