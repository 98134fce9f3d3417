/*
 * Makes worn cloth swing and keeps coats out of legs and hands: the offsets are worked out here,
 * and a shader moves the vertices. Data::load reads the tuning, and prepare binds one actor,
 * choosing the capsules and swapping each garment's geometry and materials while remembering the
 * old ones. After that, update or update_committed steps the garments in the actor's frame, and
 * refresh_contacts writes offsets and capsules into the shader values. An error while stepping or
 * refreshing goes through failed, which undoes the binding, so prepare has to come again before
 * the next update.
 */
#include "extras/models/garment_sway.h"

#include <fmt/format.h>

#include "extras/models/style/render_style.h"

namespace models {

using engine::Error;
using engine::JsonReader;
using engine::Result;
using engine::Vec3;
using namespace engine::model;

namespace {

// The shader loops over eight capsules with two ends each; the legs take the first four places and
// the hands follow them.
constexpr std::size_t leg_capsules = 4;
// prepare_body compares ids by index, so the order counts as much as the names.
constexpr std::array leg_names = {"thigh_l", "lower_leg_l", "thigh_r", "lower_leg_r"};

// The cloth's own offset, then out of each capsule, as far as it is free to move.
constexpr std::string_view garment_text = R"(render lambert, hide_nothing;
// WEB144_VERDANT_PLANAR_SOURCE
uniform vec4 garment_source_albedo;
uniform float garment_source_roughness, garment_source_metallic, garment_source_specular;
uniform bool garment_use_vertex_color, use_contact;
uniform vec2 garment_offset;
uniform vec3 verdantCapsules[16];
uniform vec2 verdantRadii[8];
vec3 actorGarmentContact(vec3 place, float freedom, float outward) {
    for (int i = 0; i < 8; ++i) {
        vec3 a = verdantCapsules[2 * i], along = verdantCapsules[2 * i + 1] - a;
        float at = clamp(dot(place - a, along) / max(dot(along, along), 0.000001), 0.0, 1.0);
        float radius = mix(verdantRadii[i].x, verdantRadii[i].y, at) + outward;
        vec3 out_of = place - a - along * at;
        float away = max(length(out_of), 0.0001);
        place += out_of / away * max(0.0, radius - away) * min(1.0, freedom * 4.0);
    }
    return place;
}
void vertex(inout Corner corner) {
    vec3 swing = vec3(garment_offset.x, 0.0, garment_offset.y) * corner.free.x, moved = vec3(0.0);
    for (int i = 0; i < 4; ++i) {
        int row = corner.bones[i] * 3;
        moved += corner.weights[i] * vec3(dot(bone_rows[row].xyz, swing), dot(bone_rows[row + 1].xyz, swing), dot(bone_rows[row + 2].xyz, swing));
    }
    corner.place += moved;
    if (use_contact) corner.place = actorGarmentContact(corner.place, corner.free.x, corner.free.y);
}
void fragment(inout Surface surface) {
    surface.albedo = garment_source_albedo.rgb;
    if (garment_use_vertex_color) surface.albedo *= linear_color(surface.color.rgb);
    surface.roughness = garment_source_roughness;
    surface.metallic = garment_source_metallic;
    surface.specular = garment_source_specular;
}
)";

// From the actor, itself not counted.
Space frame(const Node& node, const Node& actor) {
    // Each parent is multiplied on the left, so the result takes the node's coordinates into the
    // actor's. If the walk ends without meeting the actor, a default Space comes back rather than
    // an error, which is why prepare checks the skeleton with is_below first.
    Space space = node.space;
    for (const Node* up = node.parent(); up != &actor; up = up->parent()) {
        if (!up) return {};
        space = up->space * space;
    }
    return space;
}

// Starts at the node itself, so an actor counts as below itself.
bool is_below(const Node& node, const Node& actor) {
    for (const Node* up = &node; up; up = up->parent())
        if (up == &actor) return true;
    return false;
}

// None where it stretches or mirrors.
std::optional<double> uniform_scale(const Basis& basis) {
    const double lengths[] = {basis.x.length(), basis.y.length(), basis.z.length()};
    const auto [least, most] = std::minmax_element(std::begin(lengths), std::end(lengths));
    // Axis lengths may differ by a thousandth of the longest: 2, 2 and 2.001 pass and give 2,
    // while 2, 2 and 2.01 give none. A determinant of zero or less means a flat or mirrored basis.
    if (!std::isfinite(*most) || *least <= 0 || basis.determinant() <= 0 || *most - *least > 0.001 * *most) return {};
    return lengths[0];
}

// The actor as it stood at a sample; the basis is that of the last one.
Basis turned(const std::vector<GarmentSway::Sample>& samples, std::size_t at, const Basis& actor_basis) {
    // With rotations 0.1 and 0.3 in the list, the first sample gets the given basis turned by -0.2
    // about the vertical, and the last gets it unchanged. The list must not be empty, as back() is
    // read.
    return Basis(Quaternion::around({0, 1, 0}, samples[at].rotation - samples.back().rotation)) * actor_basis;
}

bool is_place(const Space& space) {
    // Compares with a default Space entry by entry, so a shift, turn or scale shows up once it
    // changes an entry by more than 1e-5.
    const auto rows = space.rows(), same = Space().rows();
    for (std::size_t i = 0; i < 3; ++i)
        for (std::size_t j = 0; j < 4; ++j)
            if (std::abs(rows[i][j] - same[i][j]) > 1e-5f) return false;
    return true;
}

GarmentSway::Curve read_curve(const JsonReader& read) {
    return {read["upperY"].number(), read["span"].number(), read["power"].number(), read["gain"].number()};
}

std::vector<GarmentSway::Capsule> read_capsules(const JsonReader& read) {
    std::vector<GarmentSway::Capsule> capsules;
    for (const JsonReader& from : read.items()) {
        const std::vector<double> radii = from["radii"].numbers(2);
        capsules.push_back({.id = from["id"].text(),
                            .bone = from["bone"].text(),
                            .end_bone = from["endBone"].text(),
                            .radii = {radii[0], radii[1]},
                            .a_local = from.has("aLocal") ? from["aLocal"].vec3() : Vec3(),
                            .b_local = from.has("bLocal") ? from["bLocal"].vec3() : Vec3()});
    }
    return capsules;
}

}  // namespace

