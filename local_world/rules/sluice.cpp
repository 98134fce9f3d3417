#include "local_world/rules/sluice.h"

namespace local_world {

using engine::Json;

namespace {

constexpr float wall = 0.8f;
constexpr std::int64_t empty_msec = 60'000;
constexpr std::int64_t idle_msec = 180'000;    // so long one may do without a fight while others wait for a place
constexpr std::int64_t falls_msec = 1'000;     // so long one sees the last of them fall
constexpr std::int64_t cut_off_msec = 60'000;  // whose line broke so long ago has still seen the end
constexpr int threats = 2;

}  // namespace

engine::Result<Sluice::Data> Sluice::Data::load(const engine::Package& package) {
    return engine::read_document(package, "local-world/fights.json", [](const engine::JsonReader& read) {
        Data data;
        const engine::JsonReader sluice = read["sluice"];
        for (const engine::JsonReader& pack : sluice["packs"].items()) {
            std::vector<Wave>& waves = data.packs.emplace_back();
            for (const engine::JsonReader& wave : pack.items()) {
                Wave& slimes = waves.emplace_back();
                for (const engine::JsonReader& kind : wave.members())
                    slimes.insert(slimes.end(), static_cast<std::size_t>(kind.integer()), kind.key());
            }
        }
        if (data.packs.size() != game::SluicePlan::pack_count) sluice["packs"].refuse("doesn't fit the gates");
        data.boss = sluice["boss"].text();
        data.notices_at = static_cast<float>(sluice["noticesAt"].number());
        data.experience = static_cast<int>(sluice["experience"].integer());
        data.stones = sluice["stones"].texts();
        if (data.stones.empty()) sluice["stones"].refuse("is empty");
        for (const engine::JsonReader& item : sluice["items"].members())
            data.items.emplace_back(item.key(), static_cast<int>(item.integer()));
        return data;
    });
}

Sluice::Sluice(const Realm& realm, const Presence& presence, Portals& portals, Slimes& slimes, Loot& loot,
               Quests& quests, const Data& data, engine::Random random)
    : world_(realm.world),
      places_(realm.places),
      fighters_(realm.fighters),
      slimes_(slimes),
      parties_(realm.parties),
      presence_(presence),
      loot_(loot),
      quests_(quests),
      data_(data),
      plan_(places_.sluice()),
      random_(random),
      next_run_(world_.now()) {
    portals.add(plan_.entry.portal, [this](Visitor& visitor) { return enter(visitor); });
    portals.add(plan_.exit_portal, [this](Visitor& visitor) { return leave(visitor); });
    connections_.push_back(world_.joined.connect([this](Visitor& visitor) { arrive(visitor); }));
    connections_.push_back(
        world_.left.connect([this](Visitor& visitor) { world_.tables.sluice.erase(visitor.actor); }));
    connections_.push_back(world_.beating.connect([this] {
        for (const auto& run : runs_) beat(*run);
        std::erase_if(runs_, [](const auto& run) { return run->over; });
    }));
}

Sluice::Run* Sluice::run_of(std::int64_t account) {
    const auto found = std::ranges::find_if(runs_, [&](const auto& run) { return run->members.contains(account); });
    return found == runs_.end() ? nullptr : found->get();
}

std::vector<Sluice::Expedition> Sluice::expeditions() const {
    std::vector<Expedition> list;
    for (const auto& run : runs_)
        list.push_back({.id = fmt::format("sluice-{}", run->id),
                        .name = fmt::format("{} {}", plan_.name, run->slot + 1),
                        .area = plan_.place(run->slot).id,
                        .spawn = checkpoint(*run),
                        .status = run->completed  ? "cleared"
                                  : at_boss(*run) ? "at the Foreman"
                                                  : fmt::format("gate {} of {}", run->stage + 1, data_.packs.size()),
                        .members = run->members.size()});
    return list;
}

Point Sluice::checkpoint(const Run& run) const {
    return Point::at({plan_.origin(run.slot), 0, run.stage == 0 ? plan_.spawn_z : gate(run.stage - 1) + 1.5});
}

Point Sluice::outside() const { return Point::at(plan_.entry.place + engine::Vec2(0, 1.5)); }

Result<void> Sluice::enter(Visitor& visitor) {
    Fighter& leader = *fighters_.find(visitor.actor);
    if (slot_of(leader) >= 0) return {};  // a friend was faster, and has taken them along
    const Point& place = fighters_.place_of(leader);
    if (distance_between(place, Point::at(plan_.entry.place)) > plan_.entry.radius + 1) return Error{"Come closer"};
    if (const auto allowed = fighters_.may_go_in(leader); !allowed) return allowed;

    std::vector<Fighter*> group = {&leader};
    Run* run = run_of(visitor.account);
    if (run && run->completed) run = nullptr;  // once cleared it is for those who are still in it
    for (const std::string& actor : parties_.companions_of(visitor.actor)) {
        Fighter* companion = fighters_.find(actor);
        if (!companion || companion == &leader) continue;
        // Those of the square may just have left somebody else's.
        if (Run* const theirs = run_of(companion->account);
            !run && companion->is_player() && theirs && !theirs->completed)
            run = theirs;
        if (fighters_.may_go_in(*companion) && presence_.pastime(companion->account).empty() &&
            distance_between(fighters_.place_of(*companion), place) <= game::SluicePlan::comes_along)
            group.push_back(companion);
    }
    if (run && !has_room(*run, group)) {  // whoever belongs to it goes on there, without those who don't
        std::vector<Fighter*> known = group;
        std::erase_if(known, [run](const Fighter* each) { return !run->members.contains(each->account); });
        if (run->members.contains(visitor.account) && has_room(*run, known))
            group = std::move(known);
        else
            run = nullptr;
    }
    const bool begins = !run;
    if (begins) run = begin();
    if (!run) return Error{"All sluices busy. Try in a minute"};
    for (Fighter* fighter : group) bring(*run, *fighter, world_.tables.players.find(fighter->actor)->name);
    if (begins) go_on(*run);
    tell(*run);
    return {};
}

// For no more than a party has: else one who goes in and out could lead a crowd to the reward.
bool Sluice::has_room(const Run& run, const std::vector<Fighter*>& group) const {
    std::size_t together = group.size();
    fighters_.each([&](Fighter& fighter) {
        together += is_here(run, fighter) && std::ranges::find(group, &fighter) == group.end();
    });
    return together <= Parties::largest;
}

Sluice::Run* Sluice::begin() {
    int slot = 0;
    while (std::ranges::any_of(runs_, [slot](const auto& other) { return other->slot == slot; })) ++slot;
    if (slot >= plan_.slots) {
        const auto idlest = std::ranges::min_element(runs_, {}, [](const auto& run) { return run->fought_at; });
        if (world_.now() - (*idlest)->fought_at < idle_msec) return nullptr;
        slot = (*idlest)->slot;
        end(**idlest);
        runs_.erase(idlest);
    }
    Run& run = *runs_.emplace_back(std::make_unique<Run>());
    run.id = next_run_++;
    run.slot = slot;
    run.fought_at = world_.now();
    run.ground = std::make_unique<Ground>(plan_.place(slot).bounds.grown(-wall));
    for (game::Hull& thing : plan_.props(plan_.origin(slot))) run.ground->add(std::move(thing));
    return &run;
}

void Sluice::bring(Run& run, Fighter& fighter, std::string name) {
    for (const auto& other : runs_)
        if (other.get() != &run) other->members.erase(fighter.account);
    run.members[fighter.account] = {.name = std::move(name), .inside = true, .seen_at = world_.now()};
    fighters_.revives_at(fighter, checkpoint(run));
    fighters_.move(fighter, checkpoint(run));
}

Result<void> Sluice::leave(Visitor& visitor) {
    Fighter& fighter = *fighters_.find(visitor.actor);
    if (slot_of(fighter) < 0) return Error{"Come closer"};
    if (!fighter.alive()) return Error{"Wait until you're back on your feet"};
    fighters_.revives_at(fighter, {});
    fighters_.move(fighter, outside());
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
    if (slot_of(fighter) >= 0) {
        if (run && is_here(*run, fighter)) {
            fighters_.revives_at(fighter, checkpoint(*run));
            reward(*run, fighter);
        } else {
            fighters_.move(fighter, outside());
        }
    }
    world_.tables.sluice.put({{visitor.actor, run ? run->told : "{}"}});
}

void Sluice::beat(Run& run) {
    const std::int64_t now = world_.now();
    bool anyone = false;
    for (auto& [account, member] : run.members) {
        const Fighter* fighter = fighters_.find(account);
        if (fighter) {
            member.inside = is_here(run, *fighter);
            member.seen_at = now;
        }
        if (account < 0 || !member.inside || !presence_.is_here(account)) continue;
        if (fighter && fighters_.is_away(*fighter)) continue;
        anyone = true;
        if (fighter) run.fought_at = std::max(run.fought_at, fighter->fought_at);
    }
    if (anyone) run.empty_since = 0;
    if (!anyone && !run.empty_since) run.empty_since = now;
    if (!anyone && now - run.empty_since >= empty_msec) return end(run);
    const bool fallen = !run.completed && std::ranges::none_of(run.mobs, &Mob::alive);
    if (!fallen) run.fallen_since = 0;
    if (fallen && !run.fallen_since) run.fallen_since = now;
    if (fallen && now - run.fallen_since >= falls_msec) go_on(run);
    tell(run);
}

void Sluice::end(Run& run) {
    for (const Mob* mob : run.mobs) slimes_.remove(*mob);
    run.mobs.clear();
    for (const auto& [account, member] : run.members) {
        Fighter* fighter = fighters_.find(account);
        if (!fighter) continue;
        world_.tables.sluice.put({{fighter->actor, "{}"}});
        if (!fighter->is_player() || !is_here(run, *fighter)) continue;
        fighters_.revives_at(*fighter, {});
        fighters_.move(*fighter, outside());
    }
    run.members.clear();
    run.over = true;
}

void Sluice::go_on(Run& run) {
    const bool begun = !run.mobs.empty();
    for (const Mob* mob : run.mobs) slimes_.remove(*mob);
    run.mobs.clear();
    if (at_boss(run) && begun) return complete(run);
    if (begun && ++run.wave == data_.packs[run.stage].size()) {
        run.wave = 0;
        ++run.stage;
        for (const auto& [account, member] : run.members) {
            Fighter* fighter = fighters_.find(account);
            if (!fighter || !is_here(run, *fighter)) continue;
            fighters_.heal(*fighter, fighter->max_health, fighters_.most_mana(), fighter->actor);
            fighters_.revives_at(*fighter, checkpoint(run));
        }
    }
    run.size = strength_of(run);  // friends may have come or gone
    places_.shut_gates(run.slot, run.stage);
    if (at_boss(run)) {
        run.ground->wall_off(static_cast<float>(plan_.middle_z - plan_.depth / 2) + wall);
        return send(run, data_.boss, 0, 1);
    }
    run.ground->wall_off(gate(run.stage) + wall);
    const Wave& wave = data_.packs[run.stage][run.wave];
    for (std::size_t i = 0; i < wave.size(); ++i) send(run, wave[i], i, wave.size());
}

// Those of the square count half.
int Sluice::strength_of(const Run& run) const {
    int halves = 0;
    for (const auto& [account, member] : run.members)
        if (const Fighter* fighter = fighters_.find(account); fighter && is_here(run, *fighter))
            halves += fighter->is_player() ? 2 : 1;
    return std::max(1, (halves + 1) / 2);
}

// The first wave waits halfway to the gate in groups of up to three, the second comes out from under the gate.
void Sluice::send(Run& run, const std::string& kind, std::size_t number, std::size_t of) {
    Point place = Point::at({plan_.origin(run.slot), 0, plan_.foreman.z});
    if (!at_boss(run)) {
        const float end = gate(run.stage);
        const float begin = run.stage == 0 ? static_cast<float>(plan_.spawn_z) : gate(run.stage - 1);
        const std::size_t groups = (of + 2) / 3, group = number / 3;
        place.x += (static_cast<float>(group) - static_cast<float>(groups - 1) / 2) * 6.5f;
        place.x += (static_cast<float>(number % 3) - 1) * 1.3f;
        place.z = run.wave == 0 ? (begin + end) / 2 : end + 3;
        place.z += number % 3 == 1 ? -1.2f : 0;
    }
    const std::string id =
        fmt::format("run:{}:{}:sluice:{}:{}:{}", kind, run.id * 100 + static_cast<std::int64_t>(run.wave * 20 + number),
                    run.slot, run.size, run.stage);
    const double health = 1 + (run.size - 1) * plan_.health_per_extra_player;
    run.mobs.push_back(&slimes_.add(id, {kind, place}, {run.ground.get(), data_.notices_at, threats}, health));
}

void Sluice::complete(Run& run) {
    run.completed = true;
    run.stone = data_.stones[static_cast<std::size_t>(random_.integer(0, std::ssize(data_.stones) - 1))];
    for (auto& [account, member] : run.members) {
        member.inside &= account < 0 || world_.now() - member.seen_at < cut_off_msec;
        member.is_owed = account > 0 && member.inside;
        if (Fighter* fighter = fighters_.find(account)) reward(run, *fighter);
    }
    // Nobody comes back into a cleared one.
    std::erase_if(run.members, [this](const auto& each) {
        const auto& [account, member] = each;
        const Fighter* fighter = fighters_.find(account);
        if (fighter && !member.inside) world_.tables.sluice.put({{fighter->actor, "{}"}});
        return !member.inside;
    });
}

void Sluice::reward(Run& run, Fighter& fighter) {
    if (!std::exchange(run.members[fighter.account].is_owed, false)) return;
    for (const auto& [kind, count] : data_.items) loot_.give(fighter, kind, "", count);
    loot_.give(fighter, run.stone, "");
    fighters_.reward(fighter, data_.experience);
    quests_.count(fighter, "sluice");
}

void Sluice::tell(Run& run) {
    std::size_t remaining = 0;
    int boss_health = 0, boss_most = 0;
    for (const Mob* mob : run.mobs) {
        remaining += mob->alive();
        boss_health += mob->health;
        boss_most += mob->max_health;
    }
    const bool boss = at_boss(run);
    if (!boss)
        for (std::size_t wave = run.wave + 1; wave < data_.packs[run.stage].size(); ++wave)
            remaining += data_.packs[run.stage][wave].size();
    Json roster = Json::array();
    for (const auto& [account, member] : run.members)
        roster.push_back({{"name", member.name}, {"online", presence_.is_here(account)}});
    const Json state = {{"id", fmt::format("sluice-{}", run.id)},
                        {"stage", run.stage},
                        {"remaining", boss ? 0 : remaining},
                        {"bossHealth", boss ? boss_health : 0},
                        {"bossMaxHealth", boss ? boss_most : 0},
                        {"completed", run.completed},
                        {"roster", roster}};
    run.told = engine::write_json(state);
    for (const auto& [account, member] : run.members)
        if (const Fighter* fighter = fighters_.find(account)) world_.tables.sluice.put({{fighter->actor, run.told}});
}

}  // namespace local_world
