#pragma once
// Lets the clothes of a figure swing with what it does, and keeps them off its legs and hands. The meshes wear shaders
// of its own meanwhile; whatever goes wrong puts back what they had.
#include "engine/base/handle.h"
#include "extras/models/material_motion.h"
#include "extras/space/scene.h"

namespace models {

class GarmentSway {
public:
    // Between two bones, thicker at one end than at the other. Lengths in units of the model.
    struct Capsule {
        std::string id, bone, end_bone;
        std::array<double, 2> radii{};
        engine::Vec3 a_local, b_local;  // in each bone's own frame
    };
    struct Curve {  // how freely cloth hangs at a height: 0 at upper_y, all of the gain a span below
        double upper_y = 0, span = 1, power = 1, gain = 0;
        double at(double y) const;
    };
    struct ModelRecord {
        std::string equipment_source_key;
        std::map<std::string, std::vector<std::string>> mesh_names_by_kind;
        std::vector<Capsule> body_capsules;  // both thighs and lower legs
    };
    struct Data {
        MaterialMotion::Data motion;
        std::map<std::string, ModelRecord, std::less<>> models;                 // by digest
        std::map<std::string, MaterialMotion::Authored, std::less<>> profiles;  // by kind of garment
        double outward_layer = 0, trousers = 0;
        Curve top, coat_body, sleeve;
        struct Driver {
            double gait_speed = 1, walk_frequency = 0, run_frequency = 0, run_speed = 0, lateral_gain = 0,
                   forward_gain = 0, forward_frequency = 1;
        } driver;
        engine::Vec3 gravity;
        std::string hands_model_sha256;
        std::vector<Capsule> hand_capsules;

        static engine::Result<Data> load(const engine::Package& package);
    };
    struct Worn {
        engine::model::MeshNode* mesh = nullptr;
        std::string source;                   // the key of the equipment that it comes from
        std::vector<std::string> kinds;       // the first that is a garment counts
        std::vector<std::string> mesh_names;  // where the model doesn't name them
    };
    struct Sample {  // of a body's way through the world
        double dt = 0;
        engine::Vec3 velocity, acceleration;
        double rotation = 0;
    };
    struct Garment {
        engine::Handle<engine::model::MeshNode> mesh;
        engine::model::GeometryRef geometry;  // what the mesh had
        engine::model::BodyNode::Materials materials;
        std::vector<std::shared_ptr<engine::model::ShaderMaterial>> shown;  // for each surface
        MaterialMotion::State state;
        MaterialMotion::Profile profile;
        std::string kind;
    };

    explicit GarmentSway(const Data& data) : data_(data), motion_(data.motion) {}
    ~GarmentSway() { dispose(); }

    // Without capsules of its own the body has those of the model.
    engine::Result<void> prepare(engine::model::Node& actor, engine::model::Skeleton& skeleton,
                                 const std::vector<Worn>& worn, std::string_view model_sha256, double units,
                                 const std::vector<Capsule>& body = {});
    // With the model's digest and the body that the actor's marks tell of.
    engine::Result<void> prepare_from_actor(engine::model::Node& actor, engine::model::Skeleton& skeleton,
                                            const std::vector<Worn>& worn, double units);
    // The newest samples, then one look at where legs and hands are.
    engine::Result<void> update(const std::vector<Sample>& samples, const engine::model::Basis& actor_basis,
                                int most_samples);
    // All samples, with such a look after each, and a gravity of its own.
    engine::Result<void> update_committed(const std::vector<Sample>& samples, const engine::model::Basis& actor_basis);
    engine::Result<void> refresh_contacts();
    void reset();
    void dispose();

    bool knows(std::string_view kind) const { return data_.profiles.contains(kind); }
    const std::vector<Garment>& garments() const { return garments_; }
    int driver_samples() const { return driver_samples_; }
    int contact_refreshes() const { return contact_refreshes_; }

private:
    struct Bone {
        int a = 0, b = 0;
    };
    engine::Result<void> prepare_body(const std::vector<Capsule>& body);
    engine::Result<void> install(const Worn& worn, const std::string& kind, const ModelRecord& model);
    engine::Result<void> check(const std::vector<Sample>& samples) const;
    engine::Result<void> step(const Sample& sample, const engine::model::Basis& frame, engine::Vec3 gravity);
    engine::Result<void> write_contacts(Garment& garment);
    engine::Vec3 driven(double dt, double speed, engine::Vec3 acceleration);
    double freedom(const std::string& kind, const std::string& mesh_name, double y) const;
    engine::Error failed(std::string problem);  // after putting everything back

    const Data& data_;
    const MaterialMotion motion_;
    engine::Handle<engine::model::Node> actor_;
    engine::Handle<engine::model::Skeleton> skeleton_;
    double units_ = 0, time_ = 0;
    std::vector<Capsule> capsules_;
    std::vector<Bone> bones_;  // of each capsule
    std::vector<Garment> garments_;
    int driver_samples_ = 0, contact_refreshes_ = 0;
};

// Draws like the garment, but tells in red and green how far away it is: 1 at `near`, 65535 at `far`.
std::shared_ptr<engine::model::ShaderMaterial> depth_material(const engine::model::ShaderMaterial& garment, double near,
                                                              double far);

}  // namespace models