double GarmentSway::Curve::at(double y) const {
    // With a positive power this is 0 from upper_y upwards and reaches gain one span below it. For
    // upper_y 1.4, span 0.4, power 2 and gain 0.5, a height of 1.2 gives 0.5 squared times 0.5,
    // which is 0.125.
    return std::pow(std::clamp((upper_y - y) / span, 0.0, 1.0), power) * gain;
}

Result<GarmentSway::Data> GarmentSway::Data::load(const engine::Package& package) {
    engine::Documents documents(package);
    Data data;
    data.motion = documents.load<MaterialMotion::Data>();
    documents.read("garment-web144-v1.json", [&](const JsonReader& read) {
        for (const JsonReader& from : read["models"].members()) {
            ModelRecord& model = data.models[from.key()];
            model.equipment_source_key = from["equipmentSourceKey"].text();
            for (const JsonReader& names : from["meshNamesByKind"].members())
                model.mesh_names_by_kind[names.key()] = names.texts();
            model.body_capsules = read_capsules(from["bodyCapsules"]);
        }
        for (const JsonReader& from : read["profiles"].members())
            data.profiles[from.key()] = {from["stiffness"].number(), from["damping"].number(),
                                         from["maxOffset"].number(), from["inertia"].number()};
        data.outward_layer = read["contact"]["outwardLayer"].number();
        data.top = read_curve(read["freedom"]["top"]);
        data.trousers = read["freedom"]["trousers"].number();
        const JsonReader driver = read["driver"];
        data.driver = {driver["gaitSpeed"].number(),
                       driver["walkFrequency"].number(),
                       driver["runFrequency"].number(),
                       driver["runSpeedExclusive"].number(),
                       driver["lateralGain"].number(),
                       driver["forwardGain"].number(),
                       driver["forwardFrequencyMultiplier"].number()};
    });
    // The cloth shares the gravity of the hair's document. update steps with it, update_committed
    // with a fixed one.
    documents.read("actor-hair-v2.json",
                   [&](const JsonReader& read) { data.gravity = read["world"]["gravity"].vec3(); });
    documents.read("ports/pixel-garment-contact-v1/profile-v1.json", [&](const JsonReader& read) {
        data.hands_model_sha256 = read["modelSha256"].text();
        data.hand_capsules = read_capsules(read["handCapsules"]);
        data.coat_body = read_curve(read["freedom"]["coatBody"]);
        data.sleeve = read_curve(read["freedom"]["sleeve"]);
    });
    return documents.done(std::move(data));
}

