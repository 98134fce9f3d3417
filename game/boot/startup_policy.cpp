#include "game/boot/startup_policy.h"

#include "engine/base/digest.h"

namespace game {

engine::Result<int> most_frames_per_second(const engine::Package& package) {
    return engine::read_document(package, "ports/startup-login-v1/policy-v85.json", [](const engine::JsonReader& json) {
        const engine::JsonReader most = json["fpsCap"];
        if (most.integer() < 1) most.refuse("lets nothing move");
        return int(most.integer());
    });
}

engine::Result<StartupPolicy> StartupPolicy::load(const engine::Package& package, const std::string& file) {
    return engine::read_document(package, file, [](const engine::JsonReader& json) {
        return StartupPolicy{
            .intro_seconds = json["introSeconds"].number(),
            .transition_seconds = json["transitionSeconds"].number(),
            .max_frame_delta = json["maxFrameDeltaSeconds"].number(),
            .entry_policy = json["entryPolicy"].text(),
            .game_scene = json["gameScene"].text(),
        };
    });
}

StartupPolicy::RouteFault StartupPolicy::check_route(const engine::Package& package) const {
    const auto json = package.read_json(entry_policy);
    if (!json) return RouteFault::manifest;
    const engine::JsonReader read(*json, entry_policy);
    const std::string path = read["routes"]["path"].text(), pin = read["routes"]["sha256"].text(),
                      key = read["defaultSceneKey"].text();
    const auto table = package.read(path);
    if (!read.done() || !table || engine::sha256_hex(*table) != pin) return RouteFault::manifest;

    const auto routes = package.read_json(path);
    const engine::Json* route = routes ? engine::find(*routes, key) : nullptr;
    const std::string* scene = route ? engine::as_text(*route) : nullptr;
    return scene && *scene == game_scene ? RouteFault::none : RouteFault::route;
}

}  // namespace game
