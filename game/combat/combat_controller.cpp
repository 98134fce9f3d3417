#include "game/combat/combat_controller.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/base/utf8.h"
#include "game/combat/held_weapons.h"

namespace game {

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr std::size_t most_threats = 8;
constexpr double mob_meters = 40;  // farther ones are no targets
constexpr double step_meters = 5;  // after which they are looked for anew
constexpr double longest_step = 0.1;

// What the world is asked for in so many words, and what the player reads of it.
constexpr std::pair<std::string_view, std::string_view> verbs[] = {{"light", "Strike"},
                                                                   {"heavy", "Break"},
                                                                   {"skill", "Skill"},
                                                                   {"burst", "Overdrive"},
                                                                   {"dodge", "Evade"},
                                                                   {"jump", "Jump"},
                                                                   {"guard", "Guard"},
                                                                   {"guard_end", "Guard release"},
                                                                   {"gather", "Gather"},
                                                                   {"melee_charge_start", "Charge"},
                                                                   {"melee_charge_cancel", "Charge cancel"}};

std::string_view label_of(std::string_view verb, const Ability* ability) {
    if (ability) return ability->ground.label;
    const auto known = std::find_if(std::begin(verbs), std::end(verbs), [&](const auto& v) { return v.first == verb; });
    return known == std::end(verbs) ? verb : known->second;
}

// A dash doesn't wait for the rest after a blow.
OwnFight::Start start_of(std::string_view verb) {
    return verb == "dodge" ? OwnFight::Start::cut : OwnFight::Start::free;
}

constexpr std::string_view of_mobs = "mob:";

std::string as_target(std::string_view mob) { return std::string(of_mobs).append(mob); }

std::string_view without_kind(std::string_view target) {
    return target.starts_with(of_mobs) ? target.substr(of_mobs.size()) : target;
}

bool is_verb(std::string_view verb) {
    return std::any_of(std::begin(verbs), std::end(verbs), [&](const auto& v) { return v.first == verb; });
}

std::string weapon_in_tables(const Tables& tables, std::string_view actor_id) {
    std::string_view held;
    each_held_weapon(tables, [&](std::string_view actor, std::string_view kind) {
        if (actor == actor_id) held = kind;
    });
    return std::string(held);
}

}  // namespace

CombatController::Mob::Mob(const Row& row)
    : id(as_target(row["mobId"].text())),
      position(row["x"].number(), 0, row["z"].number()),
      health(row["health"].number()) {}

CombatController::CombatController(WorldLink world, const WorldClock& clock, CombatRules rules,
                                   std::function<void()> publish)
    : world_(world), clock_(clock), rules_(std::move(rules)), publish_(std::move(publish)), hit_lock_(rules_.hit_lock) {
    answers_.push_back(world.command_error().connect([this](const Refusal& refusal) { rejected(refusal); }));
    answers_.push_back(world.command_completed().connect([this](const std::string& reducer, bool) {
        if (calls(reducer) && !asked_.empty()) asked_.pop_front();
    }));
}

// ---- What the world says

void CombatController::read(const Tables& tables) {
    read_fighters(tables);
    read_mobs(tables);
    read_events(tables);
    count_victories();
}

void CombatController::read_fighters(const Tables& tables) {
    const std::string& self = world_.actor_id();
    own_weapon_ = weapon_in_tables(tables, self);
    const Table& armor = tables["world_armor_v1"];
    const Row* worn = armor.find(armor.column("actorId"), self);
    full_set_ = worn ? std::optional(rules_.abilities().full_set((*worn)["armorMask"].integer())) : std::nullopt;
    const Table& table = tables["world_combat_actors_v1"];
    if (fighters_revision_ == table.revision()) return;
    fighters_revision_ = table.revision();
    const Column actor = table.column("actorId"), state = table.column("state");
    for (const Row& row : table) {
        const std::string_view id = row.text(actor);
        const std::size_t text = std::hash<std::string_view>()(row.text(state));
        auto known = fighters_.find(id);
        if (known == fighters_.end() || known->second.text != text) {
            const engine::JsonValue said = row.document(state);
            if (id.empty() || !said.is_object() || said.empty()) continue;  // that is nobody
            if (known == fighters_.end()) known = fighters_.emplace(id, Fighter()).first;
            known->second.state = CombatState::read(said);
            known->second.text = text;
            if (id == self) own_.say(known->second.state, world_ms()), keep_guard();
            announce(tables, known->first, known->second.state);
        }
        known->second.revision = table.revision();
    }
    std::erase_if(fighters_, [&](const auto& each) { return each.second.revision != table.revision(); });
    std::erase_if(started_, [&](const auto& started) { return !fighter(started.first); });
    refresh_access();
}

