#include "local_world/rules/companions.h"

#include <numbers>

#include "engine/base/json.h"
#include "local_world/rules/characters.h"

namespace local_world {
namespace {

constexpr float pace = 1.4f;           // metres a second
constexpr float longest_step = 0.25f;  // seconds; after a pause of the program nobody leaps
constexpr float animation_loop = 6;    // seconds; games wrap the time of a walk themselves

float yaw_towards(float x, float z) { return std::atan2(x, z) - 3 * std::numbers::pi_v<float> / 4; }

}  // namespace

engine::Result<std::vector<Companion>> load_companions(const engine::Package& package) {
    constexpr std::string_view file = "local-world/companions.json";
    const auto json = package.read_json(file);
    if (!json) return engine::Error{json.error()};
    const engine::JsonReader read(*json, std::string(file));
    const auto texts = [](const engine::JsonReader& list) {
        std::vector<std::string> values;
        for (const engine::JsonReader& item : list.items()) values.push_back(item.text());
        return values;
    };
    std::vector<Companion> companions;
    for (const engine::JsonReader& each : read["companions"].items()) {
        Companion companion{each["name"].text(), texts(each["worn"]), {}, texts(each["lines"])};
        for (const engine::JsonReader& point : each["stroll"].items()) {
            const std::vector<double> at = point.numbers(2);
            companion.stroll.push_back({static_cast<float>(at[0]), 0, static_cast<float>(at[1])});
        }
        if (companion.stroll.empty()) each["stroll"].refuse("is empty");
        companions.push_back(std::move(companion));
    }
    return read.done(std::move(companions));
}

Companions::Companions(World& world, Chat& chat, const ItemCatalog& catalog, engine::Random random,
                       std::vector<Companion> companions)
    : world_(world), chat_(chat), random_(random), last_beat_(world.now()) {
    world_.transact([&] {
        for (Companion& who : companions) {
            Stroller stroller{std::move(who), fmt::format("companion:{}", strollers_.size()), 0, 0, 0};
            stroller.talks_at = world.now() + random_.integer(10'000, 60'000);
            PlayerRow row;
            row.actor = stroller.actor;
            row.name = stroller.who.name;
            row.place = stroller.who.stroll.front();
            row.updated_at = world.now();
            world.tables.players.put(std::move(row));
            const Outfit outfit = outfit_of(catalog, stroller.who.worn);
            wear(world.tables, stroller.actor, outfit);
            world.tables.combat_actors.put({stroller.actor, combat_state({}, outfit, world.now())});
            strollers_.push_back(std::move(stroller));
        }
    });
    connections_.push_back(world.beating.connect([this] { beat(); }));
}

void Companions::beat() {
    const std::int64_t now = world_.now();
    const float seconds = std::clamp(static_cast<float>(now - last_beat_) / 1000, 0.f, longest_step);
    last_beat_ = now;
    for (Stroller& stroller : strollers_) {
        if (now >= stroller.rests_until) walk(stroller, seconds);
        if (now >= stroller.talks_at && !stroller.who.lines.empty()) {
            const auto last = static_cast<std::int64_t>(stroller.who.lines.size()) - 1;
            chat_.say(stroller.who.name, stroller.who.lines[static_cast<std::size_t>(random_.integer(0, last))]);
            stroller.talks_at = now + random_.integer(90'000, 240'000);
        }
    }
}

void Companions::walk(Stroller& stroller, float seconds) {
    PlayerRow row = *world_.tables.players.find(stroller.actor);
    const Place& goal = stroller.who.stroll[stroller.heading_for];
    const float x = goal.x - row.place.x, z = goal.z - row.place.z;
    const float left = std::hypot(x, z);
    const float step = pace * seconds;
    if (left <= step) {
        row.place = goal;
        row.speed = 0;
        row.clip = "idle";
        row.clip_time = 0;
        stroller.heading_for = (stroller.heading_for + 1) % stroller.who.stroll.size();
        stroller.rests_until = world_.now() + random_.integer(1'000, 9'000);
    } else {
        row.place.x += x / left * step;
        row.place.z += z / left * step;
        row.rotation = yaw_towards(x, z);
        row.speed = pace;
        row.clip_time = row.clip == "walk" ? std::fmod(row.clip_time + seconds, animation_loop) : 0;
        row.clip = "walk";
    }
    row.updated_at = world_.now();
    world_.tables.players.put(std::move(row));
}

}  // namespace local_world
