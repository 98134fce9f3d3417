#include "local_world/rules/fighters.h"

#include "engine/base/json.h"
#include "local_world/report.h"
#include "local_world/rules/fighter_state.h"

namespace local_world {

using engine::Json;

namespace {

constexpr std::int64_t news_msec = 250;          // between two about what comes back by itself
constexpr std::int64_t flight_news_msec = 100;   // between two about a flight: games draw it on for longer than that
constexpr std::int64_t no_mounting_msec = 4000;  // after a blow
constexpr std::string_view party_skills = "king:";
constexpr float guarded_angle = 180;  // degrees, in front
constexpr float wall_clearance = 0.1f;
constexpr std::int64_t most_late_msec = 300;  // that a player's distance excuses
// A game knows when its player's blow ends, or that they fell, as well as beats, frames and the network let it.
constexpr std::int64_t imprecision_msec = 150;
constexpr std::int64_t lost_msec = 500;  // until a lost packet has come again: on wings that is a long way
constexpr float bullet_radius = 0.25f;   // of what flies too fast to be seen

// The ground that it covers as it lands; for what flies, all of its way.
Patch patch_of(const game::Strike& strike, const Point& from, float yaw) {
    const game::AbilityVariant& variant = *strike.variant;
    Patch patch{from, yaw, static_cast<float>(variant.range), static_cast<float>(variant.facing_degrees)};
    if (variant.projectile) patch.lane = static_cast<float>(variant.projectile->radius);
    if (strike.ability->handler == "projectile") patch.lane = bullet_radius;
    if (strike.ability->handler == "beam") patch.lane = static_cast<float>(variant.beam_radius);
    return patch;
}

}  // namespace

engine::Result<Fighters::Data> Fighters::Data::load(const engine::Package& package) {
    return engine::read_document(package, "local-world/fights.json", [](const engine::JsonReader& read) {
        const engine::JsonReader people = read["people"], levels = people["levels"];
        return Data{.revival = Point::at(people["revival"].vec3()),
                    .safe_msec = people["safeMs"].integer(),
                    .calm_msec = people["calmMs"].integer(),
                    .health = levels["health"].number(),
                    .health_a_level = levels["healthPerLevel"].number(),
                    .health_back = people["healthBackPerSecond"].number(),
                    .damage_a_level = levels["damagePerLevel"].number(),
                    .experience = levels["experience"].number(),
                    .experience_power = levels["experiencePower"].number(),
                    .last_level = static_cast<int>(levels["last"].integer())};
    });
}

std::int64_t Fighters::Data::experience_after(int level) const {
    return std::lround(experience * std::pow(level, experience_power) / 10) * 10;
}

int Fighters::Data::level_of(std::int64_t total) const {
    int level = 1;
    while (level < last_level && (total -= experience_after(level)) >= 0) ++level;
    return level;
}

Fighters::Fighters(World& world, Store& store, Movement& movement, CombatEvents& events, Mobs& mobs,
                   const Rulebook& rules)
    : world_(world),
      store_(store),
      movement_(movement),
      events_(events),
      mobs_(mobs),
      ground_(rules.ground),
      book_(rules.fights),
      data_(rules.people) {
    // The target that a game names is ignored: it has turned its character towards it.
    world.on_call("combat_action_v_1",
                  [this](Visitor& visitor, std::string verb, std::string /*target*/, double x, double z,
                         std::uint32_t /*revision*/) -> Result<void> {
                      if (!std::isfinite(x) || !std::isfinite(z)) return Error{"Not here. Try another skill"};
                      return press(*find(visitor.actor), {verb, static_cast<float>(std::atan2(x, z))});
                  });
    world.on_call("fire_gun",
                  [this](Visitor& visitor, std::uint32_t /*revision*/, double yaw, double /*pitch*/) -> Result<void> {
                      if (!std::isfinite(yaw)) return Error{"Not here. Try another skill"};
                      const double turn = std::remainder(-yaw, 2 * engine::pi);  // before a float has no room for it
                      return press(*find(visitor.actor), {"fire", static_cast<float>(turn)});
                  });
    connections_.push_back(world.beating.connect([this] {
        for (auto& [actor, fighter] : fighters_) beat(fighter);
    }));
}

void Fighters::enter(const std::string& actor, std::int64_t account, Condition condition) {
    Fighter fighter;
    fighter.actor = actor;
    fighter.account = account;
    fighter.stamina = book_.resources().stamina;
    fighter.settled_at = world_.now();
    if (const Exertion* last = exertions_.find(account, world_.now())) static_cast<Exertion&>(fighter) = *last;
    if (const auto unsaved = unsaved_.extract(account)) condition = unsaved.mapped();
    fighter.experience = condition.experience;
    fighter.victories = condition.victories;
    fighter.level = data_.level_of(fighter.experience);
    fighter.max_health = data_.health + data_.health_a_level * (fighter.level - 1);
    fighter.health = fighter.max_health;
    fighter.mana = book_.resources().mana;
    if (condition.health > 0) {  // who leaves wounded comes back wounded
        fighter.health = std::min(fighter.max_health, condition.health);
        fighter.mana = std::min(fighter.mana, condition.mana);
    }
    fighters_.insert_or_assign(actor, std::move(fighter));
}

void Fighters::equip(const std::string& actor, const Gear& gear) {
    Fighter* fighter = find(actor);
    if (!fighter) return;
    if (gear.mounted) {
        fighter->guard = false;
        fighter->waiting.reset();
    }
    if (fighter->gear.mounted && !gear.mounted) movement_.get_off(fighter->account, known_at(*fighter) + lost_msec);
    fighter->gear = gear;
    tell(*fighter);
}

void Fighters::leave(const std::string& actor) {
    Fighter* fighter = find(actor);
    if (!fighter) return;
    if (!fighter->alive()) revive(*fighter);  // it comes back where it would have got up
    keep(fighter->condition());
    if (fighter->action) fighter->busy_until = fighter->action->end_at;
    exertions_.renew(fighter->account, world_.now()) = *fighter;
    fighters_.erase(actor);
    world_.tables.combat_actors.erase(actor);
}

void Fighters::keep(const Condition& condition) {
    unsaved_[condition.account] = condition;
    if (const auto saved = store_.save_conditions({condition}); !saved) return report(saved.error());
    unsaved_.erase(condition.account);
}

void Fighters::save() {
    std::erase_if(unsaved_, [this](const auto& each) { return bool(store_.save_conditions({each.second})); });
    std::vector<Condition> conditions;
    for (const auto& [actor, fighter] : fighters_)
        if (fighter.is_player()) conditions.push_back(fighter.condition());
    if (const auto saved = store_.save_conditions(conditions); !saved) report(saved.error());
}

Fighter* Fighters::find(const std::string& actor) {
    const auto found = fighters_.find(actor);
    return found == fighters_.end() ? nullptr : &found->second;
}

Fighter* Fighters::find(std::int64_t account) {
    const auto found =
        std::ranges::find_if(fighters_, [&](const auto& each) { return each.second.account == account; });
    return found == fighters_.end() ? nullptr : &found->second;
}

const Point& Fighters::place_of(const Fighter& fighter) const {
    return world_.tables.players.find(fighter.actor)->place;
}

Result<void> Fighters::may_go_in(const Fighter& fighter) const {
    if (!fighter.alive()) return Error{"Wait until you're back on your feet"};
    if (fighter.gear.mounted) return Error{"Get off first. Nobody rides indoors"};
    return {};
}

Result<void> Fighters::may_mount(const Fighter& fighter) const {
    if (!fighter.alive()) return Error{"Wait until you're back on your feet."};
    if (indoors(fighter)) return Error{"Mounts cannot be used indoors"};
    if (fighter.fought_at && world_.now() - fighter.fought_at < no_mounting_msec)
        return Error{"Too close to a fight. Wait 4 seconds."};
    return {};
}

Result<void> Fighters::press(Fighter& fighter, const Fighter::Press& press) {
    const std::int64_t now = world_.now();
    if (fighter.is_player()) movement_.hear(fighter.actor, fighter.account);
    settle(fighter);
    if (press.verb == "guard_end") {
        fighter.guard = false;
        if (fighter.waiting && fighter.waiting->verb == "guard") fighter.waiting.reset();
        tell(fighter);
        return {};
    }
    if (!fighter.alive()) return Error{"Wait until you're back on your feet"};
    if (now < fighter.stagger_until) return Error{"Dizzy. Give it a second"};
    if (fighter.gear.mounted) return Error{"Get off first, then strike"};
    if (press.verb.starts_with(party_skills))
        return party_skill_ ? party_skill_(fighter, press.verb.substr(party_skills.size()))
                            : Error{"Not here. Try another skill"};
    if (press.verb == "jump") {
        if (fighter.stamina < book_.resources().jump) return Error{"Out of breath. Wait a moment"};
        fighter.stamina -= book_.resources().jump;
        fighter.spent_at = now;
        movement_.jump(fighter.actor);
        tell(fighter);
        return {};
    }
    const std::int64_t waits = free_at(fighter, press.verb) - now;
    if (waits <= 0) return begin(fighter, press, now);
    if (waits > book_.timing().press_waits + imprecision_msec + lateness(fighter))
        return Error{"Finish this blow first"};
    fighter.waiting = press;
    return {};
}

// A dash or the guard cuts the rest after a blow short.
std::int64_t Fighters::free_at(const Fighter& fighter, std::string_view verb) const {
    if (!fighter.action) return fighter.busy_until;
    const Fighter::Action& last = *fighter.action;
    const bool cuts = (verb == "dodge" || verb == "guard") && last.verb != "dodge";
    return cuts ? std::min(last.end_at, last.started_at + last.strike.move->active_end) : last.end_at;
}

Result<void> Fighters::begin(Fighter& fighter, const Fighter::Press& press, std::int64_t now) {
    if (press.verb == "guard") {
        if (fighter.stamina <= 0) return Error{"Out of breath. Wait a moment"};
        fighter.guard = true;
        fighter.action.reset();
        tell(fighter);
        return {};
    }
    if (press.verb == "burst") return burst(fighter);
    if (press.verb == "dodge" && now < fighter.dash_at + book_.timing().dash_again - imprecision_msec)
        return Error{"Too early. Press a moment later"};

    const game::CombatAccess hands{.weapon = fighter.gear.weapon, .burst = now < fighter.burst_until};
    game::Series last;
    if (const std::optional<Fighter::Action>& action = fighter.action)
        last = {action->strike.ability->id, action->strike.combo, static_cast<double>(now - action->end_at)};
    const auto strike = book_.strike(press.verb, hands, movement_.is_airborne(fighter.actor), last);
    if (!strike) return Error{"Not here. Try another skill"};
    const game::AbilityVariant::Blow& cost = strike->blow();
    if (fighter.stamina < cost.stamina) return Error{"Out of breath. Wait a moment"};
    if (fighter.mana < cost.mana) return Error{"Not enough mana. Wait, or drink some"};

    fighter.stamina -= cost.stamina;
    fighter.mana -= cost.mana;
    if (cost.stamina > 0) fighter.spent_at = now;
    if (press.verb == "dodge") fighter.dash_at = now;
    fighter.guard = false;
    fighter.action = Fighter::Action{.strike = *strike,
                                     .seq = ++fighter.sequence,
                                     .verb = press.verb,
                                     .started_at = now,
                                     .end_at = now + strike->move->end_after_miss,
                                     .yaw = press.yaw};
    tell(fighter);
    return {};
}

Result<void> Fighters::burst(Fighter& fighter) {
    const game::FightBook::Burst& burst = book_.burst();
    if (fighter.energy < burst.cost) return Error{"Not full yet. Land more hits"};
    fighter.energy -= burst.cost;
    fighter.burst_until = world_.now() + burst.lasts_ms;
    fighter.action.reset();
    tell(fighter);
    return {};
}

void Fighters::settle(Fighter& fighter) {
    const std::int64_t now = world_.now(), since = fighter.settled_at;
    fighter.settled_at = now;
    if (!fighter.alive()) return;
    const game::FightBook::Resources& has = book_.resources();
    const auto seconds = [&](std::int64_t from) {
        return static_cast<double>(std::max<std::int64_t>(0, now - std::max(since, from))) / 1000;
    };
    if (fighter.guard) {
        fighter.stamina -= has.guard_drain * seconds(0);
        fighter.spent_at = now;
    } else {
        fighter.stamina =
            std::min(has.stamina, fighter.stamina + has.stamina_back * seconds(fighter.spent_at + has.rest_ms));
    }
    if (fighter.guard && fighter.stamina <= 0) break_guard(fighter);
    fighter.mana = std::min(has.mana, fighter.mana + has.mana_back * seconds(0));
    fighter.health = std::min(fighter.max_health, fighter.health + fighter.max_health * data_.health_back *
                                                                       seconds(fighter.fought_at + data_.calm_msec));
}

void Fighters::break_guard(Fighter& fighter) {
    fighter.stamina = 0;
    fighter.guard = false;
    fighter.fell_at = 0;
    fighter.stagger_until = world_.now() + book_.resources().guard_break_ms;
    hold(fighter, fighter.stagger_until);
    fighter.untold = true;
}

void Fighters::beat(Fighter& fighter) {
    const std::int64_t now = world_.now();
    settle(fighter);
    if (!fighter.alive()) {
        if (now >= fighter.recover_at) revive(fighter);
        return;
    }
    if (fighter.waiting) {
        const std::int64_t free = std::max(fighter.stagger_until, free_at(fighter, fighter.waiting->verb));
        // Not from this beat on: series would lag behind what their players see, more with each blow. Without the
        // strength for it nothing happens.
        if (now >= free) (void)begin(fighter, *std::exchange(fighter.waiting, {}), free);
    }
    if (!fighter.blows.empty()) judge_blows(fighter);
    if (fighter.action) strike(fighter);
    if (!fighter.flights.empty()) fly(fighter);
    if (fighter.untold) return tell(fighter);
    if (now - fighter.told_at < news_msec) return;
    if (fighter.strength() == fighter.told) return;
    if (fighter.health != fighter.told.health) return tell(fighter);
    const CombatActorRow* told = world_.tables.combat_actors.find(fighter.actor);
    if (!told) return tell(fighter);
    tell(fighter, told->state);  // others see nothing of what is spent
}

int Fighters::damage_of(const Fighter& fighter, const game::Strike& strike) const {
    double damage = strike.blow().damage * (1 + data_.damage_a_level * (fighter.level - 1)) *
                    (1 + fighter.gear.attack_power / 100.0);
    const bool has_its_own_force = strike.ability->source.burst;  // only the second form can do it
    if (world_.now() < fighter.burst_until && !has_its_own_force) damage *= book_.burst().damage;
    return static_cast<int>(std::lround(damage));
}

void Fighters::strike(Fighter& fighter) {
    Fighter::Action& action = *fighter.action;
    const game::Strike& strike = action.strike;
    const game::AbilityVariant& variant = *strike.variant;
    const std::int64_t now = world_.now(), runs = now - action.started_at;
    if (strike.ability->handler == "dodge" || runs < strike.move->active_at) return;
    // A late beat still lets every blow land once.
    if (action.struck && runs >= strike.move->active_end) return;
    const bool first = !std::exchange(action.struck, true);
    const std::string skill = strike.ability->id + "-" + variant.id;
    const int damage = damage_of(fighter, strike);
    Patch patch = patch_of(strike, place_of(fighter), action.yaw);
    if (variant.projectile) {
        if (!first) return;
        for (int shot = 0; shot < variant.shots; ++shot) {
            patch.yaw = turned(action.yaw + static_cast<float>(2 * shot - variant.shots + 1) * 4 * degree);
            fighter.flights.push_back({.strike = strike,
                                       .skill = skill,
                                       .path = patch,
                                       .speed = static_cast<float>(variant.projectile->speed),
                                       .damage = damage,
                                       .launched_at = now});
        }
        return tell(fighter);
    }
    if (!first && patch.lane > 0) return;
    land(fighter, patch, strike, damage, skill, action.hit);
}

void Fighters::fly(Fighter& fighter) {
    const std::int64_t now = world_.now();
    for (Fighter::Flight& flight : fighter.flights) {
        const Patch& path = flight.path;
        const float flown =
            std::min(path.reach, flight.speed * static_cast<float>(now - flight.launched_at + beat_msec) / 1000);
        Patch covered = path;
        covered.from = ahead(path.from, path.yaw, flight.travelled);
        covered.reach = flown - flight.travelled;
        land(fighter, covered, flight.strike, flight.damage, flight.skill, flight.hit);
        flight.travelled = flown;
        Point to = ahead(path.from, path.yaw, flown);
        to.y += chest;
        if (ground_.is_wall(to, wall_clearance)) {
            events_.tell({.kind = "pulse-block", .actor = fighter.actor, .skill = flight.skill, .place = to});
            flight.travelled = path.reach;
        }
    }
    const bool over = std::erase_if(fighter.flights, [](const Fighter::Flight& flight) {
                          return flight.travelled >= flight.path.reach;
                      }) > 0;
    if (over || world_.now() - fighter.told_at >= flight_news_msec) tell(fighter);
}

void Fighters::land(Fighter& fighter, const Patch& patch, const game::Strike& strike, int damage,
                    const std::string& skill, std::vector<std::string>& already) {
    const Blow blow{.actor = fighter.actor,
                    .skill = skill,
                    .patch = patch,
                    .damage = damage,
                    .poise = static_cast<int>(strike.blow().poise),
                    .push = static_cast<float>(strike.blow().push),
                    .stops = strike.ability->handler == "projectile"};
    const int hits = mobs_.strike(blow, already);
    if (!hits) return;
    const std::int64_t now = world_.now();
    const game::FightBook::Burst& burst = book_.burst();
    fighter.fought_at = now;
    if (now >= fighter.burst_until) fighter.energy = std::min(burst.most, fighter.energy + hits * burst.per_hit);
    if (fighter.action && !fighter.action->hit_at && !strike.variant->projectile) {
        Fighter::Action& action = *fighter.action;
        action.hit_at = now;
        action.freeze_until = now + book_.timing().hit_freeze;
        action.end_at = action.started_at + strike.move->end_after_hit + book_.timing().hit_freeze;
    }
    tell(fighter);
}

bool Fighters::can_be_struck(const Fighter& fighter) const {
    const std::int64_t now = world_.now();
    if (!fighter.alive() || fighter.gear.mounted || now < fighter.safe_until || is_away(fighter)) return false;
    const std::int64_t dashed = now - fighter.dash_at;
    return dashed < book_.timing().untouchable_from || dashed > book_.timing().untouchable_until;
}

std::int64_t Fighters::lateness(const Fighter& fighter) const {
    return std::min(world_.round_trip_msec(fighter.account), most_late_msec);
}

std::int64_t Fighters::known_at(const Fighter& fighter) const {
    return world_.now() + lateness(fighter) + imprecision_msec;
}

void Fighters::hold(const Fighter& fighter, std::int64_t until) {
    movement_.hold(fighter.account, known_at(fighter), until);
}

bool Fighters::stands_on(const Fighter& fighter, const Patch& patch) const {
    return patch.covers(place_of(fighter)) && !movement_.is_airborne(fighter.actor);
}

bool Fighters::wound(Fighter& fighter, const Wound& wound, const Patch& patch) {
    if (!stands_on(fighter, patch)) return false;
    const std::int64_t late = lateness(fighter);
    if (late <= 0) return this->wound(fighter, wound);
    fighter.blows.push_back({patch, wound, world_.now() + late});
    return can_be_struck(fighter);
}

// Those that the player has seen by now.
void Fighters::judge_blows(Fighter& fighter) {
    for (const Fighter::Blow& blow : std::exchange(fighter.blows, {})) {
        if (blow.judged_at > world_.now())
            fighter.blows.push_back(blow);
        else if (stands_on(fighter, blow.patch))
            wound(fighter, blow.wound);
    }
}

bool Fighters::wound(Fighter& fighter, const Wound& wound) {
    if (!can_be_struck(fighter)) return false;
    settle(fighter);
    const std::int64_t now = world_.now();
    const game::FightBook::Timing& timing = book_.timing();
    const game::FightBook::Resources& has = book_.resources();
    const PlayerRow& row = *world_.tables.players.find(fighter.actor);
    double damage = wound.damage * 100.0 / (100 + fighter.gear.defence);
    if (now < fighter.shielded_until) damage *= 1 - fighter.shield;
    const float looks = row.rotation + facing_offset;
    if (fighter.guard && std::abs(turned(yaw_between(row.place, wound.from) - looks)) <= guarded_angle / 2 * degree) {
        fighter.stamina -= damage * (1 - has.guarded_damage) * has.guard_cost;
        damage *= has.guarded_damage;
        if (fighter.stamina <= 0) break_guard(fighter);
    }
    damage = std::max(1.0, std::round(damage));
    fighter.health = std::max(0.0, fighter.health - damage);
    fighter.fought_at = now;
    fighter.hurt_until = now + timing.hurt_freeze;
    if (wound.knocks_down || !fighter.alive()) {
        fighter.guard = false;
        fighter.action.reset();
        fighter.waiting.reset();
        fighter.flights.clear();
        fighter.fell_at = now;
        ++fighter.sequence;
        if (fighter.alive())
            fighter.stagger_until = now + timing.knocked_down;
        else
            fighter.recover_at = now + timing.down, fighter.burst_until = 0;
        hold(fighter, fighter.alive() ? fighter.stagger_until : fighter.recover_at);
    }
    events_.tell({.kind = "hit",
                  .actor = wound.by,
                  .target = fighter.actor,
                  .skill = wound.skill,
                  .damage = damage,
                  .place = {row.place.x, row.place.y + chest, row.place.z}});
    if (wound.gel)
        events_.tell({.kind = "stop", .actor = wound.by, .target = fighter.actor, .skill = "gel", .place = row.place});
    tell(fighter);
    if (!fighter.alive()) fell.emit(fighter);
    return true;
}

void Fighters::heal(Fighter& fighter, double health, double mana, const std::string& by) {
    if (!fighter.alive()) return;
    settle(fighter);
    fighter.health = std::min(fighter.max_health, fighter.health + health);
    fighter.mana = std::min(book_.resources().mana, fighter.mana + mana);
    const Point& place = place_of(fighter);
    events_.tell({.kind = "heal",
                  .actor = by,
                  .target = fighter.actor,
                  .damage = health,
                  .place = {place.x, place.y + chest, place.z}});
    tell(fighter);
}

void Fighters::reward(Fighter& fighter, std::int64_t experience) {
    fighter.experience += experience;
    const int level = data_.level_of(fighter.experience);
    if (level == fighter.level) return tell(fighter);
    set_level(fighter, level);
    heal(fighter, fighter.max_health, 0, fighter.actor);  // for all to see
}

void Fighters::reward(std::int64_t account, std::int64_t experience) {
    if (Fighter* fighter = find(account)) return reward(*fighter, experience);
    const auto known = condition(account);
    if (!known) return report(known.error());
    Condition condition = known->value_or(Condition{.account = account});
    condition.experience += experience;
    keep(condition);
}

Result<std::optional<Condition>> Fighters::condition(std::int64_t account) const {
    const auto unsaved = unsaved_.find(account);
    return unsaved == unsaved_.end() ? store_.condition(account) : std::optional(unsaved->second);
}

void Fighters::set_level(Fighter& fighter, int level) {
    fighter.level = level;
    fighter.max_health = data_.health + data_.health_a_level * (level - 1);
    if (fighter.alive()) fighter.health = fighter.max_health;
    fighter.untold = true;
}

Fighters::Progress Fighters::progress(std::int64_t account) const {
    if (const Fighter* fighter = find(account)) return {fighter->level, fighter->experience};
    const auto last = condition(account);
    if (!last || !*last) return {};
    return {data_.level_of((*last)->experience), (*last)->experience};
}

void Fighters::revives_at(Fighter& fighter, const std::optional<Point>& place) { fighter.checkpoint = place; }

void Fighters::move(Fighter& fighter, const Point& place, std::optional<float> looks) {
    PlayerRow row = *world_.tables.players.find(fighter.actor);
    row.place = movement_.free_place(fighter.actor, place);
    if (looks) row.rotation = turned(*looks - facing_offset);
    row.speed = 0;
    row.clip = "idle";
    ++row.motion_revision;
    row.updated_at = std::max(world_.now(), row.updated_at + 1);
    world_.tables.players.put(std::move(row));
    changed.emit(fighter);
}

void Fighters::revive(Fighter& fighter) {
    const std::int64_t now = world_.now();
    move(fighter, fighter.checkpoint.value_or(data_.revival));
    fighter.health = fighter.max_health;
    fighter.mana = book_.resources().mana;
    fighter.stamina = book_.resources().stamina;
    fighter.recover_at = fighter.fell_at = 0;
    movement_.let_go(fighter.account);  // who leaves while down comes back on their feet
    fighter.safe_until = now + data_.safe_msec;
    tell(fighter);
}

Json Fighters::state_of(const Fighter& fighter) const {
    const std::string state = fighter_state(fighter, book_);
    return *engine::parse_json(own_state(state, fighter, book_.resources()));
}

void Fighters::tell(Fighter& fighter) {
    fighter.untold = false;
    tell(fighter, fighter_state(fighter, book_));
}

void Fighters::tell(Fighter& fighter, std::string state) {
    fighter.told_at = world_.now();
    fighter.told = fighter.strength();
    std::string own = own_state(state, fighter, book_.resources());
    world_.tables.combat_actors.put({fighter.actor, std::move(state), std::move(own)});
    changed.emit(fighter);
}

}  // namespace local_world
