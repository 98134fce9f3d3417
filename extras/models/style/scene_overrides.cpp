/*
 * Bends the scene's lights and air to the current look, and hands variants what those would
 * otherwise give them: fog, one headlamp, and the state of crowds. first_seen records a node
 * before it is changed, and pass works from that record, so passes don't add up and toon restores
 * the scene. Looks hide the lights, so the lit headlamp travels as shader values. Crowds can share
 * one clock in a scene global, held by one owner and epoch at a time.
 */
#include "extras/models/style/scene_overrides.h"

namespace models::style {

using engine::Color;
using engine::Json;
using engine::Vec3;
using engine::model::AirNode;
using engine::model::LightNode;
using engine::model::Node;
using engine::model::StandardMaterial;

namespace {

constexpr Color paper = Color::rgb(0xeeeeee), dusk = Color::rgb(0x212b33);  // linear 0.86, and 0.015, 0.024, 0.036

std::array<float, 3> numbers(Vec3 v) { return {float(v.x), float(v.y), float(v.z)}; }
std::array<float, 3> numbers(const Json& from, const char* key, std::array<float, 3> otherwise) {
    // Anything but an array of three gives the defaults. A single entry that is no number keeps
    // its own default: [0.5, "x", 0.2] over ones becomes 0.5, 1, 0.2.
    const auto found = from.find(key);
    if (found == from.end() || !found->is_array() || found->size() != 3) return otherwise;
    for (std::size_t i = 0; i < 3; ++i)
        if ((*found)[i].is_number()) otherwise[i] = (*found)[i].get<float>();
    return otherwise;
}

}  // namespace

void Variant::set(const std::string& name, engine::ShaderValue value) {
    const auto found = shown_->values.find(name);
    if (found != shown_->values.end() && found->second == value) return;
    shown_->values[name] = std::move(value);
    ++writes_;
}

// While player_position is set, the next pass replaces this range with the one for the player's
// place.
bool SceneOverrides::set_fog_range(double near, double far) {
    if (near < 0 || far <= near) return false;
    fog_range_ = {near, far};
    return true;
}

SceneOverrides::Seen& SceneOverrides::first_seen(const Node& node) {
    const auto [found, is_new] = seen_.try_emplace(&node);
    Seen& seen = found->second;
    // The map goes by address, so a new node can turn up where a destroyed one was. The expired
    // token tells them apart, and the record is made anew.
    if (!is_new && !seen.alive.expired()) return seen;
    seen = {.alive = node.alive(), .visible = node.visible};
    if (const auto* air = dynamic_cast<const AirNode*>(&node)) {
        seen.background = air->background, seen.ambient = air->ambient, seen.fog = air->fog;
        seen.fog_range = air->fog_range, seen.ambient_energy = air->ambient_energy, seen.exposure = air->exposure;
    }
    return seen;
}

void SceneOverrides::pass(Mode mode) {
    mode_ = mode;
    const bool enabled = mode != Mode::toon;
    if (player_position) {
        // The outermost bound is tested first, since -12000 is below -4000 too. An x of -5000
        // gives 45 to 350; from -4000 to 4000, bounds included, it is 100 to 1350.
        const double x = player_position().x;
        fog_range_ = x < -10000  ? engine::Vec2(100, 180)
                     : x < -4000 ? engine::Vec2(45, 350)
                     : x > 4000  ? engine::Vec2(30, 310)
                                 : engine::Vec2(100, 1350);
    }
    main_.each([&](Node& node) {
        if (node.scene() != &main_) return;
        if (auto* air = dynamic_cast<AirNode*>(&node)) {
            // Has to be read before the writes below, or the look's own values would be recorded
            // as the scene's. A scene whose far end is not beyond its near end has no fog, and
            // gets none in a look.
            const Seen& seen = first_seen(node);
            source_fog_ = seen.fog_range.y > seen.fog_range.x;
            air->ambient_energy = enabled ? 0 : seen.ambient_energy;
            air->exposure = enabled ? 1 : seen.exposure;
            air->fog = mode == Mode::ink ? paper : enabled ? dusk : seen.fog;
            air->fog_range = enabled && source_fog_ ? fog_range_ : seen.fog_range;
            air->background = mode == Mode::ink ? paper : seen.background;
        } else if (dynamic_cast<LightNode*>(&node)) {
            // Headlamps are hidden here along with the other lights; sync_headlamps at the end of
            // the pass shows the active ones again.
            const Seen& seen = first_seen(node);
            node.visible = !enabled && seen.visible;
        }
    });
    sync_headlamps();
}

void SceneOverrides::sync_fog(Variant& variant, Mode mode) const {
    variant.set("source_fog", int(source_fog_));
    variant.set("source_fog_range", std::array{float(fog_range_.x), float(fog_range_.y)});
    // These are paper and dusk as linear numbers, so a change of one needs a change of the other.
    variant.set("source_fog_color",
                mode == Mode::ink ? std::array{0.86f, 0.86f, 0.86f} : std::array{0.015f, 0.024f, 0.036f});
}

// ---- Headlamps

bool SceneOverrides::register_scoped_headlamp(LightNode& light, const void* owner) {
    if (!owner) return false;
    // A light has one entry. Registering it again hands it to the new owner and puts active back
    // to its default.
    const auto known = std::find_if(headlamps_.begin(), headlamps_.end(),
                                    [&](const Headlamp& held) { return held.light.get() == &light; });
    if (known == headlamps_.end())
        headlamps_.push_back({light, owner});
    else
        *known = {light, owner};
    first_seen(light);
    sync_headlamps();
    return true;
}

bool SceneOverrides::set_scoped_headlamp(const void* owner, bool active) {
    bool matched = false;
    for (Headlamp& held : headlamps_)
        if (owner && held.owner == owner) held.active = active, matched = true;
    sync_headlamps();
    return matched;
}

bool SceneOverrides::release_scoped_headlamp(const void* owner) {
    const bool released = owner && std::erase_if(headlamps_, [&](const Headlamp& held) { return held.owner == owner; });
    sync_headlamps();
    return released;
}

void SceneOverrides::sync_headlamps() {
    std::erase_if(headlamps_, [](const Headlamp& held) { return !held.light; });
    const LightNode* lit = nullptr;
    if (mode_ != Mode::toon)
        for (const Headlamp& held : headlamps_) {
            held.light->visible = held.active;
            // The shaders get one headlamp: the first active one in order of registration. The
            // others are still made visible.
            if (held.active && !lit) lit = held.light.get();
        }
    Vec3 position, direction(0, 0, -1), color(1, 1, 1);
    double range = 0, inner = 1, outer = 1, intensity = 0;
    if (lit) {
        const engine::model::Space space = lit->global();
        position = space.origin;
        direction = engine::model::normalized(space.basis.z * -1);
        color = engine::model::linear(lit->color);
        range = lit->range;
        // A wider angle has a smaller cosine, so inner is the larger number. A cone of 0.6 with
        // softness 0.5 gives cos 0.6 = 0.83 outside and cos 0.3 = 0.96 inside. Capping the
        // softness keeps the inner angle above zero.
        outer = std::cos(lit->cone);
        inner = std::cos(lit->cone * (1 - std::clamp(lit->cone_softness, 0.0, 0.99)));
        // An energy of 7 counts as 1, and from 28 on it stays at 4.
        intensity = std::clamp(lit->energy / 7, 0.0, 4.0);
    }
    for (auto& [source, variant] : variants_) {
        variant.set("dor119_headlamp_enabled", int(lit != nullptr));
        variant.set("dor119_headlamp_position", numbers(position));
        variant.set("dor119_headlamp_direction", numbers(direction));
        variant.set("dor119_headlamp_color", numbers(color));
        variant.set("dor119_headlamp_range", float(range));
        variant.set("dor119_headlamp_inner_cos", float(inner));
        variant.set("dor119_headlamp_outer_cos", float(outer));
        variant.set("dor119_headlamp_intensity", float(intensity));
    }
}

// ---- Crowds

void SceneOverrides::sync_crowd(Variant& variant, const StandardMaterial& source) {
    const auto found = source.marks.find("dor119Crowd");
    const bool present = found != source.marks.end() && found->is_object();
    if (!present && !variant.shown()->values.contains("crowd_body")) return;  // never was one of a crowd
    const Json crowd = present ? *found : Json::object();
    const std::array<float, 3> plain = {1, 1, 1};
    variant.set("crowd_parts", int(crowd.value("hasParts", false)));
    variant.set("crowd_glow_mode", crowd.value("glowMode", 0));
    variant.set("crowd_body", numbers(crowd, "body", plain));
    variant.set("crowd_arms", numbers(crowd, "arms", plain));
    variant.set("crowd_legs", numbers(crowd, "legs", plain));
    variant.set("crowd_glow_color", numbers(crowd, "glowColor", {}));
    variant.set("crowd_phase", crowd.value("phase", 0.f));
    variant.set("crowd_power", crowd.value("power", 0.f));
    const Json time = crowd.value("time", Json(0));
    // A source follows the shared clock only while its own time is exactly the clock's value. At a
    // clock of 12.5, a source set to 12.5 shares it; one set to 13.0 or to an integer gets its own
    // crowd_time.
    variant.on_shared_clock = clock_owner_ && clock_sources_.contains(&source) && time.is_number_float() &&
                              clock_value_ && time.get<double>() == *clock_value_;
    variant.set("crowd_use_shared_clock", int(variant.on_shared_clock));
    if (!variant.on_shared_clock) variant.set("crowd_time", time.is_number() ? time.get<float>() : 0.f);
}

bool SceneOverrides::owns_clock(const Node& owner, int epoch) const {
    return clock_owner_.get() == &owner && clock_epoch_ == epoch;
}

bool SceneOverrides::set_shared_crowd_clock(Node& owner, int epoch, double value,
                                            const std::vector<engine::model::MaterialRef>& sources) {
    // The same owner can't go back to an older epoch, so a late call from an earlier run changes
    // nothing. Another owner may take over with any epoch.
    if (!std::isfinite(value) || (clock_owner_.get() == &owner && epoch < clock_epoch_)) return false;
    if (clock_driver_ && clock_driver_ != this) clock_driver_->release_clock();
    clock_driver_ = this;
    clock_owner_ = owner;
    clock_epoch_ = epoch;
    clock_sources_.clear();
    for (const auto& source : sources)
        if (dynamic_cast<const StandardMaterial*>(source.get())) clock_sources_.insert(source.get());
    upload(value);
    return true;
}

bool SceneOverrides::advance_shared_crowd_clock(const Node& owner, int epoch, double value) {
    if (!owns_clock(owner, epoch) || !std::isfinite(value)) return false;
    upload(value);
    return true;
}

bool SceneOverrides::clear_shared_crowd_clock(const Node& owner, int epoch) {
    if (!owns_clock(owner, epoch)) return false;
    release_clock();
    return true;
}

void SceneOverrides::upload(double value) {
    // After a release clock_value_ is empty, so the next value is written whatever it is.
    if (clock_value_ == value) return;
    clock_value_ = value;
    main_.globals["dor119_crowd_clock"] = float(value);
    ++clock_writes_;
}

void SceneOverrides::release_clock() {
    if (clock_driver_ == this) clock_driver_ = nullptr;
    clock_owner_ = {};
    clock_sources_.clear();
    clock_value_.reset();
    // The clock's state is cleared above, so sync_crowd now finds no shared clock and gives each
    // crowd its own time. Without this they would go on reading the global until their next sync.
    for (auto& [address, variant] : variants_)
        if (const auto source = variant.source())
            if (const auto* standard = dynamic_cast<const StandardMaterial*>(source.get()))
                sync_crowd(variant, *standard);
}

}  // namespace models::style
