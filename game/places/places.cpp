#include "game/places/places.h"

#include <algorithm>

#include "game/places/club_solids.h"
#include "game/places/tower_solids.h"

namespace game {

using engine::JsonReader;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr char own_file[] = "places.json", outside_file[] = "ports/exterior-facade-v1/exterior-runtime-v1.json",
               club_file[] = "ports/pixel-club-v1/policy-v4.json",
               doors_file[] = "ports/city-entrances-v1/policy-v1.json";
constexpr std::string_view meadow = "android-start-room-v1", tower = "android-tamrik-interior-v1";

constexpr double tower_begins = -20500;  // x in the world; all that lies west of it is inside
constexpr double below_floor = 0.25;     // metres at which one counts as standing on it

// What is special about a place.
Place described(Place place, const JsonReader& json, std::shared_ptr<const Solids> solids) {
    place.solids = std::move(solids);
    place.air = json["air"].text();
    place.way_back = json["wayBack"].text();
    place.music = {json["playlist"].text(), json["gainDb"].number()};
    place.built = json.has("built") && json["built"].boolean();
    if (json.has("edge")) place.edge = json["edge"].number();
    if (json.has("tables")) place.map_id = json["tables"].text();
    if (json.has("map")) place.map = PlaceMap::read(json["map"]);
    if (json.has("marks"))
        for (const JsonReader& mark : json["marks"].items())
            place.marks.push_back({mark["kind"].text(), mark["place"].vec2()});
    if (json.has("bare"))
        for (const JsonReader& ground : json["bare"].items()) place.bare.push_back(ground.rect());
    if (json.has("light")) {
        const Vec3 light = json["light"].vec3();
        place.light = {static_cast<float>(light.x), static_cast<float>(light.y), static_cast<float>(light.z)};
    }
    return place;
}

Place read_area(std::string id, const JsonReader& area) {
    const Vec2 size{area["width"].number(), area["depth"].number()},
        middle{area["origin"]["x"].number(), area["origin"]["z"].number()};
    return {.id = std::move(id),
            .title = area["name"].text(),
            .origin = middle,
            .bounds = {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}};
}

}  // namespace

engine::Result<Places> Places::load(const engine::Package& package) {
    engine::Documents documents(package);
    Places places;
    places.meadow_ = std::make_shared<MeadowSolids>(documents.load<MeadowSolids>());
    places.sluice_ = documents.load<SluicePlan>();
    documents.read(own_file, [&](const JsonReader& own) {
        const JsonReader about = own["places"], lift = own["lift"];
        const auto add = [&](Place place, const JsonReader& json, std::shared_ptr<const Solids> solids) {
            places.places_.push_back(described(std::move(place), json, std::move(solids)));
        };
        places.lift_ = {.zone = lift["zone"].rect(), .exit = lift["exit"].vec2()};
        documents.read(outside_file, [&](const JsonReader& json) {
            const auto area = [&](std::string_view id) {
                Place place = read_area(std::string(id), json["areas"][id]);
                const Vec3 origin = json["visualOrigins"][id].vec3();
                place.origin = {origin.x, origin.z};
                return place;
            };
            add(area(meadow), about[meadow], places.meadow_);
            const auto solids = std::make_shared<TowerSolids>(documents.load<TowerSolids>());
            Place inside = area(tower);
            for (const JsonReader& floor : json["floors"].items()) {
                inside.floor = places.lift_.floors.emplace_back(Floor::read(floor));
                add(inside, about[tower], solids);
            }
            if (places.lift_.floors.empty()) json["floors"].refuse("are none");
        });
        documents.read(club_file, [&](const JsonReader& json) {
            const JsonReader area = json["area"];
            const Place club = read_area(area["id"].text(), area);
            add(club, about[club.id], std::make_shared<ClubSolids>(documents.load<ClubSolids>()));
        });
        const auto level =
            std::make_shared<MeadowSolids>(places.meadow_->rules(), HullIndex({}, places.meadow_->hulls().cell_size()));
        for (const JsonReader& row : about.members())
            if (row.has("area")) add(read_area(row.key(), row["area"]), row, level);  // it ends at its bounds
        for (int slot = 0; slot < places.sluice_.slots; ++slot)
            add(places.sluice_.place(slot), about[SluicePlan::id], {});
        documents.read(doors_file, [&](const JsonReader& json) {
            const Vec3 raised{0, json["prompt"]["anchorHeightMeters"].number(), 0};
            for (const JsonReader& door : json["doors"].members())
                places.doors_.push_back({.portal = door["portalId"].text(),
                                         .area = door["area"].text(),
                                         .text = door["text"].text(),
                                         .zone = door["zoneWorld"].rect(),
                                         .sign = door["anchorWorld"].vec3() + raised,
                                         .leads_to = door["leadsTo"].vec3(),
                                         .looks = door["looks"].number() / 180 * engine::pi,
                                         .leaves = door.has("leaves") ? door["leaves"].vec2() : Vec2()});
        });
    });
    if (documents.sound()) {
        for (int slot = 0; slot < places.sluice_.slots; ++slot) places.shut_gates(slot, 0);
        places.mark_ways();
        places.find_houses();
    }
    return documents.done(std::move(places));
}

