#include "local_world/rules/companions.h"

#include "engine/base/json.h"
#include "local_world/rules/elbow_room.h"

namespace local_world {
namespace {

constexpr float pace = 1.4f;  // metres a second
constexpr float notices_from = 1.5f;

}  // namespace

engine::Result<Companions::Data> Companions::Data::load(const engine::Package& package) {
    return engine::read_document(package, "local-world/companions.json", [](const engine::JsonReader& read) {
        Data data;
        for (const engine::JsonReader& each : read["companions"].items()) {
            Companion& companion = data.companions.emplace_back(
                Companion{each["name"].text(), each["worn"].texts(), {}, each["lines"].texts()});
            for (const engine::JsonReader& stop : each["stroll"].items()) {
                companion.stroll.push_back({Point::at(stop["at"].vec2()), stop["clip"].text(), {}});
                if (stop.has("seat")) companion.stroll.back().seat = Point::at(stop["seat"].vec2());
            }
            if (companion.stroll.empty()) each["stroll"].refuse("is empty");
        }
        return data;
    });
}

Companions::Companions(World& world, Chat& chat, const Wearables& catalog, engine::Random random, const Data& data)
    : world_(world), chat_(chat), random_(random) {
    world_.transact([&] {
        for (const Companion& who : data.companions) {
            Stroller stroller{.who = who, .actor = fmt::format("companion:{}", strollers_.size())};
            stroller.talks_at = world.now() + random_.integer(10'000, 60'000);
            PlayerRow row;
            row.actor = stroller.actor;
            row.name = stroller.who.name;
            row.place = stroller.who.stroll.front().place;
            row.updated_at = world.now();
            world.tables.players.put(std::move(row));
            const Outfit outfit = outfit_of(catalog, stroller.who.worn);
            wear(world.tables, stroller.actor, outfit);
            const engine::Json state = {{"health", 100}, {"maxHealth", 100}, {"loadout", {{"weapon", outfit.weapon}}}};
            world.tables.combat_actors.put({stroller.actor, engine::write_json(state), {}});
            strollers_.push_back(std::move(stroller));
        }
    });
    connections_.push_back(world.beating.connect([this] { beat(); }));
}

void Companions::beat() {
    const std::int64_t now = world_.now();
    for (Stroller& stroller : strollers_) {
        if (now >= stroller.rests_until) walk(stroller);
        if (now >= stroller.talks_at && !stroller.who.lines.empty()) {
            chat_.say(stroller.who.name, stroller.who.lines[stroller.next_line++ % stroller.who.lines.size()]);
            stroller.talks_at = now + random_.integer(150'000, 360'000);
        }
    }
}

Point Companions::way(const Point& from, const Point& goal, const Stroller& stroller) const {
    const float left = std::hypot(goal.x - from.x, goal.z - from.z);
    Point way{(goal.x - from.x) / left, 0, (goal.z - from.z) / left};
    float nearest = notices_from;
    world_.tables.players.each([&](const PlayerRow& other) {
        const float x = other.place.x - from.x, z = other.place.z - from.z, away = std::hypot(x, z);
        const float ahead = x * way.x + z * way.z, aside = x * way.z - z * way.x;
        if (other.actor == stroller.actor || away >= nearest || ahead <= 0 || std::abs(aside) > elbow_room) return;
        nearest = away;
        // Past him as near as he likes it. Whoever meets another head-on keeps right.
        const float turn = std::min(1.f, elbow_room * 1.05f / away), on = std::sqrt(1 - turn * turn);
        const float side = aside >= 0 ? turn : -turn;
        way = {(x * on - z * side) / away, 0, (z * on + x * side) / away};
    });
    return way;
}

void Companions::walk(Stroller& stroller) {
    PlayerRow row = *world_.tables.players.find(stroller.actor);
    const Stop& stop = stroller.who.stroll[stroller.heading_for];
    const Point& goal = stop.place;
    const float left = std::hypot(goal.x - row.place.x, goal.z - row.place.z);
    const float step = pace * world_.step();
    const bool taken = left < 2 * elbow_room && !stands_free(world_, goal, stroller.actor);
    if (left <= step || taken) {
        const bool at_ease = !taken && stop.clip != "idle";
        if (!taken) row.place = stop.seat.value_or(goal);
        if (at_ease) row.rotation = -facing_offset;  // where most look from
        row.speed = 0;
        row.clip = at_ease ? stop.clip : "idle";
        row.clip_time = 0;
        stroller.heading_for = (stroller.heading_for + 1) % stroller.who.stroll.size();
        stroller.rests_until =
            world_.now() + (at_ease ? random_.integer(9'000, 24'000) : random_.integer(1'000, 9'000));
    } else {
        const Point ahead = way(row.place, goal, stroller);
        row.place.x += ahead.x * step;
        row.place.z += ahead.z * step;
        row.rotation = std::atan2(ahead.x, ahead.z) - facing_offset;
        row.speed = pace;
        row.clip_time = row.clip == "walk" ? row.clip_time + world_.step() : 0;  // games wrap it themselves
        row.clip = "walk";
    }
    row.updated_at = world_.now();
    world_.tables.players.put(std::move(row));
}

}  // namespace local_world
