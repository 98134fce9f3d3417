#include "local_world/rules/sluice.h"

#include "local_world/report.h"

namespace local_world {

using engine::Json;

namespace {

constexpr float comes_along = 6;  // metres from whoever enters
constexpr float wall = 0.8f;
constexpr std::int64_t empty_msec = 60'000;
constexpr int threats = 2;

float real(const engine::JsonReader& value) { return static_cast<float>(value.number()); }

}  // namespace

engine::Result<Sluice::Data> Sluice::Data::load(const engine::Package& package) {
    engine::Documents documents(package);
    Data data;
    documents.read("ports/slime-dungeon-v1/policy-v2.json", [&](const engine::JsonReader& read) {
        const engine::JsonReader places = read["instances"], entry = read["entry"];
        data.name = read["name"].text();
        data.first_x = real(places["originX"]);
        data.spacing = real(places["spacing"]);
        data.slots = static_cast<int>(places["slots"].integer());
        data.width = real(places["width"]);
        data.spawn = real(places["spawnZ"]);
        data.front = real(places["originZ"]) + real(places["depth"]) / 2;
        data.back = real(places["originZ"]) - real(places["depth"]) / 2;
        for (const engine::JsonReader& pack : read["packs"].items()) data.packs.push_back({real(pack["gateZ"]), {}});
        for (const engine::JsonReader& thing : read["props"].items())
            data.things.push_back({real(thing["x"]), real(thing["z"]), 0, real(thing["halfWidth"]),
                                   real(thing["halfLength"]), real(thing["height"])});
        data.boss_z = real(read["boss"]["z"]);
        data.health_per_extra_player = read["players"]["healthPerExtraPlayer"].number();
        data.entry = {real(entry["x"]), 0, real(entry["z"])};
        data.entry_radius = real(entry["radius"]);
        data.entry_portal = entry["portalId"].text();
        data.exit_portal = read["exitPortalId"].text();
        return 0;
    });
    documents.read("local-world/fights.json", [&](const engine::JsonReader& read) {
        const engine::JsonReader sluice = read["sluice"];
        const std::vector<engine::JsonReader> packs = sluice["packs"].items();
        if (packs.size() != data.packs.size()) sluice["packs"].refuse("differs from the dungeon's policy");
        for (std::size_t i = 0; i < std::min(packs.size(), data.packs.size()); ++i)
            for (const engine::JsonReader& wave : packs[i].items()) {
                Wave& slimes = data.packs[i].waves.emplace_back();
                for (const engine::JsonReader& kind : wave.members())
                    slimes.insert(slimes.end(), static_cast<std::size_t>(kind.integer()), kind.key());
            }
        data.boss = sluice["boss"].text();
        data.notices_at = real(sluice["noticesAt"]);
        data.experience = static_cast<int>(sluice["experience"].integer());
        data.stones = sluice["stones"].texts();
        if (data.stones.empty()) sluice["stones"].refuse("is empty");
        for (const engine::JsonReader& item : sluice["items"].members())
            data.items.emplace_back(item.key(), static_cast<int>(item.integer()));
        return 0;
    });
    return documents.done(std::move(data));
}

Sluice::Sluice(World& world, Places& places, Portals& portals, Fighters& fighters, Slimes& slimes,
               const Parties& parties, Bag& bag, Quests& quests, const Data& data, engine::Random random)
    : world_(world),
      places_(places),
      fighters_(fighters),
      slimes_(slimes),
      parties_(parties),
      bag_(bag),
      quests_(quests),
      data_(data),
      random_(random),
      next_run_(world.now()) {
    portals.add(data.entry_portal, [this](Visitor& visitor) { return enter(visitor); });
    portals.add(data.exit_portal, [this](Visitor& visitor) { return leave(visitor); });
    connections_.push_back(world.joined.connect([this](Visitor& visitor) { arrive(visitor); }));
    connections_.push_back(world.left.connect([this](Visitor& visitor) { world_.tables.sluice.erase(visitor.actor); }));
    connections_.push_back(world.beating.connect([this] {
        for (const auto& run : runs_) beat(*run);
        std::erase_if(runs_, [](const auto& run) { return run->over; });
    }));
}

Sluice::Run* Sluice::run_of(std::int64_t account) {
    const auto found = std::ranges::find_if(runs_, [&](const auto& run) { return run->members.contains(account); });
    return found == runs_.end() ? nullptr : found->get();
}

bool Sluice::is_inside(const Place& place) const { return place.x <= data_.first_x + data_.width; }

bool Sluice::is_here(const Run& run, const Fighter& fighter) const {
    return std::abs(fighters_.place_of(fighter).x - middle(run.slot)) <= data_.width / 2;
}

std::vector<Sluice::Expedition> Sluice::expeditions() const {
    std::vector<Expedition> list;
    for (const auto& run : runs_)
        list.push_back({.id = fmt::format("sluice-{}", run->id),
                        .name = fmt::format("{} {}", data_.name, run->slot + 1),
                        .area = places_.area_at(checkpoint(*run))->id,
                        .spawn = checkpoint(*run),
                        .status = run->completed ? "cleared"
                                  : run->stage == data_.packs.size()
                                      ? "at the Foreman"
                                      : fmt::format("gate {} of {}", run->stage + 1, data_.packs.size()),
                        .members = run->members.size()});
    return list;
}

Place Sluice::checkpoint(const Run& run) const {
    const float z = run.stage == 0 ? data_.spawn : data_.packs[run.stage - 1].gate + 1.5f;
    return {middle(run.slot), 0, z};
}

Result<void> Sluice::enter(Visitor& visitor) {
    Fighter& leader = *fighters_.find(visitor.actor);
    const Place& place = fighters_.place_of(leader);
    if (distance_between(place, data_.entry) > data_.entry_radius + 1) return Error{"Come closer"};
    if (const auto allowed = fighters_.may_go_in(leader); !allowed) return allowed;

    std::vector<Fighter*> group = {&leader};
    Run* run = run_of(visitor.account);
    if (run && run->completed) run = nullptr;  // once cleared it is for those who are still in it
    for (const std::string& actor : parties_.companions_of(visitor.actor)) {
        Fighter* companion = fighters_.find(actor);
        if (!companion || companion == &leader) continue;
        if (Run* const theirs = run_of(companion->account); !run && theirs && !theirs->completed) run = theirs;
        if (fighters_.may_go_in(*companion) && distance_between(fighters_.place_of(*companion), place) <= comes_along)
            group.push_back(companion);
    }
    const bool begins = !run;
    if (begins) {
        int slot = 0;
        while (std::ranges::any_of(runs_, [slot](const auto& other) { return other->slot == slot; })) ++slot;
        if (slot >= data_.slots) return Error{"All sluices busy. Try in a minute"};
        run = runs_.emplace_back(std::make_unique<Run>()).get();
        run->id = next_run_++;
        run->slot = slot;
        run->ground = std::make_unique<Ground>(middle(slot) - data_.width / 2 + wall, data_.back + wall,
                                               middle(slot) + data_.width / 2 - wall, data_.front - wall);
        for (Ground::Wall thing : data_.things) {
            thing.x += middle(slot);
            run->ground->add(thing);
        }
    }
    for (Fighter* fighter : group) bring(*run, *fighter, world_.tables.players.find(fighter->actor)->name);
    if (begins) go_on(*run);
    tell(*run);
    return {};
}

void Sluice::bring(Run& run, Fighter& fighter, std::string name) {
    for (const auto& other : runs_)
        if (other.get() != &run) other->members.erase(fighter.account);
    run.members[fighter.account] = std::move(name);
    Place place = checkpoint(run);
    place.x += static_cast<float>(random_.between(-1.5, 1.5));
    fighters_.revives_at(fighter, checkpoint(run));
    fighters_.move(fighter, place);
}

Result<void> Sluice::leave(Visitor& visitor) {
    Fighter& fighter = *fighters_.find(visitor.actor);
    if (!is_inside(fighters_.place_of(fighter))) return Error{"Come closer"};
    if (!fighter.alive()) return Error{"Wait until you're back on your feet"};
    fighters_.revives_at(fighter, {});
    fighters_.move(fighter, {data_.entry.x, 0, data_.entry.z + 1.5f});
    if (Run* const run = run_of(visitor.account); run && run->completed) {  // the next one may begin at once
        run->members.erase(visitor.account);
        world_.tables.sluice.put({{visitor.actor, "{}"}});
    }
    return {};
}

// Who comes back into a place that is no more stands before its entrance.
void Sluice::arrive(Visitor& visitor) {
    Fighter& fighter = *fighters_.find(visitor.actor);
    Run* run = run_of(visitor.account);
    if (is_inside(fighters_.place_of(fighter))) {
        if (run && is_here(*run, fighter))
            fighters_.revives_at(fighter, checkpoint(*run));
        else
            fighters_.move(fighter, {data_.entry.x, 0, data_.entry.z + 1.5f});
    }
    world_.tables.sluice.put({{visitor.actor, run ? run->told : "{}"}});
}

void Sluice::beat(Run& run) {
    const std::int64_t now = world_.now();
    bool anyone = false;
    for (const auto& [account, name] : run.members)
        if (const Fighter* fighter = fighters_.find(account); fighter && fighter->is_player())
            anyone = anyone || is_here(run, *fighter);
    if (anyone) run.empty_since = 0;
    if (!anyone && !run.empty_since) run.empty_since = now;
    if (!anyone && now - run.empty_since >= empty_msec) {
        for (const Foe* foe : run.foes) slimes_.remove(*foe);
        run.foes.clear();
        for (const auto& [account, name] : run.members)
            if (const Fighter* fighter = fighters_.find(account)) world_.tables.sluice.put({{fighter->actor, "{}"}});
        run.members.clear();
        run.over = true;
        return;
    }
    if (!run.completed && std::ranges::none_of(run.foes, &Foe::alive)) go_on(run);
    tell(run);
}

void Sluice::go_on(Run& run) {
    const bool begun = !run.foes.empty();
    for (const Foe* foe : run.foes) slimes_.remove(*foe);
    run.foes.clear();
    if (run.stage == data_.packs.size() && begun) return reward(run);
    if (begun && ++run.wave == data_.packs[run.stage].waves.size()) {
        run.wave = 0;
        ++run.stage;
        for (const auto& [account, name] : run.members) {
            Fighter* fighter = fighters_.find(account);
            if (!fighter || !is_here(run, *fighter)) continue;
            fighters_.heal(*fighter, fighter->max_health, fighters_.most_mana(), fighter->actor);
            fighters_.revives_at(*fighter, checkpoint(run));
        }
    }
    run.size = strength_of(run);  // friends may have come or gone
    places_.shut_gates(run.slot, run.stage);
    run.ground->wall_off(run.stage < data_.packs.size() ? data_.packs[run.stage].gate + wall : data_.back + wall);
    if (run.stage == data_.packs.size()) return send(run, data_.boss, 0, 1);
    const Wave& wave = data_.packs[run.stage].waves[run.wave];
    for (std::size_t i = 0; i < wave.size(); ++i) send(run, wave[i], i, wave.size());
}

// Those of the square count half.
int Sluice::strength_of(const Run& run) const {
    int halves = 0;
    for (const auto& [account, name] : run.members)
        if (const Fighter* fighter = fighters_.find(account); fighter && is_here(run, *fighter))
            halves += fighter->is_player() ? 2 : 1;
    return std::max(1, (halves + 1) / 2);
}

// The first wave waits halfway to the gate in groups of up to three, the second comes out from under the gate.
void Sluice::send(Run& run, const std::string& kind, std::size_t number, std::size_t of) {
    Place place{middle(run.slot), 0, data_.boss_z};
    if (run.stage < data_.packs.size()) {
        const float gate = data_.packs[run.stage].gate;
        const float begin = run.stage == 0 ? data_.spawn : data_.packs[run.stage - 1].gate;
        const std::size_t groups = (of + 2) / 3, group = number / 3;
        place.x += (static_cast<float>(group) - static_cast<float>(groups - 1) / 2) * 6.5f;
        place.x += (static_cast<float>(number % 3) - 1) * 1.3f;
        place.z = run.wave == 0 ? (begin + gate) / 2 : gate + 3;
        place.z += number % 3 == 1 ? -1.2f : 0;
    }
    const std::string id =
        fmt::format("run:{}:{}:sluice:{}:{}:{}", kind, run.id * 100 + static_cast<std::int64_t>(run.wave * 20 + number),
                    run.slot, run.size, run.stage);
    const double health = 1 + (run.size - 1) * data_.health_per_extra_player;
    run.foes.push_back(&slimes_.add(id, {kind, place}, {run.ground.get(), data_.notices_at, threats}, health));
}

void Sluice::reward(Run& run) {
    run.completed = true;
    const auto stone = random_.integer(0, static_cast<std::int64_t>(data_.stones.size()) - 1);
    for (const auto& [account, name] : run.members) {
        Fighter* fighter = fighters_.find(account);
        if (!fighter || !fighter->is_player() || !is_here(run, *fighter)) continue;
        for (const auto& [kind, count] : data_.items)
            if (const auto added = bag_.add(account, kind, "", count); !added) report(added.error());
        if (const auto added = bag_.add(account, data_.stones[static_cast<std::size_t>(stone)], ""); !added)
            report(added.error());
        fighters_.reward(*fighter, data_.experience);
        quests_.count(*fighter, "sluice");
    }
}

void Sluice::tell(Run& run) {
    std::size_t remaining = 0;
    int boss_health = 0, boss_most = 0;
    for (const Foe* foe : run.foes) {
        remaining += foe->alive();
        boss_health += foe->health;
        boss_most += foe->max_health;
    }
    const bool at_boss = run.stage == data_.packs.size();
    if (!at_boss)
        for (std::size_t wave = run.wave + 1; wave < data_.packs[run.stage].waves.size(); ++wave)
            remaining += data_.packs[run.stage].waves[wave].size();
    Json roster = Json::array();
    for (const auto& [account, name] : run.members)
        roster.push_back({{"name", name}, {"online", fighters_.find(account) != nullptr}});
    const Json state = {{"id", fmt::format("sluice-{}", run.id)},
                        {"stage", run.stage},
                        {"remaining", at_boss ? 0 : remaining},
                        {"bossHealth", at_boss ? boss_health : 0},
                        {"bossMaxHealth", at_boss ? boss_most : 0},
                        {"completed", run.completed},
                        {"roster", roster}};
    run.told = engine::write_json(state);
    for (const auto& [account, name] : run.members)
        if (const Fighter* fighter = fighters_.find(account)) world_.tables.sluice.put({{fighter->actor, run.told}});
}

}  // namespace local_world