void CombatController::announce(const Tables& tables, const std::string& actor_id, const CombatState& state) {
    if (!state.action) return;
    const Started now{state.action->seq, state.action->started_at};
    const auto [known, fresh] = started_.try_emplace(actor_id, now);
    if (!fresh && known->second == now) return;
    known->second = now;
    CombatAction action = *state.action;
    if (action.weapon_kind.empty())
        action.weapon_kind = state.weapon ? *state.weapon : weapon_in_tables(tables, actor_id);
    action_started.emit(actor_id, action);
}

const CombatState* CombatController::fighter(std::string_view actor_id) const {
    const auto found = fighters_.find(actor_id);
    return found == fighters_.end() ? nullptr : &found->second.state;
}

void CombatController::read_mobs(const Tables& tables) {
    const bool warned = warnings_.read(tables), moved = mobs_.read(tables);
    if (!warned && !moved) return;
    const auto far = [&](const Vec3& place) { return (place - position_).length(); };
    if (warned) {
        threats_.clear();
        for (const CombatMob& mob : warnings_)
            if (mob.sound) threats_.push_back(&mob);
        std::stable_sort(threats_.begin(), threats_.end(),
                         [&](const CombatMob* a, const CombatMob* b) { return far(a->position) < far(b->position); });
        if (threats_.size() > most_threats) threats_.resize(most_threats);
    }
    find_targets();
}

void CombatController::find_targets() {
    targets_from_ = position_;
    targets_.clear();
    for (const CombatMob* mob : threats_)
        if (mob->state.health)
            targets_.push_back({mob->id, mob->map_id, mob->position, *mob->state.health, rules_.aim.wider(mob->id)});
    for (const Mob& mob : mobs_)
        if (mob.health > 0 && (mob.position - position_).length() < mob_meters)
            targets_.push_back({mob.id, {}, mob.position, mob.health, rules_.aim.wider(without_kind(mob.id))});
}

void CombatController::read_events(const Tables& tables) {
    news_.clear();
    const Table& events = tables["world_combat_events_v1"];
    if (events_revision_ == events.revision()) return;
    events_revision_ = events.revision();
    const Column id = events.column("id");
    now_known_.clear();  // one that has left the table can be forgotten
    for (const Row& row : events) {
        const std::string_view name = row.text(id);
        now_known_.push_back(std::hash<std::string_view>()(name));
        if (events_primed_ && !name.empty() && !std::ranges::binary_search(known_events_, now_known_.back()))
            news_.emplace_back(row);
    }
    std::ranges::sort(now_known_);
    std::swap(known_events_, now_known_);
    events_primed_ = true;

    const std::string& self = world_.actor_id();
    for (const CombatEvent& event : news_) {
        hit_lock_.take(event, self);
        if (event.actor_id == self || event.target_id == self)
            status_changed.emit(fmt::format("{} · {}", event.kind.empty() ? "Combat" : event.kind, event.damage));
    }
}

bool CombatController::fought() const {
    const std::string& self = world_.actor_id();
    return std::ranges::any_of(news_, [&](const CombatEvent& event) {
        return event.kind == "hit" && (event.actor_id == self || event.target_id == self);
    });
}

void CombatController::count_victories() {
    for (const CombatEvent& event : news_)
        if (event.kind == "hit" && event.actor_id == world_.actor_id()) struck_.insert(as_target(event.target_id));
    if (struck_.empty()) return;
    bool fell = false;
    for (const Mob& mob : mobs_) fell |= mob.health <= 0 && struck_.erase(mob.id) > 0;
    if (fell) won.emit();
}

void CombatController::lose_world() {
    struck_.clear();
    std::erase_if(fighters_, [](const auto& each) { return each.second.state.alive(); });
    for (auto& [id, fighter] : fighters_) {
        fighter.state.stay_down();
        fighter.text = 0;  // the world's next word counts, also if it is the same
    }
    fighters_revision_.reset();
    events_revision_.reset();
    asked_.clear();
    own_.lose_world();
    hit_lock_.reset();
    events_primed_ = false;
    early_press_.reset();
    news_.clear();
    aimed_at_.reset();
    nearest_mob_ = std::numeric_limits<double>::infinity();
}

