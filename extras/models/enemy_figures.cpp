/*
 * Keeps a figure in the scene for each enemy that the server lists, and shows it as its EnemyClock
 * says. update builds figures on first sight, renders them and drops those no longer listed.
 * process_event takes in blows between updates: it tells the target's clock of the hit and writes
 * freezes to frozen_, which the next render hands to the clocks. The loaded Data is shared, while
 * nodes, mixer, clock and the materials that change belong to a single figure.
 */
#include "extras/models/enemy_figures.h"

#include <fmt/format.h>

#include "engine/base/utf8.h"

namespace models {

using engine::Color;
using engine::Json;
using engine::JsonReader;
using engine::Vec3;
using namespace engine::model;

namespace {

// Unshaded, blended and visible from both sides. The caller keeps the pointer and can change the
// colour later without touching the mesh.
std::shared_ptr<StandardMaterial> flat_material(std::uint32_t color, float opacity) {
    auto made = std::make_shared<StandardMaterial>();
    made->albedo = Color::rgb(color, opacity);
    made->shaded = false;
    made->transparency = StandardMaterial::Transparency::blended;
    made->hide = engine::ShaderRules::Hide::nothing;
    return made;
}

GeometryRef one(Surface surface) { return std::make_shared<Geometry>(std::vector{std::move(surface)}); }

}  // namespace

// Without the motion or the model it fails at once; the two documents are read together, and
// `done` gives the result for both.
engine::Result<EnemyFigures::Data> EnemyFigures::Data::load(const engine::Package& package) {
    Data data;
    auto motion = Motion::load(package, "enemy-motion-v10.json");
    if (!motion) return engine::Error{motion.error()};
    data.motion = std::move(*motion);
    const auto file = package.read("assets/training-enemy-v10.glb");
    if (!file) return engine::Error{file.error()};
    auto model = read_glb(*file);
    if (!model) return engine::Error{model.error()};
    data.model = std::move(*model);
    engine::Documents documents(package);
    documents.read("enemy-model-v10.json", [&](const JsonReader& read) {
        data.scale = read["scale"].number();
        return data.position_y = read["positionY"].number();
    });
    // hitstop and hitstun are counts of frames; process_event multiplies them by frame_ms to get
    // milliseconds.
    documents.read("enemy-feedback-v10.json", [&](const JsonReader& read) {
        for (const JsonReader& move : read["moves"].members())
            data.moves[move.key()] = {move["hitstop"].number(), move["hitstun"].number()};
        return data.frame_ms = read["frameMs"].number();
    });
    return documents.done(std::move(data));
}

// The fan is flat and has a radius of 1, so its node can scale it to the range of an attack.
// Corner -1 stands for the centre. Each of the 24 triangles has vertices of its own; a cone of 120
// degrees gives them 5 degrees each.
Surface fan_mesh(double start, double angle, MaterialRef material) {
    constexpr int triangles = 24;
    Surface made;
    made.material = std::move(material);
    for (int i = 0; i < triangles; ++i)
        for (const int corner : {-1, i + 1, i}) {
            const double at = start + angle * corner / triangles;
            made.triangles.push_back(std::uint32_t(made.positions.size()));
            made.positions.push_back(corner < 0 ? Vec3() : Vec3(std::cos(at), 0, -std::sin(at)));
            made.normals.emplace_back(0, 1, 0);
        }
    return made;
}

EnemyFigures::Figure& EnemyFigures::ensure(const std::string& id) {
    // An enemy already known keeps its nodes, its clock and its place in the fades.
    if (const auto found = figures_.find(id); found != figures_.end()) return found->second;
    Figure& figure = figures_.emplace(id, data_).first->second;
    std::string name = "CombatEnemy_" + id;
    std::replace(name.begin(), name.end(), ':', '_');
    Node& root = scene_.add<Node>(name);
    figure.root = &root;

    Model model = data_.model;
    for (Surface& surface : model.surfaces) {
        // Copying the model copies only pointers to its materials. Each figure therefore gets new
        // ones, or the changes below would reach the shared Data. The cast throws if a surface has
        // another kind of material.
        auto look = std::make_shared<StandardMaterial>(dynamic_cast<const StandardMaterial&>(*surface.material));
        look->albedo = Color::rgb(0x6ea4bc);
        look->steps = true;
        look->metallic = look->specular = 0;
        look->emits = true, look->emission = Color::rgb(0x193c6c), look->emission_energy = 0.28;
        surface.material = look;
    }
    root.adopt(to_node(std::move(model), "model"));
    // The node adopted last is the model itself.
    Node& body = *root.children().back();
    body.space = {Basis({}, {data_.scale, data_.scale, data_.scale}), {0, data_.position_y, 0}};
    // The mixer gets the same scale as the body, so that its steps fit the size shown. Without a
    // skeleton directly under the model there is no mixer, and render allows for that.
    for (const auto& child : body.children())
        if (auto* skeleton = dynamic_cast<Skeleton*>(child.get()))
            figure.mixer = std::make_unique<ClipMixer>(*skeleton, data_.motion, data_.scale);

    auto stone = std::make_shared<StandardMaterial>();
    stone->albedo = Color::rgb(0x172837), stone->metallic = 0.78, stone->roughness = 0.34;
    root.add<MeshNode>("Pedestal", one(cylinder(0.46, 0.52, 0.12, 8, stone))).space.origin = {0, -0.06, 0};
    auto& focus = root.add<MeshNode>("FocusMarker", one(ring(0.61, 0.018, 20, 5, flat_material(0xffc969, 0.9f))));
    focus.space.origin = {0, 0.025, 0};
    figure.focus = &focus;
    figure.accent = flat_material(0x58d4e5, 0.78f);
    root.add<MeshNode>("EnemyAccent", one(ring(0.4, 0.022, 16, 5, figure.accent))).space.origin = {0, 0.015, 0};
    // It starts out fully transparent. It neither heeds nor writes depth, so the ground just
    // beneath can't cut into the fan.
    figure.warning = flat_material(0xf2a35b, 0);
    figure.warning->heeds_depth = false;
    figure.warning->depth = StandardMaterial::Depth::never;
    figure.telegraph = &scene_.add<MeshNode>(name + "_AttackTelegraph");  // it doesn't lean with the figure
    figure.telegraph->visible = false;
    return figure;
}

// The id has to be known. The telegraph hangs in the scene beside the root, not under it, so both
// nodes must be taken out before the entry with their pointers goes.
void EnemyFigures::drop(const std::string& id) {
    const auto found = figures_.find(id);
    scene_.take(*found->second.telegraph);
    scene_.take(*found->second.root);
    figures_.erase(found);
}

void EnemyFigures::update(const std::vector<Json>& enemies, double now, std::string_view focus_id) {
    std::set<std::string, std::less<>> kept;
    for (const Json& enemy : enemies) {
        const std::string id = engine::text_or(enemy, "id");
        kept.insert(id);
        render(ensure(id), enemy, now, id == focus_id);
    }
    // Ids are gathered first because drop erases from figures_, which would break the loop over
    // it.
    std::vector<std::string> gone;
    for (const auto& [id, figure] : figures_)
        if (!kept.contains(id)) gone.push_back(id);
    for (const std::string& id : gone) drop(id);
    // Freezes that have run out go last, after each listed figure has seen its own.
    std::erase_if(frozen_, [now](const auto& entry) { return entry.second.until <= now; });
}

void EnemyFigures::render(Figure& figure, const Json& enemy, double now, bool focused) {
    // The clock's freeze is written anew for each render, so one that has been removed from
    // frozen_ ends here too.
    const auto record = frozen_.find(engine::text_or(enemy, "id"));
    figure.clock.frozen = record == frozen_.end() ? EnemyClock::Freeze() : record->second;
    const EnemyClock::Shown shown = figure.clock.step(enemy, now);
    figure.root->visible = shown.visible;
    const Vec3 turn = shown.rotation;
    figure.root->space = {Basis(Quaternion::around({1, 0, 0}, turn.x)) * Basis(Quaternion::around({0, 1, 0}, turn.y)) *
                              Basis(Quaternion::around({0, 0, 1}, turn.z)),
                          shown.position};
    // In a freeze the mixer isn't called at all, and the bones keep their last pose.
    if (!shown.freeze && figure.mixer) figure.mixer->frame(shown.clip, shown.delta, shown.time, shown.restart);
    figure.focus->visible = focused;
    const bool broken = now < number(enemy, "brokenUntil", 0);
    figure.accent->albedo = broken ? Color::rgb(0xffcf63, 0.98f) : Color::rgb(0x58d4e5, 0.68f);

    const auto action = enemy.find("action");
    const std::string label = action != enemy.end() && action->is_object() ? engine::text_or(*action, "label") : "";
    // The first that applies is shown: the action's label, the broken posture, the focus, then the
    // kind. A focused enemy in the middle of a labelled attack shows the attack.
    figure.label = {engine::text_or(enemy, "name", "Training enemy"),
                    !label.empty()                             ? label
                    : broken                                   ? "POSTURE BROKEN"
                    : focused                                  ? "FOCUS"
                    : engine::text_or(enemy, "kind") == "echo" ? "ECHO"
                                                               : "WARDEN",
                    shown.position + Vec3(0, 2.25, 0)};

    const EnemyClock::Telegraph& warning = shown.telegraph;
    figure.telegraph->visible = warning.visible;
    if (!warning.visible) return;
    const std::pair fan(warning.theta_start, warning.theta_length);
    // Only a change of angles needs a new mesh; range, place and colour are set on the node and
    // its material.
    if (figure.fan != fan) {
        figure.fan = fan;
        figure.telegraph->geometry = one(fan_mesh(fan.first, fan.second, figure.warning));
    }
    // The warning lies where the server has the enemy, even while the figure is held elsewhere,
    // and a little above the ground.
    const Vec3 place(number(enemy, "x", 0), number(enemy, "y", 0) + 0.035, number(enemy, "z", 0));
    figure.telegraph->space = {Basis({}, Vec3(1, 1, 1) * warning.radius), place};
    figure.warning->albedo = Color::rgb(warning.color, float(warning.opacity));
}

// An event may be passed in again and again, but its id counts once until reset; without an id it
// is ignored. A blow whose move isn't in the loaded table changes nothing.
void EnemyFigures::process_event(const Json& event, double now) {
    const std::string id = engine::text_or(event, "id");
    if (id.empty() || !handled_.insert(id).second) return;
    const std::string kind = engine::text_or(event, "kind");
    const bool broke = engine::bool_or(event, "poiseBreak", false);
    if (kind != "hit" && kind != "damage" && kind != "break" && !broke) return;
    std::string key = engine::text_or(event, "variantId");
    if (key.empty()) key = engine::text_or(event, "skill", "light");
    const auto move = data_.moves.find(key);
    if (move == data_.moves.end()) return;

    const double at = number(event, "at", now);
    // The pause lasts 2 to 24 frames. With frames of 16 ms, a hitstop of 5 and a blow at 1000, it
    // ends at 1080.
    const double until = at + std::clamp(move->second.hitstop, 2.0, 24.0) * data_.frame_ms;
    const std::string target = engine::text_or(event, "targetId");
    std::optional<Vec3> held;
    if (const auto found = figures_.find(target); found != figures_.end()) {
        EnemyClock& clock = found->second.clock;
        // The stagger ends 650 ms after a break, otherwise after the hitstun but not before 180
        // ms: 10 frames of 16 ms would be 160, so 180 is used.
        clock.hit = {at, until, broke ? at + 650 : at + std::max(180.0, move->second.hitstun * data_.frame_ms)};
        // The target is held where it was last shown, not where the server has moved it since.
        held = clock.position();
    }
    freeze_enemy(target, until, held);
    // A pulse strikes from afar: nobody feels it in the arm.
    bool pulse = engine::lower_case(engine::text_or(event, "abilityId")) == "pulse";
    for (const char* name : {"variantId", "skill", "moveId"})
        pulse = pulse || engine::text_or(event, name).starts_with("pulse-");
    // The one who strikes is stopped for the same time but gets no place to hold.
    if (!pulse) freeze_enemy(engine::text_or(event, "actorId"), until);
}

// Overlapping freezes join: the later end wins, and a place already held stays unless a new one is
// given.
void EnemyFigures::freeze_enemy(const std::string& id, double until, std::optional<Vec3> held) {
    if (id.empty()) return;
    EnemyClock::Freeze& record = frozen_[id];
    record.until = std::max(record.until, until);
    if (held) record.pose = held;
}

// drop gets a copy of the id, since it erases the entry that the id lives in. Events seen before
// will count again afterwards.
void EnemyFigures::reset() {
    while (!figures_.empty()) drop(std::string(figures_.begin()->first));
    frozen_.clear();
    handled_.clear();
}

// Labels are those of the last render; hidden figures have none.
std::vector<EnemyFigures::Label> EnemyFigures::labels() const {
    std::vector<Label> labels;
    for (const auto& [id, figure] : figures_)
        if (figure.root->visible) labels.push_back(figure.label);
    return labels;
}

// Null for an unknown id. The node is gone once its enemy is dropped, so the pointer shouldn't be
// kept across updates.
Node* EnemyFigures::find(std::string_view id) const {
    const auto found = figures_.find(id);
    return found == figures_.end() ? nullptr : found->second.root;
}

}  // namespace models
