#include "local_world/rules/slimes.h"

#include "game/fighting/mob_kinds.h"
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
constexpr std::int64_t dazed_msec = 800, flees_msec = 3000, dead_msec = 20'000, hesitates_msec = 15'000,
                       forgets_msec = 8000;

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
    const auto mobs = documents.load<game::MobKinds>();
    const auto kind_of = [&](const engine::JsonReader& read) {
        Kind kind{.poise = static_cast<int>(read["poise"].integer()),
                  .spoils = {static_cast<int>(read["experience"].integer()), {}, read["gear"].number()},
                  .notices_at = real(read, "noticesAt"),
                  .flees_below = real(read, "fleesBelow"),
                  .stands = read.has("stands") && read["stands"].boolean()};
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
        for (const engine::JsonReader& each : read["slimes"].members()) {
            Kind& kind = data.kinds[each.key()];
            kind = each.has("like") ? data.kinds[each["like"].text()] : kind_of(each);
            kind.spoils.trove = each["finds"].text();
            if (!read["finds"].has(kind.spoils.trove)) each["finds"].refuse("names no finds");
            const auto known = mobs.all().find(each.key());
            if (known == mobs.all().end()) {
                each.refuse("is no kind of mob");
                continue;
            }
            kind.name = known->second.name;
            kind.health = static_cast<int>(known->second.health);
            kind.body = known->second.body > 0 ? static_cast<float>(known->second.body) : body;
            if (!each.has("places")) continue;
            for (const engine::JsonReader& place : each["places"].items())
                data.homes.push_back({each.key(), meadow_place(read, place.vec2())});
        }
    });
    return documents.done(std::move(data));
}

Slimes::Slimes(World& world, Mobs& mobs, Fighters& fighters, const Ground& ground, const Data& data,
               engine::Random random)
    : world_(world), mobs_(mobs), fighters_(fighters), data_(data), random_(random) {
    world_.transact([&] {
        for (const Home& home : data_.homes) {
            const Kind& kind = data_.kinds.at(home.kind);
            settle(fmt::format("meadow:{}:{}", home.kind, slimes_.size()), home, {&ground, kind.notices_at},
                   kind.health);
        }
    });
    connections_.push_back(mobs.was_struck.connect([this](Mob& mob, const Blow& blow) { was_struck(mob, blow); }));
    connections_.push_back(mobs.fell.connect([this](Mob& mob) { has_died(mob); }));
    connections_.push_back(world.beating.connect([this] { beat(); }));
}

Slimes::Slime& Slimes::settle(std::string id, const Home& home, const Haunt& haunt, int health) {
    const Kind& kind = data_.kinds.at(home.kind);
    Mob& mob = mobs_.add({.id = std::move(id),
                          .name = kind.name,
                          .spoils = kind.spoils,
                          .place = home.place,
                          .rotation = static_cast<float>(random_.between(-3, 3)),
                          .body = kind.body,
                          .max_health = health,
                          .max_poise = kind.poise});
    return slimes_.emplace_back(Slime{.mob = &mob, .kind = &kind, .home = home.place, .haunt = haunt});
}

const Mob& Slimes::add(std::string id, const Home& home, const Haunt& haunt, double health_factor) {
    const auto health = static_cast<int>(std::lround(data_.kinds.at(home.kind).health * health_factor));
    Slime& slime = settle(std::move(id), home, haunt, health);
    slime.reborn = false;
    return *slime.mob;
}

void Slimes::remove(const Mob& mob) {
    std::erase_if(slimes_, [&mob](const Slime& slime) { return slime.mob == &mob; });
    mobs_.remove(mob);
}

void Slimes::rise(Mob& mob) {
    mobs_.call_off(mob);
    begin_anew(*std::ranges::find(slimes_, &mob, &Slime::mob));
    mobs_.rebirth(mob);
}

std::optional<Slimes::Glance> Slimes::glance(const Mob& mob) const {
    const auto slime = std::ranges::find(slimes_, &mob, &Slime::mob);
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
    Mob& mob = *slime.mob;
    Slime::Life& life = slime.life;
    if (life.mood == Mood::dead) {
        if (!slime.reborn || now < life.until) return;
        const bool hesitates = now < life.until + hesitates_msec;  // but not for ever: people may be waiting for it
        if (is_anyone_near(slime.home, hesitates ? reborn_away_from_people : personal_space)) return;
        return rise(mob);
    }
    if (!is_anyone_near(mob.place, wakes_within)) {
        if (life.mood == Mood::calm && (mob.health == mob.max_health || !slime.reborn)) return;
        mobs_.call_off(mob);  // nobody sees it: it is at home again, and well
        begin_anew(slime);
        return slime.reborn ? mobs_.heal(mob) : mobs_.tell(mob);  // visitors keep their wounds
    }
    if (life.hop) return move(slime);
    if (mob.broken_at > life.dazed_at) {
        life.dazed_at = mob.broken_at;
        life.mood = Mood::resting;
        life.until = mob.broken_at + dazed_msec;
    }
    if (life.mood == Mood::warning) {
        if (now >= life.until) strike(slime);
        return;
    }
    if (life.mood == Mood::resting && now < life.until) return;

    const Person* prey = distance_between(mob.place, slime.home) > leash ? nullptr : prey_of(slime);
    if (!prey) return life.mood == Mood::calm ? idle(slime) : go_home(slime);
    life.prey = prey->fighter->actor;
    if (life.mood == Mood::fleeing && now < life.until) return flee(slime, *prey);
    if (!life.has_fled && mob.health < slime.kind->flees_below * mob.max_health) {
        life.has_fled = true;
        life.mood = Mood::fleeing;
        life.until = now + flees_msec;
        return flee(slime, *prey);
    }
    life.mood = Mood::hunting;
    hunt(slime, *prey);
}