// On the maps: all doors, the elevator, and the ways into the sluice and out of it.
void Places::mark_ways() {
    const auto mark = [&](std::string_view area, Vec2 at, std::string_view leads_to) {
        for (Place& place : places_)
            if (place.id == area) place.marks.push_back({"portal", at - place.origin, std::string(leads_to)});
    };
    for (const Door& door : doors_) mark(door.area, door.zone.center(), places_[find(door.leads_to)].id);
    mark(tower, lift_.zone.center(), tower);
    mark(meadow, sluice_.entry.place, SluicePlan::id);
    for (int slot = 0; slot < sluice_.slots; ++slot)
        mark(places_[sluice_at(slot)].id, {sluice_.origin(slot), sluice_.spawn_z}, meadow);
}

// Whatever is solid outdoors and has no top to stand on is one.
void Places::find_houses() {
    Place& outdoors = places_.front();
    for (const Hull& hull : meadow_->hulls().hulls())
        if (!hull.support)
            outdoors.houses.push_back({hull.id, outdoors.on_map({hull.x - hull.half_width, hull.z - hull.half_length,
                                                                 2 * hull.half_width, 2 * hull.half_length})});
}

void Places::shut_gates(int slot, std::size_t first) {
    const double x = sluice_.origin(slot);
    std::vector<Hull> hulls = sluice_.gates(first, x);
    std::ranges::move(sluice_.props(x), std::back_inserter(hulls));
    places_[sluice_at(slot)].solids =
        std::make_shared<MeadowSolids>(meadow_->rules(), HullIndex(std::move(hulls), meadow_->hulls().cell_size()));
}

void Places::set_map_things(std::vector<Hull> things) {
    const auto changed = std::make_shared<MeadowSolids>(*meadow_);
    changed->set_map_things(std::move(things));
    places_[0].solids = meadow_ = changed;
}

std::size_t Places::find(Vec3 feet) const {
    if (const int slot = sluice_.slot_at(feet.x); slot >= 0) return sluice_at(slot);
    std::size_t found = 0;
    for (std::size_t i = 0; i < places_.size(); ++i) {
        const Place& place = places_[i];
        if (place.floor.id.empty()) {
            if (place.contains(feet)) return i;
        } else if (feet.x < tower_begins && (found == 0 || place.floor.height <= feet.y + below_floor)) {
            found = i;
        }
    }
    return found;
}

Vec3 Places::arrival(const Place& place) const {
    for (const Door& door : doors_)
        if (&places_[find(door.leads_to)] == &place) return door.leads_to;
    return {lift_.exit.x, place.floor.height, lift_.exit.y};
}

double Places::ahead(const Place& here, const Place& left, Vec3 feet) const {
    // Out of the elevator, or back from elsewhere: most of the floor lies ahead.
    if (!here.floor.id.empty()) return feet.z < here.bounds.center().y ? Lift::looks : engine::pi;
    const auto leads_here = [&](const Door& each) {
        return each.area == left.id && &places_[find(each.leads_to)] == &here;
    };
    const auto door = std::ranges::find_if(doors_, leads_here);
    return door == doors_.end() ? engine::pi : door->looks;
}

const Place* Places::within(Vec3 feet) const {
    const auto found = std::ranges::find_if(places_, [&](const Place& place) {
        return feet.x >= place.bounds.x && feet.x <= place.bounds.right() && feet.z >= place.bounds.y &&
               feet.z <= place.bounds.bottom();
    });
    return found == places_.end() ? nullptr : &*found;
}

}  // namespace game
