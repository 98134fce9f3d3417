#include "local_world/rules/portals.h"

#include <numbers>

namespace local_world {

using engine::JsonReader;

namespace {

constexpr float away_from_viewer = std::numbers::pi_v<float>;

struct Arrival {
    const char* door;
    Place place;
    float looks = 0;
};
const Arrival arrivals[] = {{"tamrikEntry", {-21000, 0, 38}, away_from_viewer},
                            {"tamrikExit", {-20000, 0, -25.5f}},
                            {"clubEntry", {-646.75f, 0, -367}, away_from_viewer},
                            {"clubExit", {-20028, 0, 12}, away_from_viewer}};

constexpr const char* elevator = "android-tamrik-elevator-v1:";  // and the floor it goes to
constexpr engine::Rect elevator_ground{-21010, -27, 8, 8};
constexpr Place out_of_elevator{-21006, 0, -22};

}  // namespace

engine::Result<Portals::Data> Portals::Data::load(const engine::Package& package) {
    engine::Documents documents(package);
    Data data;
    documents.read("ports/city-entrances-v1/policy-v1.json", [&](const JsonReader& json) {
        for (const Arrival& arrival : arrivals) {
            const JsonReader door = json["doors"][arrival.door];
            data.portals.push_back(
                {door["portalId"].text(), door["zoneWorld"].rect(), {0}, arrival.place, arrival.looks});
        }
    });
    documents.read("ports/exterior-facade-v1/exterior-runtime-v1.json", [&](const JsonReader& json) {
        std::vector<float> floors;
        for (const JsonReader& floor : json["floors"].items())
            floors.push_back(static_cast<float>(floor["height"].number()));
        for (const JsonReader& floor : json["floors"].items()) {
            Place to = out_of_elevator;
            to.y = static_cast<float>(floor["height"].number());
            data.portals.push_back({elevator + floor["id"].text(), elevator_ground, floors, to});
        }
    });
    return documents.done(std::move(data));
}

bool Portals::Portal::is_near(const Place& place) const {
    constexpr float slack = 1, jump = 1.5f;  // metres that someone on the move is ahead of the world
    return ground.grown(slack).contains({place.x, place.z}) &&
           std::ranges::any_of(floors, [&](float floor) { return std::abs(place.y - floor) < jump; });
}

Portals::Portals(World& world, Fighters& fighters, const Data& data) : fighters_(fighters), data_(data) {
    world.on_call("enter_portal", [this](Visitor& visitor, std::string id) -> Result<void> {
        if (const auto other = others_.find(id); other != others_.end()) return other->second(visitor);
        const auto portal = std::ranges::find(data_.portals, id, &Portal::id);
        if (portal == data_.portals.end()) return Error{"This door leads nowhere yet"};
        return enter(visitor.actor, *portal);
    });
}

Result<void> Portals::enter(const std::string& actor, const Portal& portal) {
    Fighter& fighter = *fighters_.find(actor);
    if (!portal.is_near(fighters_.place_of(fighter))) return Error{"Come closer"};
    if (const auto allowed = fighters_.may_go_in(fighter); !allowed) return allowed;
    fighters_.move(fighter, portal.to, portal.looks);
    return {};
}

}  // namespace local_world