Error GarmentSway::failed(std::string problem) {
    // Undoes the binding before reporting, so that no mesh is left with a garment shader that
    // nobody updates any more.
    dispose();
    return Error{std::move(problem)};
}

Result<void> GarmentSway::prepare(Node& actor, Skeleton& skeleton, const std::vector<Worn>& worn,
                                  std::string_view model_sha256, double units, const std::vector<Capsule>& body) {
    // An earlier binding goes first: install would otherwise find the channel that it filled
    // itself and refuse the mesh. The checks that follow can return plain errors, as nothing is
    // bound yet.
    dispose();
    if (!std::isfinite(units) || units <= 0) return Error{"Active Virivar source units are invalid"};
    const auto model = data_.models.find(model_sha256);
    if (model == data_.models.end()) return Error{fmt::format("Active Virivar model is unsupported: {}", model_sha256)};
    if (!is_below(skeleton, actor)) return Error{"Active Virivar skeleton is outside actor"};
    // An actor without the mark passes. One marked with another model is refused, because the hand
    // capsules belong to the model named in their document.
    if (actor.marks.contains("modelSha256") && actor.marks["modelSha256"] != data_.hands_model_sha256)
        return Error{"Wrong pixel garment model"};
    actor_ = actor;
    skeleton_ = skeleton;
    units_ = units;
    // Needs skeleton_ to be set, since the bones are looked up there. Capsules handed in by the
    // caller win over those of the model's record.
    if (const auto fits = prepare_body(body.empty() ? model->second.body_capsules : body); !fits)
        return failed(fits.error());
    for (const Worn& row : worn) {
        // The first known kind in the row's order wins, and a row without one is passed over. It
        // becomes an error only when no garment at all is left at the end.
        const auto kind =
            std::find_if(row.kinds.begin(), row.kinds.end(), [this](const auto& one) { return knows(one); });
        if (kind == row.kinds.end()) continue;
        if (const auto fits = install(row, *kind, model->second); !fits) return failed(fits.error());
    }
    if (garments_.empty()) return failed("Active Virivar has no supported garment rows");
    return {};
}

Result<void> GarmentSway::prepare_from_actor(Node& actor, Skeleton& skeleton, const std::vector<Worn>& worn,
                                             double units) {
    const engine::Json binding = actor.marks.value("actorPhysicalBinding", engine::Json::object()),
                       body = actor.marks.value("actorPhysicalBody", engine::Json::object());
    // The hash comes from the binding, else from the body, else from the actor's own marks; the
    // first that isn't empty is used.
    std::string sha256 = engine::text_or(binding, "modelSha256");
    for (const engine::Json* marks : {&body, &std::as_const(actor.marks)})
        if (sha256.empty()) sha256 = engine::text_or(*marks, "modelSha256");
    // The segments may lie in an inner body object or directly in the mark. Without them prepare
    // gets no capsules and falls back on the model's own.
    const engine::Json* inner = engine::find(body, "body");
    const engine::Json* segments = engine::find(inner ? *inner : body, "segments");
    if (!segments) return prepare(actor, skeleton, worn, sha256, units);
    const JsonReader read(*segments, "actorPhysicalBody");
    const auto capsules = read.done(read_capsules(read));
    if (!capsules) return failed(capsules.error());
    return prepare(actor, skeleton, worn, sha256, units, *capsules);
}

