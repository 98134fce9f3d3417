#include "local_world/rules/slimes.h"

namespace local_world {
namespace {

constexpr float body = 0.5f;            // metres that a slime needs around its middle
constexpr float personal_space = 1.1f;  // between it and people or its like
constexpr float wakes_within = 24;      // of people; nobody sees the others
constexpr float leash = 14;             // from home
constexpr float neighbourhood = 2.5f;   // whoever lives within it helps
constexpr float stroll = 1.6f;          // around its place
constexpr float reborn_away_from_people = 4;
constexpr float low = 0.4f;           // whoever is higher than this is above the blow
constexpr float closes_in_to = 0.8f;  // of its reach

constexpr std::int64_t crouch_msec = 120, flight_msec = 360;
constexpr std::int64_t charge_msec = 200;
constexpr std::int64_t dazed_msec = 800, flees_msec = 3000, dead_msec = 20'000, forgets_msec = 8000;

}  // namespace

engine::Result<Slimes::Data> Slimes::Data::load(const engine::Package& package) {
    engine::Documents documents(package);
    Data data;
    documents.read("world-mobs-dor119-v1.json", [&](const engine::JsonReader& read) {
        for (const engine::JsonReader& each : read["profiles"].members()) {
            const engine::JsonReader profile = each["profile"];
            Kind& kind = data.kinds[each.key()];
            kind.name = profile["name"].text();
            kind.health = static_cast<int>(profile["maxHealth"].integer());
        }
        return 0;
    });
    documents.read("local-world/fights.json", [&](const engine::JsonReader& read) {
        const auto real = [](const engine::JsonReader& value) { return static_cast<float>(value.number()); };
        for (const engine::JsonReader& each : read["slimes"].members()) {
            if (!data.kinds.contains(each.key())) each.refuse("has no profile in world-mobs-dor119-v1.json");
            Kind& kind = data.kinds[each.key()];
            kind.spoils = {static_cast<int>(each["experience"].integer()), each["hpPotion"].number(),
                           each["manaPotion"].number(), each["gear"].number()};
            kind.poise = static_cast<int>(each["poise"].integer());
            kind.damage = static_cast<int>(each["damage"].integer());
            kind.angle = real(each["degrees"]);
            kind.reach = real(each["reach"]);
            kind.charge = each.has("charge") ? real(each["charge"]) : 0;
            kind.notices_at = each.has("noticesAt") ? real(each["noticesAt"]) : 0;
            kind.flees_below = each.has("fleesBelow") ? each["fleesBelow"].number() : 0;
            kind.warning_msec = each["warningMs"].integer();
            kind.rest_msec = each["restMs"].integer();
            kind.again_msec = each["againMs"].integer();
        }
        const std::vector<double> origin = read["origin"].numbers(2);
        for (const engine::JsonReader& each : read["places"].members()) {
            if (!data.kinds.contains(each.key())) each.refuse("is no slime");
            for (const engine::JsonReader& place : each.items()) {
                const std::vector<double> at = place.numbers(2);
                data.homes.push_back(
                    {each.key(), {static_cast<float>(origin[0] + at[0]), 0, static_cast<float>(origin[1] + at[1])}});
            }
        }
        return 0;
    });
    return documents.done(std::move(data));
}

Slimes::Slimes(World& world, Foes& foes, Fighters& fighters, const Ground& ground, const Data& data,
               engine::Random random)
    : world_(world), foes_(foes), fighters_(fighters), ground_(ground), data_(data), random_(random) {
    world_.transact([&] {
        for (const Home& home : data_.homes) {
            const Kind& kind = data_.kinds.at(home.kind);
            Foe& foe = foes_.add({.id = fmt::format("meadow:{}:{}", home.kind, slimes_.size()),
                                  .name = kind.name,
                                  .spoils = kind.spoils,
                                  .place = home.place,
                                  .rotation = static_cast<float>(random_.between(-3, 3)),
                                  .max_health = kind.health,
                                  .max_poise = kind.poise});
            slimes_.push_back({.foe = &foe, .kind = &kind, .home = home.place});
        }
    });
    connections_.push_back(foes.was_struck.connect([this](Foe& foe) { was_struck(foe); }));
    connections_.push_back(foes.fell.connect([this](Foe& foe) { has_died(foe); }));
    connections_.push_back(world.beating.connect([this] { beat(); }));
}

void Slimes::beat() {
    people_.clear();
    fighters_.each([this](Fighter& fighter) { people_.push_back({&fighter, fighters_.place_of(fighter)}); });
    for (Slime& slime : slimes_) live(slime);
}

void Slimes::live(Slime& slime) {
    const std::int64_t now = world_.now();
    Foe& foe = *slime.foe;
    const float nearest = nearest_person(foe.place);
    if (slime.mood == Mood::dead) {
        if (now < slime.until || nearest_person(slime.home) < reborn_away_from_people) return;
        foe.place = slime.home;
        slime = {.foe = &foe, .kind = slime.kind, .home = slime.home, .hops_at = now + 1000, .dazed_at = foe.broken_at};
        return foes_.rebirth(foe);
    }
    if (nearest > wakes_within) return sleep(slime);
    if (slime.hop) return move(slime);
    if (foe.broken_at > slime.dazed_at) {
        slime.dazed_at = foe.broken_at;
        slime.mood = Mood::resting;
        slime.until = foe.broken_at + dazed_msec;
    }
    if (slime.mood == Mood::warning) {
        if (now >= slime.until) strike(slime);
        return;
    }
    if (slime.mood == Mood::resting && now < slime.until) return;

    const Person* prey = prey_of(slime);
    if (distance_between(foe.place, slime.home) > leash) prey = nullptr;
    if (!prey) return slime.mood == Mood::calm ? idle(slime) : go_home(slime);
    slime.prey = prey->fighter->actor;
    if (slime.mood == Mood::fleeing && now < slime.until) return flee(slime, *prey);
    if (!slime.has_fled && foe.health < slime.kind->flees_below * foe.max_health) {
        slime.has_fled = true;
        slime.mood = Mood::fleeing;
        slime.until = now + flees_msec;
        return flee(slime, *prey);
    }
    slime.mood = Mood::hunting;
    hunt(slime, *prey);
}

// Nobody sees it: it is at home again, and well.
void Slimes::sleep(Slime& slime) {
    Foe& foe = *slime.foe;
    if (slime.mood == Mood::calm && foe.health == foe.max_health) return;
    foes_.call_off(foe);
    foe.place = slime.home;
    slime = {.foe = &foe, .kind = slime.kind, .home = slime.home, .dazed_at = foe.broken_at};
    foes_.heal(foe);
}

void Slimes::move(Slime& slime) {
    const std::int64_t now = world_.now();
    const Hop& hop = *slime.hop;
    if (now <= hop.leaves_at) return;
    const float way = std::min(1.f, static_cast<float>(now - hop.leaves_at) /
                                        static_cast<float>(std::max<std::int64_t>(1, hop.lands_at - hop.leaves_at)));
    slime.foe->place = {std::lerp(hop.from.x, hop.to.x, way), hop.to.y, std::lerp(hop.from.z, hop.to.z, way)};
    if (way >= 1) slime.hop.reset();
    foes_.tell(*slime.foe);
}

bool Slimes::jump(Slime& slime, float yaw, float metres, std::int64_t still_msec) {
    const std::int64_t now = world_.now();
    if (now < slime.hops_at) return false;
    for (const float turn : {0.f, 35.f, -35.f, 70.f, -70.f}) {
        const float way = turned(yaw + turn * degree);
        const Place to = ahead(slime.foe->place, way, metres);
        if (!is_free(slime, to)) continue;
        slime.hop = Hop{slime.foe->place, to, now + crouch_msec, now + crouch_msec + flight_msec};
        slime.hops_at = slime.hop->lands_at + still_msec;
        slime.foe->rotation = way;
        slime.foe->hop_at = now;
        foes_.tell(*slime.foe);
        return true;
    }
    slime.hops_at = now + still_msec;
    return false;
}

void Slimes::idle(Slime& slime) {
    if (world_.now() < slime.hops_at) return;
    const bool strayed = distance_between(slime.foe->place, slime.home) > stroll;
    const auto yaw =
        strayed ? yaw_between(slime.foe->place, slime.home) : static_cast<float>(random_.between(-3.14, 3.14));
    jump(slime, yaw, static_cast<float>(random_.between(0.4, 0.9)), random_.integer(1500, 5000));
}

void Slimes::go_home(Slime& slime) {
    Foe& foe = *slime.foe;
    slime.prey.clear();
    if (foe.health < foe.max_health || !foe.attackers.empty()) foes_.heal(foe);
    const float away = distance_between(foe.place, slime.home);
    if (away <= stroll) {
        slime.mood = Mood::calm;
        slime.has_fled = false;
        return;
    }
    jump(slime, yaw_between(foe.place, slime.home), std::min(away, 1.5f), random_.integer(150, 300));
}

void Slimes::hunt(Slime& slime, const Person& prey) {
    const std::int64_t now = world_.now();
    const float away = distance_between(slime.foe->place, prey.place);
    const bool in_reach = away <= slime.kind->reach * closes_in_to;
    const bool waits = is_threatened(slime.prey);
    if (in_reach && !waits && now >= slime.strikes_at) return warn(slime, prey);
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
    foe.rotation = yaw_between(foe.place, prey.place);
    slime.aim = {foe.place, foe.rotation, slime.kind->reach, slime.kind->angle, 0};
    slime.mood = Mood::warning;
    slime.until = world_.now() + slime.kind->warning_msec;
    foes_.tell(foe);
    foes_.warn(foe, slime.aim, slime.until);
}

void Slimes::strike(Slime& slime) {
    const std::int64_t now = world_.now();
    const Kind& kind = *slime.kind;
    Foe& foe = *slime.foe;
    foes_.call_off(foe);
    for (const Person& person : people_)
        if (slime.aim.covers(person.place) && person.place.y - foe.place.y <= low)
            fighters_.wound(*person.fighter, {.by = foe.id, .from = foe.place, .damage = kind.damage});
    slime.mood = Mood::resting;
    slime.until = now + kind.rest_msec;
    slime.strikes_at = now + kind.again_msec + random_.integer(0, 500);
    if (kind.charge <= 0) return;
    for (float way = kind.charge; way > 0.5f; way -= 0.5f) {
        const Place to = ahead(foe.place, slime.aim.yaw, way);
        if (!is_free(slime, to)) continue;
        slime.hop = Hop{foe.place, to, now, now + charge_msec};
        break;
    }
}

void Slimes::notice(Slime& slime, const std::string& actor) {
    if (slime.mood != Mood::calm) return;
    slime.mood = Mood::hunting;
    slime.prey = actor;
    slime.hops_at = 0;
    slime.strikes_at = std::max(slime.strikes_at, world_.now() + random_.integer(250, 600));
}

void Slimes::was_struck(const Foe& foe) {
    const std::string& actor = foe.attackers.back().actor;
    const auto struck = std::ranges::find(slimes_, &foe, &Slime::foe);
    if (struck == slimes_.end()) return;
    for (Slime& slime : slimes_)
        if (&slime == &*struck || (slime.kind->notices_at == 0 && slime.foe->alive() &&
                                   distance_between(slime.foe->place, foe.place) <= neighbourhood))
            notice(slime, actor);
}

void Slimes::has_died(const Foe& foe) {
    const auto found = std::ranges::find(slimes_, &foe, &Slime::foe);
    if (found == slimes_.end()) return;
    found->mood = Mood::dead;
    found->hop.reset();
    found->until = world_.now() + dead_msec;
}

// Whoever struck it last, then the nearest who did, then whom it noticed.
const Slimes::Person* Slimes::prey_of(const Slime& slime) const {
    const Foe& foe = *slime.foe;
    const auto in_sight = [&](const Person* person) {
        return person && person->fighter->alive() && distance_between(person->place, slime.home) <= leash + 2;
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
    if (!nearest) consider(person(slime.prey));
    if (!nearest && slime.kind->notices_at > 0)
        for (const Person& person : people_)
            if (distance_between(person.place, foe.place) <= slime.kind->notices_at &&
                fighters_.can_be_struck(*person.fighter))
                consider(&person);
    return nearest;
}

const Slimes::Person* Slimes::person(const std::string& actor) const {
    const auto found = std::ranges::find_if(people_, [&](const Person& each) { return each.fighter->actor == actor; });
    return found == people_.end() ? nullptr : &*found;
}

float Slimes::nearest_person(const Place& place) const {
    float nearest = INFINITY;  // squared, until the end
    for (const Person& person : people_) {
        const float x = person.place.x - place.x, z = person.place.z - place.z;
        nearest = std::min(nearest, x * x + z * z);
    }
    return std::sqrt(nearest);
}

bool Slimes::is_threatened(const std::string& actor) const {
    return std::ranges::any_of(slimes_,
                               [&](const Slime& slime) { return slime.mood == Mood::warning && slime.prey == actor; });
}

bool Slimes::is_free(const Slime& slime, const Place& place) const {
    const auto too_near = [&](const Place& other) { return distance_between(other, place) < personal_space; };
    return ground_.is_free(place, body) &&
           std::ranges::none_of(people_, [&](const Person& person) { return too_near(person.place); }) &&
           std::ranges::none_of(slimes_, [&](const Slime& other) {
               return &other != &slime && other.foe->alive() && too_near(other.hop ? other.hop->to : other.foe->place);
           });
}

}  // namespace local_world
