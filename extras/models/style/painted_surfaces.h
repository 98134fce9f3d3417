#pragma once
// Brushwork on declared cloth, ground and stone: how light a surface is wanders around the light of its own colour, and
// fades with the distance. One switch of the scene turns it on and off everywhere.
#include "engine/base/handle.h"
#include "engine/base/signal.h"
#include "engine/files/files.h"
#include "extras/space/scene.h"

namespace models::style {

class PaintedSurfaces {
public:
    struct Cloth {
        std::string source_sha256;
        std::vector<std::string> mesh_names;
        struct Target {
            std::string asset, material_name;
            int slot = 0;
        };
        std::vector<Target> authored_targets;
        engine::Json object_metadata = engine::Json::object();
        double grain = 0, grain_cells = 1, fade_start = 0, fade_end = 1, luma = 0, luma_center = 0, luma_scale = 1;
    };
    struct World {
        double fade_start = 0, fade_end = 1, broad = 0, detail = 0, luma_center = 0, luma_scale = 1;
    };
    struct Policy {
        std::map<std::string, Cloth, std::less<>> cloth;  // "cloth", "verdantCloth"
        std::map<std::string, std::string> models;        // the digest of each that may wear it
        std::map<std::string, std::string> characters;    // the digest of each as it is now
        std::map<std::string, World, std::less<>> world;  // "ground", "stone"

        static engine::Result<Policy> load(const engine::Package& package);
    };
    // What a mesh is said to be. It has to agree with the policy and with the mesh itself.
    struct Declaration {
        std::string kind, character_key, model_sha256, source_sha256, asset, mesh_name;
        int slot = 0;
        engine::Json object_metadata = engine::Json::object();
    };
    explicit PaintedSurfaces(Policy policy) : policy_(std::move(policy)) {}

    bool prepare_cloth(engine::model::MeshNode& mesh, const Declaration& declaration);
    // Each mesh with the digest of the source that it comes from; those that were prepared.
    int prepare_equipment(const std::string& character_key,
                          const std::vector<std::pair<engine::model::MeshNode*, std::string>>& worn);
    void release(const engine::model::MeshNode& mesh);
    void tidy();  // each frame: releases what left its scene
    std::vector<engine::model::MeshNode*> live_targets() const;
    engine::Signal<const engine::model::MaterialRef&> remarked;  // its shader has to be chosen anew

    std::string_view cloth_kind(const engine::model::StandardMaterial& material) const;
    std::string compose_cloth(std::string shader, std::string_view kind) const;
    std::string world_gain(std::string_view kind) const;
    std::string stone_shader(std::string shader) const;   // of a prop
    std::string ground_shader(std::string shader) const;  // of the ground

    static void set_enabled(engine::model::Scene& scene, bool on);

private:
    struct Prepared {
        engine::Handle<engine::model::MeshNode> mesh;
        engine::model::MaterialRef source;
        std::string kind;
    };
    void drop(std::size_t index);
    std::string with_gain(const std::string& shader, std::string_view kind, std::string_view pattern) const;

    const Policy policy_;
    std::vector<Prepared> prepared_;
    std::map<engine::model::MaterialRef, engine::Json> earlier_marks_;  // of materials in use
};

}  // namespace models::style