Result<void> GarmentSway::prepare_body(const std::vector<Capsule>& body) {
    if (body.size() != leg_capsules) return Error{"Active Virivar requires four measured body capsule segments"};
    for (std::size_t i = 0; i < leg_capsules; ++i)
        if (body[i].id != leg_names[i]) return Error{"Measured Virivar body semantic segment mismatch"};
    // bones_ runs parallel to capsules_, and write_contacts uses one index for both. Looking the
    // bones up here spares each refresh a search by name.
    capsules_ = body;
    capsules_.insert(capsules_.end(), data_.hand_capsules.begin(), data_.hand_capsules.end());
    for (std::size_t i = 0; i < capsules_.size(); ++i) {
        const Capsule& capsule = capsules_[i];
        const Bone bone{skeleton_->find(capsule.bone), skeleton_->find(capsule.end_bone)};
        if (bone.a < 0 || bone.b < 0)
            return Error{i < leg_capsules ? "Measured Virivar capsule bone/radius binding missing"
                                          : "Missing measured hand contact bone"};
        for (const double radius : capsule.radii)
            if (!std::isfinite(radius) || radius <= 0) return Error{"Measured Virivar capsule radius invalid"};
        bones_.push_back(bone);
    }
    return {};
}

Result<void> GarmentSway::install(const Worn& worn, const std::string& kind, const ModelRecord& model) {
    if (!worn.mesh || !worn.mesh->geometry || !worn.mesh->skin)
        return Error{"Active Virivar row has no skinned mesh built from surface arrays"};
    MeshNode& mesh = *worn.mesh;
    if (worn.source != model.equipment_source_key) return Error{"Active Virivar equipment source key mismatch"};
    // Freedom is read from the raw heights of the vertices, so a mesh with a shift, turn or scale
    // of its own would be measured at the wrong places.
    if (!is_place(mesh.space)) return Error{"Active Virivar source mesh frame is not canonical"};
    const std::string name = mesh.marks.value("dor119SourceName", mesh.name);
    const auto bound = model.mesh_names_by_kind.find(kind);
    // Names bound to the model for this kind replace the row's own list. An empty list lets any
    // name through.
    const std::vector<std::string>& names = bound == model.mesh_names_by_kind.end() ? worn.mesh_names : bound->second;
    if (!names.empty() && std::find(names.begin(), names.end(), name) == names.end())
        return Error{"Active Virivar source mesh name is not model-bound: " + name};

    // Keeps the mesh's present geometry and materials for dispose to put back.
    Garment garment{.mesh = mesh, .geometry = mesh.geometry, .materials = mesh.materials, .kind = kind};
    // A copy, so that others who share the geometry don't get the added channel.
    std::vector<Surface> surfaces = mesh.geometry->surfaces();
    for (std::size_t i = 0; i < surfaces.size(); ++i) {
        Surface& surface = surfaces[i];
        if (surface.normals.empty() || surface.bones.empty())
            return Error{"Active Virivar requires four source skin influences"};
        // The channel must be empty because two numbers per vertex are about to go into it. A mesh
        // listed twice stops here too, as its first install has filled it.
        if (!surface.free.empty()) return Error{"Active Virivar source UV2 is occupied"};
        for (std::size_t v = 0; v < surface.positions.size(); ++v) {
            const Vec3 at = surface.positions[v], normal = surface.normals[v];
            // The first number scales swing and push; the second widens the capsules for vertices
            // whose normal points away from the vertical axis. At x 0.2 and z 0, a normal along +x
            // gives 0.2 and gets the outward layer, while one along -x gives -0.2 and gets 0.
            // Inner and outer side are thus pushed to different distances and don't fall into one
            // another.
            surface.free.emplace_back(freedom(kind, name, at.y),
                                      normal.x * at.x + normal.z * at.z > 0 ? data_.outward_layer : 0);
        }
        const MaterialRef source = style::source_material(mesh, int(i));
        const auto* look = dynamic_cast<const StandardMaterial*>(source.get());
        if (!look) return Error{"Active Virivar source material is unsupported"};
        auto shown = std::make_shared<ShaderMaterial>();
        static const auto text = std::make_shared<const std::string>(garment_text);
        const Vec3 albedo = linear(look->albedo);
        shown->shader = text;
        // Albedo is made linear here, vertex colours in the shader. Contact is switched on for the
        // coat alone; other kinds just swing.
        shown->values = {
            {"garment_source_albedo", engine::Vec4f{float(albedo.x), float(albedo.y), float(albedo.z), look->albedo.a}},
            {"garment_source_roughness", float(look->roughness)},
            {"garment_source_metallic", float(look->metallic)},
            {"garment_source_specular", float(look->specular)},
            {"garment_use_vertex_color", int(!surface.colors.empty())},
            {"use_contact", int(kind == "verdant_coat")}};
        garment.shown.push_back(std::move(shown));
    }
    const auto profile = motion_.garment(data_.profiles.find(kind)->second, units_);
    if (!profile) return Error{profile.error()};
    garment.profile = *profile;
    // The mesh is changed after the last check, so a refused one keeps what it had. The entry in
    // garments_ is what lets dispose restore it later.
    mesh.geometry = std::make_shared<Geometry>(std::move(surfaces));
    mesh.materials = {nullptr, {garment.shown.begin(), garment.shown.end()}};
    garments_.push_back(std::move(garment));
    return {};
}

