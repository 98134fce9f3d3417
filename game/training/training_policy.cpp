/*
 * Turns one JSON document into the measures of the room, the rules that Practice goes by, and the
 * keys of its deeds. Places on the ground pass through one conversion, so that start, dummy and
 * bounds agree in scale. The keys come last, since they are added to the finished policy.
 */
#include "game/training/training_policy.h"

#include "game/controls/key_bindings.h"

namespace game {
namespace {

constexpr char policy_file[] = "ports/sprite-gearing-v1/training-policy-v11.json";
// What the document calls the deeds. The order here becomes that of policy.keys, and so of the
// buttons in TrainingHud.
constexpr std::pair<const char*, Practice::Deed> deeds[] = {{"idle", Practice::Deed::rest},
                                                            {"combat", Practice::Deed::guard},
                                                            {"strike", Practice::Deed::strike},
                                                            {"pulse", Practice::Deed::pulse},
                                                            {"bankai", Practice::Deed::burst}};

}  // namespace

engine::Result<TrainingPolicy> TrainingPolicy::load(const engine::Package& package) {
    return engine::read_document(package, policy_file, [](const engine::JsonReader& json) {
        const engine::JsonReader room = json["room"], burst = json["bankai"];
        const auto ground = [&](const char* x, const char* depth) {
            // Depth is rescaled by depth_share, while x stays as it is written.
            return engine::Vec2{room[x].number(), room[depth].number() / depth_share};
        };
        const engine::Vec2 low = ground("minX", "depthMin"), high = ground("maxX", "depthMax");
        TrainingPolicy policy{
            .start = ground("actorStartX", "actorStartDepth"),
            .dummy = ground("dummyX", "dummyDepth"),
            .bounds = engine::Rect{low.x, low.y, high.x - low.x, high.y - low.y}.grown(Place::usual_edge),
            .pixels_per_meter = room["pixelsPerMeter"].number(),
            .hover_height = json["flight"]["hoverHeightMeters"].number(),
            .petals = static_cast<int>(burst["maxPetals"].integer()),
            .practice = {.combo_ms = json["comboWindowMs"].number(),
                         .pulse_cooldown_ms = json["actions"]["pulse"]["cooldownMs"].number(),
                         .transform_ms = burst["transformMs"].number(),
                         .burst_damage = burst["damageMultiplier"].number(),
                         .attack_depth = room["attackDepthMeters"].number()}};
        for (const auto& [name, deed] : deeds) {
            // The reference holds until the next emplace_back, which comes after its last use.
            Keys& keys = policy.keys.emplace_back(Keys{deed, {}});
            for (const std::string& key : json["keys"][name].texts()) keys.keys.push_back(KeyBindings::key_named(key));
            // A deed may have several keys but has to have at least one.
            if (keys.keys.empty()) json["keys"][name].refuse("is empty");
        }
        return policy;
    });
}

}  // namespace game