void CombatController::take(const Inventory& inventory) {
    owned_.clear();
    equipped_skill_.clear();
    inventory_weapon_.clear();
    for (const OwnedItem& item : inventory.items) {
        if (item.kind.empty()) continue;
        owned_.push_back(item.kind);
        if (!item.equipped) continue;
        if (inventory_weapon_.empty() && rules_.abilities().has_weapon(item.kind)) inventory_weapon_ = item.kind;
        if (const Ability* skill = rules_.abilities().find_skill(item.kind)) equipped_skill_ = skill->id;
    }
    refresh_access();
}

void CombatController::take_resources(const engine::Json& resources) {
    const engine::Json *health = engine::find(resources, "health"), *mana = engine::find(resources, "mana");
    const auto has = health ? engine::as_number(*health) : std::nullopt,
               has_mana = mana ? engine::as_number(*mana) : std::nullopt;
    if (has && has_mana) own_.drink(*has, *has_mana, engine::number_or(resources, "updatedAt", INFINITY));
}

// What the fighter's own state says counts first.
void CombatController::refresh_access() {
    const CombatState& own = own_.state();
    access_ = {.weapon = own.weapon                   ? *own.weapon
                         : !inventory_weapon_.empty() ? inventory_weapon_
                                                      : own_weapon_,
               .owned = own.owned ? *own.owned : owned_,
               .equipped_skill = own.equipped_skill ? *own.equipped_skill : equipped_skill_,
               .full_set = full_set_.value_or(own.full_set),
               .burst = world_ms() < own.burst_until};
}

// ---- Each frame

void CombatController::update(double dt, const Stance& stance) {
    position_ = stance.position;
    if ((position_ - targets_from_).length() > step_meters) find_targets();
    go_on();
    if (early_press_ && world_ms() > early_press_->until) early_press_.reset();
    if (early_press_ && own_.busy(early_press_->start, world_ms()) <= rules_.book().timing().press_waits)
        request(std::exchange(early_press_, {})->action, stance);
    access_.burst = world_ms() < own_.state().burst_until;
    since_preview_ += std::clamp(dt, 0.0, longest_step);
    if (since_preview_ < rules_.aim.policy().preview_seconds) return;
    since_preview_ = 0;
    nearest_mob_ = std::numeric_limits<double>::infinity();
    for (const AimModel::Target& target : targets_)
        if (target.health > 0) nearest_mob_ = std::min(nearest_mob_, (target.position - position_).length());
    AimModel::Profile profile = rules_.aim.profile(resolve(primary_verb()), stance.airborne);
    if (profile.range <= 0) profile = rules_.aim.profile(resolve("skill"), stance.airborne);
    const auto aim = this->aim(profile, stance);
    if (!aim) return aimed_at_.reset();
    if (!aimed_at_) aimed_at_.emplace();
    aimed_at_->id = without_kind(aim->target->id);
    aimed_at_->position = aim->target->position;
}

std::optional<Vec3> CombatController::mob_place(std::string_view id) const {
    const auto mob = std::find_if(mobs_.begin(), mobs_.end(), [&](const Mob& m) { return without_kind(m.id) == id; });
    return mob == mobs_.end() ? std::nullopt : std::optional(mob->position);
}

std::optional<AimModel::Aim> CombatController::aim(const AimModel::Profile& profile, const Stance& stance) const {
    if (!world_.ready()) return {};
    return rules_.aim.select(stance.position, targets_, profile, stance.map_id, stance.find_hulls);
}

std::optional<Vec2> CombatController::dash() const {
    if (CombatClock::phase(own_.state(), world_ms()) != CombatPhase::dodge) return {};
    return own_.state().action->direction;
}

// ---- What the player wants