void Slimes::begin_anew(Slime& slime) {
    slime.mob->place = slime.home;
    slime.life = {.hops_at = world_.now() + 1000, .dazed_at = slime.mob->broken_at};
}

void Slimes::move(Slime& slime) {
    const std::int64_t now = world_.now();
    if (now <= slime.life.hop->leaves_at) return;
    slime.mob->place = slime.life.hop->at(now);
    if (now >= slime.life.hop->lands_at) slime.life.hop.reset();
    mobs_.tell(*slime.mob);
}

bool Slimes::jump(Slime& slime, float yaw, float metres, std::int64_t still_msec) {
    const std::int64_t now = world_.now();
    if (now < slime.life.hops_at) return false;
    for (const float turn : {0.f, 35.f, -35.f, 70.f, -70.f}) {
        const float way = turned(yaw + turn * degree);
        const Point to = ahead(slime.mob->place, way, metres);
        if (!is_free(slime, to)) continue;
        slime.life.hop = Hop(slime.mob->place, to, now);
        slime.life.hops_at = slime.life.hop->lands_at + still_msec;
        slime.mob->rotation = way;
        slime.mob->hop_at = now;
        mobs_.tell(*slime.mob);
        return true;
    }
    slime.life.hops_at = now + still_msec;
    return false;
}

void Slimes::idle(Slime& slime) {
    if (world_.now() < slime.life.hops_at) return;
    const bool strayed = distance_between(slime.mob->place, slime.home) > stroll;
    const auto yaw =
        strayed ? yaw_between(slime.mob->place, slime.home) : static_cast<float>(random_.between(-3.14, 3.14));
    jump(slime, yaw, static_cast<float>(random_.between(0.4, 0.9)), random_.integer(1500, 5000));
}

void Slimes::go_home(Slime& slime) {
    Mob& mob = *slime.mob;
    slime.life.prey.clear();
    if (!slime.reborn)
        mob.attackers.clear();  // visitors keep their wounds
    else if (mob.health < mob.max_health || !mob.attackers.empty())
        mobs_.heal(mob);
    const float away = distance_between(mob.place, slime.home);
    if (away <= stroll) {
        slime.life.mood = Mood::calm;
        slime.life.has_fled = false;
        return;
    }
    jump(slime, yaw_between(mob.place, slime.home), std::min(away, 1.5f), random_.integer(150, 300));
}

void Slimes::hunt(Slime& slime, const Person& prey) {
    const float away = distance_between(slime.mob->place, prey.place);
    const bool in_reach = away <= slime.attack().reach * closes_in_to;
    if (in_reach && world_.now() >= slime.life.strikes_at && threats_to(slime.life.prey) < slime.haunt.threats)
        return warn(slime, prey);
    const float gap = away - personal_space - 0.1f;
    if (in_reach || gap < 0.3f) return;
    jump(slime, yaw_between(slime.mob->place, prey.place), std::min(gap, static_cast<float>(random_.between(1.2, 1.5))),
         random_.integer(400, 550));
}

void Slimes::flee(Slime& slime, const Person& from) {
    jump(slime, yaw_between(from.place, slime.mob->place), static_cast<float>(random_.between(1.2, 1.5)),
         random_.integer(100, 250));
}

void Slimes::warn(Slime& slime, const Person& prey) {
    Mob& mob = *slime.mob;
    const Attack& attack = slime.attack();
    mob.rotation = yaw_between(mob.place, prey.place);
    slime.life.aim = {mob.place, mob.rotation, attack.reach, attack.angle, 0};
    slime.life.mood = Mood::warning;
    slime.life.until = world_.now() + attack.warning_msec;
    mob.attack_at = attack.angle >= 360 ? -world_.now() : world_.now();  // below 0: a ring
    mobs_.tell(mob);
    mobs_.warn(mob, slime.life.aim, slime.life.until);
}