// The shader multiplies both swing and push by this, so a vertex with 0 stays where the skeleton
// puts it, as do coat parts that are neither body nor sleeve. The push is at full strength from
// 0.25 on; 0.1 gives 40 percent of it.
double GarmentSway::freedom(const std::string& kind, const std::string& mesh_name, double y) const {
    if (kind == "verdant_top") return data_.top.at(y);
    if (kind == "verdant_trousers") return data_.trousers;
    if (kind != "verdant_coat") return 0;
    if (mesh_name.find("coat_body") != std::string::npos) return data_.coat_body.at(y);
    return mesh_name.find("sleeve") != std::string::npos ? data_.sleeve.at(y) : 0;
}

// Goes through the whole batch before anything is stepped, including samples that update will
// skip. An empty batch passes.
Result<void> GarmentSway::check(const std::vector<Sample>& samples) const {
    if (!actor_ || !skeleton_ || garments_.empty()) return Error{"Active Virivar adapter is not prepared"};
    for (const Sample& sample : samples)
        if (!std::isfinite(sample.dt) || sample.dt <= 0 || !is_finite(sample.velocity) ||
            !is_finite(sample.acceleration) || !std::isfinite(sample.rotation))
            return Error{"Invalid committed motion sample"};
    return {};
}

Result<void> GarmentSway::update(const std::vector<Sample>& samples, const Basis& actor_basis, int most_samples) {
    if (const auto sound = check(samples); !sound) return failed(sound.error());
    if (most_samples < 1) return failed("Invalid cosmetic sample budget");
    // Keeps the latest samples: of 5 with a budget of 2, first is 3, and the older three are
    // skipped without moving time_ on. With no samples the loop doesn't run, so turned isn't
    // called on an empty list.
    const std::size_t first = samples.size() - std::min(samples.size(), std::size_t(most_samples));
    for (std::size_t i = first; i < samples.size(); ++i)
        if (const auto stepped = step(samples[i], turned(samples, i, actor_basis), data_.gravity); !stepped)
            return failed(stepped.error());
    driver_samples_ += int(samples.size() - first);
    return refresh_contacts();
}

