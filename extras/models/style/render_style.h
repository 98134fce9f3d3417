#pragma once
// One look for all that stands in a scene: "palette" (muted colours, inked edges), "ink" (the same in greys) or "toon"
// (its own colours). Nothing of the scene is changed for good: meshes show other materials meanwhile, which follow
// every change of their own.
#include "extras/models/style/painted_surfaces.h"
#include "extras/models/style/scene_overrides.h"

namespace models::style {

class RenderStyle {
public:
    struct Policy {  // names of materials that are hair
        std::vector<std::string> hair, graphite_hair;
        static engine::Result<Policy> load(const engine::Package& package);
    };
    // The view shows the inked edges. All have to outlive the style.
    RenderStyle(engine::model::Scene& main, engine::model::SceneView& view, const engine::model::CameraNode& camera,
                Policy policy, PaintedSurfaces* painted = nullptr);
    ~RenderStyle();

    bool set_mode(std::string_view mode);  // false: there is no such look
    void set_enabled(bool on) { set_mode(on ? "palette" : "toon"); }
    Mode mode() const { return mode_; }
    bool enabled() const { return mode_ != Mode::toon; }

    void update(double dt);
    void apply();                                    // finds what is new in the scene
    void retire_subtree(engine::model::Node& root);  // all below shows its own materials again, and is forgotten
    SceneOverrides& overrides() { return overrides_; }

    struct Snapshot {
        int tracked_meshes = 0, patched_materials = 0, uniform_writes = 0;
    };
    Snapshot snapshot() const;

private:
    using Body = engine::model::BodyNode;
    template <class Visit>
    void each_body(engine::model::Node& root, const Visit& visit) const;
    bool is_variant(const engine::model::MaterialRef& material) const;
    void adopt(Body& body) const;
    void swap(Body& body);
    engine::model::MaterialRef shown_for(const engine::model::MaterialRef& source, std::string_view part);
    bool is_hair(const engine::model::StandardMaterial& source, const std::vector<std::string>& names) const;
    void sync(Variant& variant);
    void sync_standard(Variant& variant, const engine::model::StandardMaterial& source);

    engine::model::Scene& main_;
    engine::model::SceneView& view_;
    const Policy policy_;
    PaintedSurfaces* painted_;
    Mode mode_ = Mode::toon;
    StyleShaders shaders_;
    Variants variants_;
    SceneOverrides overrides_;
    std::shared_ptr<engine::Material> edges_;
    double timer_ = 0;
    bool discovery_pending_ = false;
    engine::Connections heard_;
};

// The material that is a mesh's own, whatever a style shows. -1: the one over all surfaces, if there is one.
engine::model::MaterialRef source_material(const engine::model::BodyNode& body, int surface = -1);

}  // namespace models::style