void Slimes::strike(Slime& slime) {
    const std::int64_t now = world_.now();
    const Attack& attack = slime.attack();
    Mob& mob = *slime.mob;
    mobs_.call_off(mob);
    for (const Person& person : people_)
        fighters_.wound(*person.fighter, {mob.id, mob.place, attack.damage, attack.knocks_down}, slime.life.aim);
    slime.life.mood = Mood::resting;
    slime.life.until = now + attack.rest_msec;
    slime.life.strikes_at = now + attack.again_msec + random_.integer(0, 500);
    ++slime.life.strikes;
    mob.attack_at = now;
    mobs_.tell(mob);
    for (float way = attack.charge; way > 0.5f; way -= 0.5f) {
        const Point to = ahead(mob.place, slime.life.aim.yaw, way);
        if (!is_free(slime, to)) continue;
        slime.life.hop = Hop(mob.place, to, now, now + charge_msec);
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

void Slimes::was_struck(const Mob& mob, const Blow& blow) {
    const std::string& actor = mob.attackers.back().actor;
    const auto struck = std::ranges::find(slimes_, &mob, &Slime::mob);
    if (struck == slimes_.end()) return;
    if (mob.alive() && !struck->kind->stands) drive_back(*struck, blow.way(mob.place), blow.push);
    for (Slime& slime : slimes_)
        if (&slime == &*struck || (slime.haunt.notices_at == 0 && slime.mob->alive() &&
                                   distance_between(slime.mob->place, mob.place) <= neighbourhood))
            notice(slime, actor);
}

// As far as there is room. A hop goes on from there; the ground that it threatens stays as it is shown.
void Slimes::drive_back(Slime& slime, float yaw, float metres) {
    const auto driven = [&](const Point& from) {
        for (float way = metres; way >= 0.05f; way /= 2)
            if (const Point to = ahead(from, yaw, way); is_free(slime, to)) return to;
        return from;
    };
    if (std::optional<Hop>& hop = slime.life.hop)
        hop = Hop(driven(hop->from), driven(hop->to), hop->leaves_at, hop->lands_at);
    slime.mob->place = slime.life.hop ? slime.life.hop->at(world_.now()) : driven(slime.mob->place);
    mobs_.tell(*slime.mob);
}

void Slimes::has_died(const Mob& mob) {
    const auto found = std::ranges::find(slimes_, &mob, &Slime::mob);
    if (found == slimes_.end()) return;
    found->life.mood = Mood::dead;
    found->life.hop.reset();
    found->life.until = world_.now() + dead_msec;
}

// Whoever struck it last, then the nearest who did, then whom it noticed.
const Slimes::Person* Slimes::prey_of(const Slime& slime) const {
    const Mob& mob = *slime.mob;
    const auto in_sight = [&](const Person* person) {
        return person && person->fighter->alive() && !person->fighter->gear.mounted &&
               !fighters_.is_away(*person->fighter) && distance_between(person->place, slime.home) <= leash + 2;
    };
    const std::int64_t now = world_.now();
    if (!mob.attackers.empty() && now - mob.attackers.back().last_at <= forgets_msec)
        if (const Person* last = person(mob.attackers.back().actor); in_sight(last)) return last;
    const Person* nearest = nullptr;
    const auto consider = [&](const Person* person) {
        if (in_sight(person) &&
            (!nearest || distance_between(person->place, mob.place) < distance_between(nearest->place, mob.place)))
            nearest = person;
    };
    for (const Mob::Attacker& attacker : mob.attackers) consider(person(attacker.actor));
    if (!nearest) consider(person(slime.life.prey));
    if (!nearest && slime.haunt.notices_at > 0)
        for (const Person& person : people_)
            if (distance_between(person.place, mob.place) <= slime.haunt.notices_at &&
                fighters_.can_be_struck(*person.fighter))
                consider(&person);
    return nearest;
}

const Slimes::Person* Slimes::person(const std::string& actor) const {
    const auto found = std::ranges::lower_bound(
        people_, actor, {}, [](const Person& each) -> const std::string& { return each.fighter->actor; });
    return found == people_.end() || found->fighter->actor != actor ? nullptr : &*found;
}

bool Slimes::is_anyone_near(const Point& place, float metres) const {
    return std::ranges::any_of(people_, [&](const Person& person) { return within(metres, person.place, place); });
}

int Slimes::threats_to(const std::string& actor) const {
    return static_cast<int>(std::ranges::count_if(
        slimes_, [&](const Slime& slime) { return slime.life.mood == Mood::warning && slime.life.prey == actor; }));
}

bool Slimes::is_free(const Slime& slime, const Point& place) const {
    const auto too_near = [&](const Point& other) {  // who is that near already may go away
        return within(personal_space, other, place) &&
               distance_between(other, place) < distance_between(other, slime.mob->place);
    };
    return slime.haunt.ground->is_free(place, clearance) &&
           std::ranges::none_of(people_, [&](const Person& person) { return too_near(person.place); }) &&
           std::ranges::none_of(slimes_, [&](const Slime& other) {
               return &other != &slime && other.mob->alive() &&
                      too_near(other.life.hop ? other.life.hop->to : other.mob->place);
           });
}

}  // namespace local_world