// Unlike update, this skips no sample, refreshes the contacts after each step and leaves
// driver_samples_ alone.
Result<void> GarmentSway::update_committed(const std::vector<Sample>& samples, const Basis& actor_basis) {
    if (const auto sound = check(samples); !sound) return failed(sound.error());
    for (std::size_t i = 0; i < samples.size(); ++i) {
        if (const auto stepped = step(samples[i], turned(samples, i, actor_basis), {0, -18, 0}); !stepped)
            return failed(stepped.error());
        // Passed on as it is, since refresh_contacts has already gone through failed.
        if (auto seen = refresh_contacts(); !seen) return seen;
    }
    return {};
}

Result<void> GarmentSway::step(const Sample& sample, const Basis& sample_frame, Vec3 gravity) {
    // Cloth moves in the actor's frame, so acceleration and gravity are both taken into it; for a
    // leaning actor gravity gets a sideways part.
    const Basis inside = sample_frame.inverse();
    // Called once per sample and not per garment, because it moves time_ on: otherwise the gait
    // would run faster the more clothes are worn.
    const Vec3 acceleration = driven(sample.dt, sample.velocity.length(), inside * sample.acceleration);
    for (Garment& garment : garments_)
        if (const auto taken =
                motion_.step_garment(garment.state, sample.dt, acceleration, garment.profile, inside * gravity);
            !taken)
            return Error{taken.error()};
    return {};
}

// Steps shake cloth to the sides and, twice as often, forward and back.
Vec3 GarmentSway::driven(double dt, double speed, Vec3 acceleration) {
    const Data::Driver& driver = data_.driver;
    time_ += dt;
    // At speed 2 with a gait speed of 4 the shake has half its strength, and from 4 on it grows no
    // further. A speed of exactly run_speed still counts as walking.
    const double gait = std::min(1.0, speed / driver.gait_speed);
    const double frequency = speed > driver.run_speed ? driver.run_frequency : driver.walk_frequency;
    return {acceleration.x + std::sin(time_ * frequency) * driver.lateral_gain * gait, 0,
            acceleration.z + std::cos(time_ * frequency * driver.forward_frequency) * driver.forward_gain * gait};
}

Result<void> GarmentSway::refresh_contacts() {
    // The counter goes up per garment, so two garments add two for each refresh.
    for (Garment& garment : garments_) {
        if (const auto written = write_contacts(garment); !written) return failed(written.error());
        ++contact_refreshes_;
    }
    return {};
}

