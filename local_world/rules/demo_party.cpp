#include "local_world/rules/demo_party.h"

namespace local_world {
namespace {

constexpr float strolls = 1.4f, runs = 3.6f;        // metres a second
constexpr float follows_at = 2.5f, strikes_at = 2;  // metres
constexpr float close_enough = 0.05f;
constexpr float helps_within = 14;  // of the player they follow
constexpr float catches_up_from = 25, a_floor_apart = 6;
constexpr double exhausted = 11, rested = 55;  // stamina
constexpr double sees_threats = 0.75, heals_below = 0.6, heals = 0.25;
constexpr std::int64_t reacts_msec = 350, heals_again_msec = 10'000;

}  // namespace

engine::Result<DemoParty::Data> DemoParty::Data::load(const engine::Package& package) {
    return engine::read_document(package, "local-world/fights.json", [](const engine::JsonReader& read) {
        Data data;
        const engine::JsonReader party = read["demoParty"];
        data.attack_power = static_cast<int>(party["attackPower"].integer());
        for (const engine::JsonReader& each : party["members"].items())
            data.members.push_back({each["role"].text(), each["name"].text(), each["worn"].texts(),
                                    meadow_place(read, each["camp"].vec2())});
        return data;
    });
}

DemoParty::DemoParty(const Realm& realm, const Wearables& catalog, const Data& data, engine::Random random)
    : world_(realm.world), mobs_(realm.mobs), fighters_(realm.fighters), parties_(realm.parties), random_(random) {
    world_.transact([&] {
        for (const Member& member : data.members) {
            const std::string actor = "demo:" + member.role;
            PlayerRow row;
            row.actor = actor;
            row.name = member.name;
            row.place = member.camp;
            row.updated_at = world_.now();
            world_.tables.players.put(std::move(row));
            const Outfit outfit = outfit_of(catalog, member.worn);
            wear(world_.tables, actor, outfit);
            fighters_.enter(actor, -static_cast<std::int64_t>(friends_.size()) - 1);
            fighters_.equip(actor, {.weapon = outfit.weapon, .attack_power = data.attack_power});
            friends_.push_back({&member, fighters_.find(actor)});
        }
    });
    connections_.push_back(world_.beating.connect([this] {
        for (Friend& each : friends_) beat(each);
    }));
}

void DemoParty::beat(Friend& each) {
    Fighter& self = *each.fighter;
    if (!self.alive()) return;
    std::vector<Fighter*> party;
    for (const std::string& actor : parties_.companions_of(self.actor)) party.push_back(fighters_.find(actor));
    const auto found = std::ranges::find_if(party, &Fighter::is_player);
    if (found == party.end()) {
        fighters_.revives_at(self, each.who->camp);
        if (distance_between(fighters_.place_of(self), each.who->camp) > catches_up_from)
            return fighters_.move(self, each.who->camp);
        return walk(each, each.who->camp, 0.1f, strolls);
    }
    const Fighter& leader = **found;
    const Point& there = fighters_.place_of(leader);
    if (self.level != leader.level) fighters_.set_level(self, leader.level);
    fighters_.revives_at(self, leader.checkpoint);
    if (distance_between(fighters_.place_of(self), there) > catches_up_from ||
        std::abs(fighters_.place_of(self).y - there.y) > a_floor_apart)
        return fighters_.move(self, ahead(there, static_cast<float>(random_.between(-3.14, 3.14)), 1.5f));
    look_after(each, party);
    if (avoids_threats(each)) return;
    const Mob* prey = mob_of(party, there);
    if (!prey) return walk(each, there, follows_at, runs);
    const float reach = strikes_at + prey->body - 0.3f;
    const Point& here = fighters_.place_of(self);
    if (distance_between(here, prey->place) > reach + close_enough) return walk(each, prey->place, reach, runs);
    const float yaw = yaw_between(here, prey->place), rotation = yaw - facing_offset;
    PlayerRow row = *world_.tables.players.find(self.actor);
    if (std::abs(turned(row.rotation - rotation)) > 0.1f || row.speed > 0) {
        row.rotation = rotation;
        row.speed = 0;
        row.clip = "idle";
        row.updated_at = world_.now();
        world_.tables.players.put(std::move(row));
    }
    each.breathes = self.stamina < (each.breathes ? rested : exhausted);
    if (self.waiting || each.breathes || fighters_.press(self, {"burst", yaw})) return;
    (void)fighters_.press(self, {"light", yaw});
}

void DemoParty::look_after(Friend& each, const std::vector<Fighter*>& party) {
    if (each.who->role != "healer" || world_.now() < each.heals_at) return;
    for (Fighter* member : party) {
        if (!member->alive() || member->health >= heals_below * member->max_health) continue;
        fighters_.heal(*member, heals * member->max_health, 0, each.fighter->actor);
        each.heals_at = world_.now() + heals_again_msec;
        return;
    }
}

// They see most of what is coming, and walk out of it.
bool DemoParty::avoids_threats(Friend& each) {
    const Point here = fighters_.place_of(*each.fighter);
    std::optional<Patch> threat;
    mobs_.each([&](const Mob& mob) {
        if (mob.threat && mob.threat->covers(here)) threat = mob.threat;
    });
    const std::int64_t now = world_.now();
    if (threat && !each.warned) each.leaves_at = random_.unit() < sees_threats ? now + reacts_msec : INT64_MAX;
    each.warned = threat.has_value();
    if (!threat || now < each.leaves_at) return false;
    const float out = yaw_between(threat->from, here) + (threat->angle < 180 ? 1.2f : 0);
    walk(each, ahead(here, out, 3), 0.1f, runs);
    return true;
}

const Mob* DemoParty::mob_of(const std::vector<Fighter*>& party, const Point& near) const {
    const Mob* prey = nullptr;
    mobs_.each([&](const Mob& mob) {
        if (!mob.alive() || distance_between(mob.place, near) > helps_within) return;
        const bool fights_us = std::ranges::any_of(mob.attackers, [&](const Mob::Attacker& attacker) {
            return std::ranges::find(party, attacker.actor, &Fighter::actor) != party.end();
        });
        if (fights_us && (!prey || distance_between(mob.place, near) < distance_between(prey->place, near)))
            prey = &mob;
    });
    return prey;
}

void DemoParty::walk(const Friend& each, const Point& to, float stops_at, float pace) {
    PlayerRow row = *world_.tables.players.find(each.fighter->actor);
    const float left = distance_between(row.place, to) - stops_at;
    if (left <= close_enough) {
        if (row.speed == 0) return;
        row.speed = 0;
        row.clip = "idle";
        row.clip_time = 0;
    } else {
        const float yaw = yaw_between(row.place, to);
        const std::string clip = pace > strolls ? "jog" : "walk";
        row.place = ahead(row.place, yaw, std::min(left, pace * world_.step()));
        row.rotation = yaw - facing_offset;
        row.speed = pace;
        row.clip_time = row.clip == clip ? std::fmod(row.clip_time + world_.step(), 6.f) : 0;
        row.clip = clip;
    }
    row.updated_at = world_.now();
    world_.tables.players.put(std::move(row));
}

}  // namespace local_world