bool CombatController::request(std::string_view wanted, const Stance& stance) {
    const std::string action = engine::lower_case(engine::trimmed(wanted));
    if (action.starts_with("king:")) {
        if (!world_.ready() || !world_.king_supported()) return false;
        publish_();
        return send(action, "", {0, 1}, stance.revision);
    }
    std::string_view verb = Abilities::canonical(action);
    const Ability* ability = resolve(verb);
    const bool named = verb.starts_with("skill:");
    if (named && !ability) return refuse("Skill unavailable for this loadout");
    if (verb == "guard" && guard_held()) verb = "guard_end";
    if (verb == "fire" && access_.full_set) verb = "light";
    if (!named && verb != "fire" && !is_verb(verb)) return refuse("Unknown combat action");
    if (!world_.ready()) return refuse("Connect before fighting");
    if (verb == "fire" && access_.weapon != "pixel_blaster") return false;

    const FightBook::Timing& timing = rules_.book().timing();
    if (ability && own_.busy(start_of(verb), world_ms()) > timing.press_waits) {
        early_press_ = {action, start_of(verb), world_ms() + timing.press_is_kept};
        return true;
    }
    early_press_.reset();

    const AimModel::Profile profile = rules_.aim.profile(ability, stance.airborne);
    const auto aimed = aim(profile, stance);
    const Vec2 direction = aimed ? aimed->direction : stance.direction;
    publish_();
    const bool sent = verb == "fire" ? fire(direction, stance.revision)
                                     : send(verb, aimed && !profile.allow_unfocused ? aimed->target->id : "", direction,
                                            stance.revision);
    if (!sent) return false;
    if (verb == "guard" || verb == "guard_end") {
        asked_.back().guard = verb == "guard";
        keep_guard();
    }
    asked_.back().shows = ability && stance.on_foot && begin_at_once(verb, stance.airborne, direction);
    if (verb != "fire")
        status_changed.emit(fmt::format("{} sent · server confirmation pending", label_of(verb, ability)));
    return true;
}

void CombatController::guard(bool up) { own_.guard(up, rules_.clock.stamina(own_.state(), world_ms()), world_ms()); }

void CombatController::keep_guard() {
    const auto last = std::find_if(asked_.rbegin(), asked_.rend(), [](const Asked& asked) { return asked.guard; });
    if (last != asked_.rend()) guard(*last->guard);
}

bool CombatController::refuse(std::string_view status) {
    refused.emit({"", std::string(status)});
    return false;
}

bool CombatController::send(std::string_view verb, std::string_view target, Vec2 direction, int revision) {
    return call(strikes, {{"skill", verb},
                          {"targetId", target},
                          {"dx", direction.x},
                          {"dz", direction.y},
                          {"motionRevision", revision}});
}

// The blaster counts its yaw the other way round.
bool CombatController::fire(Vec2 direction, int revision) {
    return call(shoots, {{"motionRevision", revision}, {"yaw", -std::atan2(direction.x, direction.y)}, {"pitch", 0.0}});
}

bool CombatController::call(std::string_view reducer, WireFields arguments) {
    if (world_.call_reducer(reducer, std::move(arguments)) < 0) return false;
    asked_.emplace_back();
    return true;
}

// What the world will answer as far as one can tell: the figure moves in the very next frame.
bool CombatController::begin_at_once(std::string_view verb, bool airborne, Vec2 direction) {
    const double now_ms = world_ms();
    const CombatState& own = own_.state();
    const CombatPhase phase = CombatClock::phase(own, now_ms);
    if (!own_.known() || phase == CombatPhase::down || phase == CombatPhase::stagger) return false;

    if (verb == "dodge" && own.action && own.action->ability_id == verb &&
        now_ms < own.action->started_at + rules_.book().timing().dash_again)
        return false;

    Series last;
    if (own.action) last = {own.action->ability_id, own.action->combo, now_ms - own.action->end_at};
    const auto strike = rules_.book().strike(verb, access_, airborne, last);
    if (!strike || rules_.clock.stamina(own, now_ms) < strike->blow().stamina || own.mana < strike->blow().mana)
        return false;
    CombatAction action = CombatAction::of(*strike, verb, access_.weapon);
    action.seq = own.action ? own.action->seq + 1 : 1;
    action.yaw = std::atan2(direction.x, direction.y);
    action.direction = direction;
    own_.begin(std::move(action), start_of(verb), now_ms);
    return true;
}

void CombatController::rejected(const Refusal& refusal) {
    if (!calls(refusal.call)) return;
    const CombatState* said = fighter(world_.actor_id());
    const Asked asked = asked_.empty() ? Asked() : std::exchange(asked_.front(), {});
    if (asked.shows) own_.refuse();
    guard(said && said->guard);
    keep_guard();
    if (!asked.shows) refused.emit(refusal);
}

}  // namespace game