Result<void> GarmentSway::write_contacts(Garment& garment) {
    if (!actor_ || !skeleton_ || !garment.mesh) return Error{"Active Virivar contact sample incomplete"};
    const Basis world = actor_->global().basis;
    const Space mesh_frame = frame(*garment.mesh, *actor_), skeleton_frame = frame(*skeleton_, *actor_);
    // The shader's capsules are round, with plain lengths for radii, so a stretched or mirrored
    // frame can't be expressed and is an error.
    const std::optional<double> mesh_scale = uniform_scale(world * mesh_frame.basis);
    if (!mesh_scale) return Error{"Active Virivar contacts require positive uniform scale"};
    const Space to_mesh = mesh_frame.inverse();
    std::vector<float> ends;  // lists of three numbers go to shaders as one row
    std::vector<std::array<float, 2>> radii;
    for (std::size_t i = 0; i < capsules_.size(); ++i) {
        const Space a = skeleton_frame * skeleton_->bone_space(bones_[i].a),
                    b = skeleton_frame * skeleton_->bone_space(bones_[i].b);
        // One factor serves both radii of a capsule, so its two bones have to agree in scale to
        // within a thousandth.
        const auto scale_a = uniform_scale(world * a.basis), scale_b = uniform_scale(world * b.basis);
        if (!scale_a || !scale_b || std::abs(*scale_a - *scale_b) > 0.001 * *scale_a)
            return Error{"Active Virivar contact bone scales differ"};
        // The shader reads end a at 2 * i and end b at 2 * i + 1, so the order is fixed. Both go
        // from their bone through the actor's frame into the mesh's.
        for (const Vec3 end : {to_mesh * (a * capsules_[i].a_local), to_mesh * (b * capsules_[i].b_local)}) {
            if (!std::isfinite(end.length())) return Error{"Active Virivar contact pose is nonfinite"};
            for (const double part : {end.x, end.y, end.z}) ends.push_back(float(part));
        }
        // The actor's scale is in both and cancels out. With actor 1.5, bone 2 and mesh 1 it is 3
        // / 1.5 = 2, so a radius of 0.05 becomes 0.1 in the mesh's units.
        const double grown = *scale_a / *mesh_scale;
        radii.push_back({float(capsules_[i].radii[0] * grown), float(capsules_[i].radii[1] * grown)});
    }
    // The second number moves the cloth along z in the shader, not along y.
    const engine::Vec2 offset = MaterialMotion::garment_offset(garment.state, garment.profile);
    for (const auto& shown : garment.shown) {
        shown->values["garment_offset"] = std::array{float(offset.x), float(offset.y)};
        shown->values["verdantCapsules"] = ends;
        shown->values["verdantRadii"] = radii;
    }
    return {};
}

// Brings the cloth to rest but keeps the binding. The offset is cleared in the shader values too,
// so the old swing doesn't show until the next refresh; the capsules stay as last written.
void GarmentSway::reset() {
    time_ = 0;
    for (Garment& garment : garments_) {
        garment.state = {};
        for (const auto& shown : garment.shown) shown->values["garment_offset"] = std::array{0.f, 0.f};
    }
}

// Meshes that are gone are passed over. The originals have to be put back before garments_ is
// cleared, as they are kept nowhere else here. With nothing bound it does no harm, and the two
// counters keep their values.
void GarmentSway::dispose() {
    for (const Garment& garment : garments_)
        if (garment.mesh) garment.mesh->geometry = garment.geometry, garment.mesh->materials = garment.materials;
    garments_.clear();
    capsules_.clear();
    bones_.clear();
    actor_ = {}, skeleton_ = {};
    units_ = time_ = 0;
}

std::shared_ptr<ShaderMaterial> depth_material(const ShaderMaterial& garment, double near, double far) {
    std::string text = *garment.shader;
    // Light and fog would change the colour, which carries a number here. The vertex part stays,
    // so the depth follows the cloth as it is drawn.
    text = style::replaced_once(std::move(text), "render lambert,", "render unshaded, no_fog,");
    // The text must contain this function, as the cut is made where it begins.
    text.resize(text.find("void fragment("));
    // Depth becomes a code from 1 to 65535, high byte in red and low byte in green, so 0 never
    // stands for a depth. Near gives 1, or bytes 0 and 1; halfway gives 32768, or 128 and 0; far
    // gives 255 and 255. Depths outside the range are clamped to its ends.
    text += R"(uniform float depth_min, depth_max;
void fragment(inout Surface surface) {
    float share = clamp((surface.away - depth_min) / (depth_max - depth_min), 0.0, 1.0);
    float code = floor(share * 65534.0 + 0.5) + 1.0;
    surface.albedo = linear_color(vec3(floor(code / 256.0), mod(code, 256.0), 0.0) / 255.0);
}
)";
    // Copies the values as they are now, so a later refresh of the garment doesn't reach this
    // material and it has to be made anew for a new pose.
    auto made = std::make_shared<ShaderMaterial>(garment);
    made->shader = std::make_shared<std::string>(std::move(text));
    made->values["depth_min"] = float(near);
    made->values["depth_max"] = float(far);
    return made;
}

}  // namespace models
