#include "local_world/rules/slimes.h"

#include "game/fighting/potions.h"

namespace local_world {
namespace {

constexpr float clearance = 0.5f;       // metres that a slime needs around its middle
constexpr float personal_space = 1.1f;  // between it and people or its like
constexpr float wakes_within = 24;      // of people; nobody sees the others
constexpr float leash = 14;             // from home
constexpr float neighbourhood = 2.5f;   // whoever lives within it helps
constexpr float stroll = 1.6f;          // around its place
constexpr float reborn_away_from_people = 4;
constexpr float closes_in_to = 0.8f;  // of its reach

constexpr std::int64_t charge_msec = 200;
constexpr std::int64_t dazed_msec = 800, flees_msec = 3000, dead_msec = 20'000, forgets_msec = 8000;

}  // namespace

engine::Result<Slimes::Data> Slimes::Data::load(const engine::Package& package) {
    engine::Documents documents(package);
    Data data;
    const auto real = [](const engine::JsonReader& from, std::string_view key) {
        return from.has(key) ? static_cast<float>(from[key].number()) : 0;
    };
    const float body = documents.read("contact-adapter-v19.json",
                                      [&](const engine::JsonReader& read) { return real(read, "slimeRadius"); });
    const auto potions = documents.load<game::Potions>();
    const auto kind_of = [&](const engine::JsonReader& read) {
        Kind kind{.poise = static_cast<int>(read["poise"].integer()),
                  .body = read.has("body") ? real(read, "body") : body,
                  .spoils = {static_cast<int>(read["experience"].integer()), {}, read["gear"].number()},
                  .notices_at = real(read, "noticesAt"),
                  .flees_below = real(read, "fleesBelow")};
        for (const engine::JsonReader& chance : read["potions"].members()) {
            if (!potions.find(chance.key())) chance.refuse("is no potion");
            kind.spoils.potions[chance.key()] = chance.number();
        }
        for (const engine::JsonReader& attack : read["attacks"].items())
            kind.attacks.push_back({.angle = real(attack, "degrees"),
                                    .reach = real(attack, "reach"),
                                    .charge = real(attack, "charge"),
                                    .damage = static_cast<int>(attack["damage"].integer()),
                                    .knocks_down = attack.has("knocksDown") && attack["knocksDown"].boolean(),
                                    .warning_msec = attack["warningMs"].integer(),
                                    .rest_msec = attack["restMs"].integer(),
                                    .again_msec = attack["againMs"].integer()});
        if (kind.attacks.empty()) read["attacks"].refuse("is empty");
        return kind;
    };
    documents.read("local-world/fights.json", [&](const engine::JsonReader& read) {
        // Some are others in other colours.
        for (const engine::JsonReader& each : read["slimes"].members())
            data.kinds[each.key()] = each.has("like") ? data.kinds[each["like"].text()] : kind_of(each);
        for (const engine::JsonReader& each : read["places"].members()) {
            if (!data.kinds.contains(each.key())) each.refuse("is no slime");
            for (const engine::JsonReader& place : each.items())
                data.homes.push_back({each.key(), meadow_place(read, place.vec2())});
        }
    });
    documents.read("world-mobs-dor119-v1.json", [&](const engine::JsonReader& read) {
        for (auto& [key, kind] : data.kinds) {
            const engine::JsonReader profile = read["profiles"][key]["profile"];
            kind.name = profile["name"].text();
            kind.health = static_cast<int>(profile["maxHealth"].integer());
        }
    });
    return documents.done(std::move(data));
}

Slimes::Slimes(World& world, Foes& foes, Fighters& fighters, const Ground& ground, const Data& data,
               engine::Random random)
    : world_(world), foes_(foes), fighters_(fighters), data_(data), random_(random) {
    world_.transact([&] {
        for (const Home& home : data_.homes) {
            const Kind& kind = data_.kinds.at(home.kind);
            settle(fmt::format("meadow:{}:{}", home.kind, slimes_.size()), home, {&ground, kind.notices_at},
                   kind.health);
        }
    });
    connections_.push_back(foes.was_struck.connect([this](Foe& foe) { was_struck(foe); }));
    connections_.push_back(foes.fell.connect([this](Foe& foe) { has_died(foe); }));
    connections_.push_back(world.beating.connect([this] { beat(); }));
}

Slimes::Slime& Slimes::settle(std::string id, const Home& home, const Haunt& haunt, int health) {
    const Kind& kind = data_.kinds.at(home.kind);
    Foe& foe = foes_.add({.id = std::move(id),
                          .name = kind.name,
                          .spoils = kind.spoils,
                          .place = home.place,
                          .rotation = static_cast<float>(random_.between(-3, 3)),
                          .body = kind.body,
                          .max_health = health,
                          .max_poise = kind.poise});
    return slimes_.emplace_back(Slime{.foe = &foe, .kind = &kind, .home = home.place, .haunt = haunt});
}

const Foe& Slimes::add(std::string id, const Home& home, const Haunt& haunt, double health_factor) {
    const auto health = static_cast<int>(std::lround(data_.kinds.at(home.kind).health * health_factor));
    Slime& slime = settle(std::move(id), home, haunt, health);
    slime.reborn = false;
    return *slime.foe;
}

void Slimes::remove(const Foe& foe) {
    std::erase_if(slimes_, [&foe](const Slime& slime) { return slime.foe == &foe; });
    foes_.remove(foe);
}

void Slimes::rise(Foe& foe) {
    foes_.call_off(foe);
    begin_anew(*std::ranges::find(slimes_, &foe, &Slime::foe));
    foes_.rebirth(foe);
}

std::optional<Slimes::Glance> Slimes::glance(const Foe& foe) const {
    const auto slime = std::ranges::find(slimes_, &foe, &Slime::foe);
    if (slime == slimes_.end()) return std::nullopt;
    constexpr const char* moods[] = {"calm", "hunting", "warning", "resting", "fleeing", "dead"};
    const bool comes_back = slime->life.mood == Mood::dead && slime->reborn;
    return Glance{moods[static_cast<std::size_t>(slime->life.mood)], slime->attack().damage,
                  comes_back ? slime->life.until : 0};
}

void Slimes::beat() {
    people_.clear();
    fighters_.each([this](Fighter& fighter) { people_.push_back({&fighter, fighters_.place_of(fighter)}); });
    for (Slime& slime : slimes_) live(slime);
}

void Slimes::live(Slime& slime) {
    const std::int64_t now = world_.now();
    Foe& foe = *slime.foe;
    Slime::Life& life = slime.life;
    if (life.mood == Mood::dead) {
        if (!slime.reborn || now < life.until || is_anyone_near(slime.home, reborn_away_from_people)) return;
        return rise(foe);
    }
    if (!is_anyone_near(foe.place, wakes_within)) {
        if (life.mood == Mood::calm && (foe.health == foe.max_health || !slime.reborn)) return;
        foes_.call_off(foe);  // nobody sees it: it is at home again, and well
        begin_anew(slime);
        return slime.reborn ? foes_.heal(foe) : foes_.tell(foe);  // visitors keep their wounds
    }
    if (life.hop) return move(slime);
    if (foe.broken_at > life.dazed_at) {
        life.dazed_at = foe.broken_at;
        life.mood = Mood::resting;
        life.until = foe.broken_at + dazed_msec;
    }
    if (life.mood == Mood::warning) {
        if (now >= life.until) strike(slime);
        return;
    }
    if (life.mood == Mood::resting && now < life.until) return;

    const Person* prey = distance_between(foe.place, slime.home) > leash ? nullptr : prey_of(slime);
    if (!prey) return life.mood == Mood::calm ? idle(slime) : go_home(slime);
    life.prey = prey->fighter->actor;
    if (life.mood == Mood::fleeing && now < life.until) return flee(slime, *prey);
    if (!life.has_fled && foe.health < slime.kind->flees_below * foe.max_health) {
        life.has_fled = true;
        life.mood = Mood::fleeing;
        life.until = now + flees_msec;
        return flee(slime, *prey);
    }
    life.mood = Mood::hunting;
    hunt(slime, *prey);
}

void Slimes::begin_anew(Slime& slime) {
    slime.foe->place = slime.home;
    slime.life = {.hops_at = world_.now() + 1000, .dazed_at = slime.foe->broken_at};
}

void Slimes::move(Slime& slime) {
    const std::int64_t now = world_.now();
    if (now <= slime.life.hop->leaves_at) return;
    slime.foe->place = slime.life.hop->at(now);
    if (now >= slime.life.hop->lands_at) slime.life.hop.reset();
    foes_.tell(*slime.foe);
}

bool Slimes::jump(Slime& slime, float yaw, float metres, std::int64_t still_msec) {
    const std::int64_t now = world_.now();
    if (now < slime.life.hops_at) return false;
    for (const float turn : {0.f, 35.f, -35.f, 70.f, -70.f}) {
        const float way = turned(yaw + turn * degree);
        const Place to = ahead(slime.foe->place, way, metres);
        if (!is_free(slime, to)) continue;
        slime.life.hop = Hop(slime.foe->place, to, now);
        slime.life.hops_at = slime.life.hop->lands_at + still_msec;
        slime.foe->rotation = way;
        slime.foe->hop_at = now;
        foes_.tell(*slime.foe);
        return true;
    }
    slime.life.hops_at = now + still_msec;
    return false;
}

void Slimes::idle(Slime& slime) {
    if (world_.now() < slime.life.hops_at) return;
    const bool strayed = distance_between(slime.foe->place, slime.home) > stroll;
    const auto yaw =
        strayed ? yaw_between(slime.foe->place, slime.home) : static_cast<float>(random_.between(-3.14, 3.14));
    jump(slime, yaw, static_cast<float>(random_.between(0.4, 0.9)), random_.integer(1500, 5000));
}

void Slimes::go_home(Slime& slime) {
    Foe& foe = *slime.foe;
    slime.life.prey.clear();
    if (!slime.reborn)
        foe.attackers.clear();  // visitors keep their wounds
    else if (foe.health < foe.max_health || !foe.attackers.empty())
        foes_.heal(foe);
    const float away = distance_between(foe.place, slime.home);
    if (away <= stroll) {
        slime.life.mood = Mood::calm;
        slime.life.has_fled = false;
        return;
    }
    jump(slime, yaw_between(foe.place, slime.home), std::min(away, 1.5f), random_.integer(150, 300));
}

void Slimes::hunt(Slime& slime, const Person& prey) {
    const float away = distance_between(slime.foe->place, prey.place);
    const bool in_reach = away <= slime.attack().reach * closes_in_to;
    if (in_reach && world_.now() >= slime.life.strikes_at && threats_to(slime.life.prey) < slime.haunt.threats)
        return warn(slime, prey);
    const float gap = away - personal_space - 0.1f;
    if (in_reach || gap < 0.3f) return;
    jump(slime, yaw_between(slime.foe->place, prey.place), std::min(gap, static_cast<float>(random_.between(1.2, 1.5))),
         random_.integer(400, 550));
}

void Slimes::flee(Slime& slime, const Person& from) {
    jump(slime, yaw_between(from.place, slime.foe->place), static_cast<float>(random_.between(1.2, 1.5)),
         random_.integer(100, 250));
}

void Slimes::warn(Slime& slime, const Person& prey) {
    Foe& foe = *slime.foe;
    const Attack& attack = slime.attack();
    foe.rotation = yaw_between(foe.place, prey.place);
    slime.life.aim = {foe.place, foe.rotation, attack.reach, attack.angle, 0};
    slime.life.mood = Mood::warning;
    slime.life.until = world_.now() + attack.warning_msec;
    foe.attack_at = attack.angle >= 360 ? -world_.now() : world_.now();  // below 0: a ring
    foes_.tell(foe);
    foes_.warn(foe, slime.life.aim, slime.life.until);
}

void Slimes::strike(Slime& slime) {
    const std::int64_t now = world_.now();
    const Attack& attack = slime.attack();
    Foe& foe = *slime.foe;
    foes_.call_off(foe);
    for (const Person& person : people_)
        if (slime.life.aim.covers(person.place) && !slime.haunt.ground->is_airborne(person.place))
            fighters_.wound(*person.fighter, {foe.id, foe.place, attack.damage, attack.knocks_down}, slime.life.aim);
    slime.life.mood = Mood::resting;
    slime.life.until = now + attack.rest_msec;
    slime.life.strikes_at = now + attack.again_msec + random_.integer(0, 500);
    ++slime.life.strikes;
    foe.attack_at = now;
    foes_.tell(foe);
    for (float way = attack.charge; way > 0.5f; way -= 0.5f) {
        const Place to = ahead(foe.place, slime.life.aim.yaw, way);
        if (!is_free(slime, to)) continue;
        slime.life.hop = Hop(foe.place, to, now, now + charge_msec);
        break;
    }
}

void Slimes::notice(Slime& slime, const std::string& actor) {
    if (slime.life.mood != Mood::calm) return;
    slime.life.mood = Mood::hunting;
    slime.life.prey = actor;
    slime.life.hops_at = 0;
    slime.life.strikes_at = std::max(slime.life.strikes_at, world_.now() + random_.integer(250, 600));
}

void Slimes::was_struck(const Foe& foe) {
    const std::string& actor = foe.attackers.back().actor;
    const auto struck = std::ranges::find(slimes_, &foe, &Slime::foe);
    if (struck == slimes_.end()) return;
    for (Slime& slime : slimes_)
        if (&slime == &*struck || (slime.haunt.notices_at == 0 && slime.foe->alive() &&
                                   distance_between(slime.foe->place, foe.place) <= neighbourhood))
            notice(slime, actor);
}

void Slimes::has_died(const Foe& foe) {
    const auto found = std::ranges::find(slimes_, &foe, &Slime::foe);
    if (found == slimes_.end()) return;
    found->life.mood = Mood::dead;
    found->life.hop.reset();
    found->life.until = world_.now() + dead_msec;
}

// Whoever struck it last, then the nearest who did, then whom it noticed.
const Slimes::Person* Slimes::prey_of(const Slime& slime) const {
    const Foe& foe = *slime.foe;
    const auto in_sight = [&](const Person* person) {
        return person && person->fighter->alive() && !person->fighter->gear.mounted &&
               !fighters_.is_away(*person->fighter) && distance_between(person->place, slime.home) <= leash + 2;
    };
    const std::int64_t now = world_.now();
    if (!foe.attackers.empty() && now - foe.attackers.back().last_at <= forgets_msec)
        if (const Person* last = person(foe.attackers.back().actor); in_sight(last)) return last;
    const Person* nearest = nullptr;
    const auto consider = [&](const Person* person) {
        if (in_sight(person) &&
            (!nearest || distance_between(person->place, foe.place) < distance_between(nearest->place, foe.place)))
            nearest = person;
    };
    for (const Foe::Attacker& attacker : foe.attackers) consider(person(attacker.actor));
    if (!nearest) consider(person(slime.life.prey));
    if (!nearest && slime.haunt.notices_at > 0)
        for (const Person& person : people_)
            if (distance_between(person.place, foe.place) <= slime.haunt.notices_at &&
                fighters_.can_be_struck(*person.fighter))
                consider(&person);
    return nearest;
}

const Slimes::Person* Slimes::person(const std::string& actor) const {
    const auto found = std::ranges::lower_bound(
        people_, actor, {}, [](const Person& each) -> const std::string& { return each.fighter->actor; });
    return found == people_.end() || found->fighter->actor != actor ? nullptr : &*found;
}

bool Slimes::is_anyone_near(const Place& place, float metres) const {
    return std::ranges::any_of(people_, [&](const Person& person) { return within(metres, person.place, place); });
}

int Slimes::threats_to(const std::string& actor) const {
    return static_cast<int>(std::ranges::count_if(
        slimes_, [&](const Slime& slime) { return slime.life.mood == Mood::warning && slime.life.prey == actor; }));
}

bool Slimes::is_free(const Slime& slime, const Place& place) const {
    const auto too_near = [&](const Place& other) { return within(personal_space, other, place); };
    return slime.haunt.ground->is_free(place, clearance) &&
           std::ranges::none_of(people_, [&](const Person& person) { return too_near(person.place); }) &&
           std::ranges::none_of(slimes_, [&](const Slime& other) {
               return &other != &slime && other.foe->alive() &&
                      too_near(other.life.hop ? other.life.hop->to : other.foe->place);
           });
}

}  // namespace local_world
