#include "game/places/sluice_plan.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>

namespace game {

using engine::JsonReader;

namespace {

constexpr char policy_file[] = "ports/slime-dungeon-v1/policy-v2.json";
constexpr std::string_view of_the_sluice = ":sluice:";

// Of an id like "run:mire:107:sluice:2:3:0", counted from 0; empty when it has fewer.
std::string_view field(std::string_view id, int number) {
    for (; number > 0; --number) {
        const std::size_t colon = id.find(':');
        if (colon == std::string_view::npos) return {};
        id.remove_prefix(colon + 1);
    }
    return id.substr(0, id.find(':'));
}

}  // namespace

engine::Result<SluicePlan> SluicePlan::load(const engine::Package& package) {
    return engine::read_document(package, policy_file, [](const JsonReader& json) {
        const JsonReader places = json["instances"], boss = json["boss"], entry = json["entry"];
        SluicePlan read{.name = json["name"].text(),
                        .first_x = places["originX"].number(),
                        .spacing = places["spacing"].number(),
                        .width = places["width"].number(),
                        .depth = places["depth"].number(),
                        .middle_z = places["originZ"].number(),
                        .spawn_z = places["spawnZ"].number(),
                        .slots = static_cast<int>(places["slots"].integer()),
                        .foreman = {.name = boss["name"].text(),
                                    .health = boss["health"].number(),
                                    .scale = boss["scale"].number(),
                                    .z = boss["z"].number(),
                                    .body_radius = boss["bodyRadius"].number(),
                                    .shockwave_radius = boss["shockwaveRadius"].number()},
                        .health_per_extra_player = json["players"]["healthPerExtraPlayer"].number(),
                        .entry = {.place = {entry["x"].number(), entry["z"].number()},
                                  .radius = entry["radius"].number(),
                                  .portal = entry["portalId"].text()},
                        .exit_portal = json["exitPortalId"].text()};
        for (const JsonReader& pack : json["packs"].items())
            read.packs.push_back({pack["name"].text(), pack["gateZ"].number()});
        if (read.packs.size() != pack_count) json["packs"].refuse("has to hold three");
        if (!(read.spacing > 0)) places["spacing"].refuse("has to be above 0");
        for (const JsonReader& thing : json["props"].items())
            read.things.push_back({.id = thing["id"].text(),
                                   .asset = thing["asset"].text(),
                                   .place = {thing["x"].number(), thing["z"].number()},
                                   .half_width = thing["halfWidth"].number(),
                                   .half_length = thing["halfLength"].number(),
                                   .height = thing["height"].number()});
        return read;
    });
}

int SluicePlan::slot_at(double x) const {
    const double nearest = std::round((first_x - x) / spacing);
    if (!(nearest >= 0 && nearest < slots)) return -1;
    const int slot = static_cast<int>(nearest);
    return std::abs(x - origin(slot)) <= width / 2 ? slot : -1;
}

Place SluicePlan::place(int slot) const {
    const double x = origin(slot);
    return {.id = fmt::format("{}:{}", id, slot),
            .title = name,
            .origin = {x, 0},
            .bounds = {x - width / 2, middle_z - depth / 2, width, depth}};
}

std::vector<Hull> SluicePlan::gates(std::size_t stage, double x) const {
    std::vector<Hull> gates;
    for (std::size_t i = stage; i < packs.size(); ++i)
        gates.push_back({.id = fmt::format("sluice-seal-{}", i),
                         .x = x,
                         .z = packs[i].gate_z,
                         .half_width = 14,
                         .half_length = 0.25,
                         .top = 8});
    return gates;
}

std::vector<Hull> SluicePlan::props(double x) const {
    std::vector<Hull> props;
    for (const Thing& thing : things)
        props.push_back({.id = thing.id,
                         .x = x + thing.place.x,
                         .z = thing.place.y,
                         .half_width = thing.half_width,
                         .half_length = thing.half_length,
                         .corner = thing.half_width == thing.half_length ? thing.half_width : 0,  // one slides past it
                         .top = thing.height,
                         .support = true});
    return props;
}

bool SluicePlan::boss(std::string_view mob) {
    return mob.find(of_the_sluice) != std::string_view::npos && field(mob, 6) == "3";
}

double SluicePlan::maximum(std::string_view mob, double base_health) const {
    if (mob.find(of_the_sluice) == std::string_view::npos) return base_health;
    const std::string_view party = field(mob, 5);
    int size = 0;
    std::from_chars(party.data(), party.data() + party.size(), size);
    return std::round((boss(mob) ? foreman.health : base_health) * (1 + (size - 1) * health_per_extra_player));
}

}  // namespace game
