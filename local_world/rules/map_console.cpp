#include "local_world/rules/map_console.h"

namespace local_world {

using engine::Json;

namespace {

constexpr std::size_t most_listed = 200;        // of one kind
constexpr std::int64_t outdated_msec = 15'000;  // nobody acts on what was seen longer ago
constexpr float jump = 1.5f;                    // metres that feet can be below the floor they belong to
constexpr const char* lists[] = {"players", "mobs", "bosses", "actors", "events"};

// As a clock on the wall: it stays the same from one reading to the next.
std::string clock_time(std::int64_t msec) {
    const std::int64_t seconds = msec / 1000;
    return fmt::format("{:02}:{:02}:{:02} UTC", seconds / 3600 % 24, seconds / 60 % 60, seconds % 60);
}

void put_place(Json& entry, const Point& place) {
    const auto rounded = [](float metres) { return std::round(static_cast<double>(metres) * 10) / 10; };
    entry["x"] = rounded(place.x);
    entry["y"] = rounded(place.y);
    entry["z"] = rounded(place.z);
}

Json ground_point(double x, double z) { return {{"x", x}, {"z", z}}; }

}  // namespace

engine::Result<MapConsole::Data> MapConsole::Data::load(const engine::Package& package) {
    return engine::read_document(package, "ports/gm-map-console-v1/definition-v2.json",
                                 [](const engine::JsonReader& read) { return Data{read["path"].text()}; });
}

// Where the elevator runs, each floor has a map of its own.
MapConsole::Maps MapConsole::lasting(const game::Places& places, const Point& revival) {
    Maps maps;
    for (const game::Place& place : places.lasting()) {
        Map& map = maps.emplace_back(Map{.id = place.id, .name = place.title, .area = place.id});
        map.spawn = place.outdoors() ? revival : Point::at(places.arrival(place));
        if (place.floor.id.empty()) continue;
        map.id += "-" + place.floor.id;
        map.name += ", " + place.floor.name;
    }
    return maps;
}

MapConsole::MapConsole(const Realm& realm, Requests& requests, Slimes& slimes, King& king, const Sluice& sluice,
                       const Data& data)
    : world_(realm.world),
      ways_(realm.places),
      mobs_(realm.mobs),
      fighters_(realm.fighters),
      parties_(realm.parties),
      slimes_(slimes),
      king_(king),
      sluice_(sluice),
      maps_(lasting(realm.places, realm.fighters.revival())) {
    requests.for_masters(data.path, [this](const Account&, const Json& body) { return answer(body); });
}

ApiReply MapConsole::answer(const Json& body) {
    const std::string action = engine::text_or(body, "action"), map = engine::text_or(body, "mapId");
    if (action == "read") return read(map);
    if (action != "heal_mob" && action != "respawn_mob" && action != "teleport_player")
        return refusal(400, "Unknown action");
    const Result<bool> done =
        act(action, {map, engine::text_or(body, "actorId"), engine::integer_or(body, "expectedUpdatedAt", 0),
                     engine::integer_or(body, "expectedVersion", 0)});
    if (!done) return refusal(409, done.error());
    return *done ? read(map) : ApiReply{200, {{"refreshRequired", true}}, {}};
}

MapConsole::Maps MapConsole::maps() const {
    Maps maps = maps_;
    for (const Sluice::Expedition& each : sluice_.expeditions())
        maps.push_back({.id = each.id,
                        .name = each.name,
                        .area = each.area,
                        .spawn = each.spawn,
                        .cohort = fmt::format("party of {}", each.members),
                        .status = each.status,
                        .expedition = each.members});
    return maps;
}

const MapConsole::Map* MapConsole::map_at(const Maps& maps, const Point& place) const {
    const game::Place* where = ways_.place_at(place);
    const Map* found = nullptr;
    for (const Map& map : maps)
        if (where && map.area == where->id && (!found || place.y + jump >= map.spawn.y)) found = &map;
    return found;
}

Json MapConsole::person(const PlayerRow& row, const Fighter* fighter) const {
    const bool is_player = fighter && fighter->is_player();
    Json entry = {{"id", row.actor}, {"name", row.name}};
    if (!is_player) entry["kind"] = row.actor.substr(0, row.actor.find(':'));
    if (fighter) {
        entry["health"] = static_cast<int>(std::ceil(fighter->health));
        entry["maxHealth"] = static_cast<int>(fighter->max_health);
        entry["level"] = fighter->level;
        entry["mode"] = !fighter->alive() ? "down" : fighter->gear.mounted ? "mounted" : "on foot";
        entry["occupied"] = !parties_.companions_of(row.actor).empty();
        if (!fighter->alive()) entry["respawnAt"] = clock_time(fighter->recover_at);
    }
    put_place(entry, row.place);
    entry["updatedAt"] = world_.now();
    entry["version"] = row.motion_revision;
    return entry;
}

Json MapConsole::about(const Mob& mob) const {
    Json entry = {{"id", mob.id},
                  {"name", mob.name},
                  {"kind", kind_of(mob)},
                  {"health", mob.health},
                  {"maxHealth", mob.max_health}};
    std::int64_t reborn_at = 0;
    if (const std::optional<Slimes::Glance> slime = slimes_.glance(mob)) {
        entry["damage"] = slime->damage;
        entry["poise"] = mob.poise;
        entry["mode"] = slime->mood;
        reborn_at = slime->reborn_at;
    } else {
        const King::Glance king = king_.glance();
        entry["phase"] = king.phase;
        entry["participants"] = king.opponents;
        reborn_at = king.reborn_at;
    }
    entry["life"] = mob.life;
    put_place(entry, mob.place);
    if (reborn_at) entry["respawnAt"] = clock_time(reborn_at);
    entry["updatedAt"] = world_.now();
    entry["version"] = mob.life;
    return entry;
}

Json MapConsole::events(const Map& map) const {
    Json events = Json::array();
    if (map.expedition)
        events.push_back(
            {{"id", map.id}, {"name", "Expedition"}, {"phase", map.status}, {"participants", map.expedition}});
    const King::Glance king = king_.glance();
    if (king.opponents && map.area == ways_.place_at(king_.mob().place)->id) {
        Json fight = {{"id", king_.mob().id},
                      {"name", king_.mob().name + " fights"},
                      {"phase", king.phase},
                      {"participants", king.opponents}};
        put_place(fight, king_.mob().place);
        events.push_back(std::move(fight));
    }
    return events;
}

ApiReply MapConsole::read(const std::string& wanted) const {
    const Maps maps = this->maps();
    const auto named = std::ranges::find(maps, wanted, &Map::id);
    const Map& map = named == maps.end() ? maps.front() : *named;  // one that has ended gives way
    std::map<std::string, int> people;                             // on each
    Json selected = Json::object();
    for (const char* list : lists) selected[list] = Json::array();
    world_.tables.players.each([&](const PlayerRow& row) {
        const Map* const where = map_at(maps, row.place);
        if (!where) return;
        const Fighter* fighter = fighters_.find(row.actor);
        const bool is_player = fighter && fighter->is_player();
        if (is_player) ++people[where->id];
        if (where == &map) selected[is_player ? "players" : "actors"].push_back(person(row, fighter));
    });
    mobs_.each([&](const Mob& mob) {
        const bool leads = &mob == &king_.mob() || sluice_.is_foreman(mob);
        if (map_at(maps, mob.place) == &map) selected[leads ? "bosses" : "mobs"].push_back(about(mob));
    });
    selected["events"] = events(map);

    Json counts = Json::object();
    for (const char* name : lists) {
        Json& list = selected[name];
        counts[name] = list.size();
        std::sort(list.begin(), list.end(), [](const Json& a, const Json& b) {
            const auto text = [](const Json& entry, const char* key) -> const std::string& {
                return entry[key].get_ref<const std::string&>();
            };
            return std::tie(text(a, "name"), text(a, "id")) < std::tie(text(b, "name"), text(b, "id"));
        });
        if (list.size() > most_listed) list.erase(list.begin() + most_listed, list.end());
    }
    const engine::Rect& bounds = ways_.place_at(map.spawn)->bounds;
    selected["counts"] = std::move(counts);
    selected["map"] = {{"id", map.id},
                       {"cohort", map.cohort},
                       {"width", bounds.width},
                       {"depth", bounds.height},
                       {"status", map.status},
                       {"origin", ground_point(bounds.center().x, bounds.center().y)},
                       {"spawn", ground_point(map.spawn.x, map.spawn.z)}};
    Json choices = Json::array();
    for (const Map& each : maps)
        choices.push_back({{"id", each.id}, {"name", each.name}, {"counts", {{"players", people[each.id]}}}});
    return {200, {{"selected", std::move(selected)}, {"maps", std::move(choices)}}, {}};
}

Result<bool> MapConsole::act(const std::string& action, const Sighting& seen) {
    const Maps maps = this->maps();
    const auto is_current = [&](const Point& place, std::int64_t version) {
        const Map* where = map_at(maps, place);
        return where && where->id == seen.map && version == seen.version && world_.now() - seen.at <= outdated_msec;
    };
    if (action == "teleport_player") {
        Fighter* fighter = fighters_.find(seen.id);
        if (!fighter || !fighter->is_player()) return false;
        const PlayerRow& row = *world_.tables.players.find(seen.id);
        if (!is_current(row.place, row.motion_revision)) return false;
        world_.transact([&] { fighters_.move(*fighter, map_at(maps, row.place)->spawn); });
        return true;
    }
    Mob* mob = mobs_.find(seen.id);
    if (!mob || !is_current(mob->place, mob->life)) return false;
    if (action == "heal_mob" && !mob->alive()) return Error{"It has fallen. Respawn it."};
    world_.transact([&] {
        if (action == "heal_mob")
            mobs_.mend(*mob);
        else if (mob == &king_.mob())
            king_.rise();
        else
            slimes_.rise(*mob);
    });
    return true;
}

}  // namespace local_world
