#include "game/sound/sound_observer.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr double oldest_news = 650, newest_news = -100;  // milliseconds: what is older, nobody sees any more
constexpr double tick = 0.05;                            // seconds
constexpr double longest_move = 2;                       // metres: who moves further was put there

bool has(std::string_view text, std::initializer_list<std::string_view> words) {
    return std::any_of(words.begin(), words.end(),
                       [text](std::string_view word) { return text.find(word) != std::string_view::npos; });
}

// What an ability sounds like; every other like the weapon in hand.
constexpr std::pair<std::string_view, std::string_view> cues[] = {{"kick", "kick"},
                                                                  {"dodge", "dodge"},
                                                                  {"pulse", "blaster"},
                                                                  {"blaster-shot", "blaster"},
                                                                  {"tamrik-bankai-wave", "blaster"},
                                                                  {"royal-tamrik-shot", "blaster"},
                                                                  {"royal-tamrik-volley", "blaster"},
                                                                  {"gate-of-tamriks", "bankai"}};

std::string_view cue_of(const CombatAction& action) {
    for (const auto& [ability, cue] : cues)
        if (action.ability_id == ability) return cue;
    const std::string_view weapon = action.weapon_kind;
    if (weapon == "pixel_blaster") return "blaster";
    return weapon.empty() || weapon == "none" || weapon == "unarmed" ? "punch" : "swing";
}

}  // namespace

SoundObserver::SoundObserver(GameSound& sound, const Seen& seen) : sound_(sound), seen_(seen) {
    heard_.push_back(seen.combat.action_started.connect([this](const std::string& actor, const CombatAction& action) {
        if (actor != seen_.world.actor_id()) hear_blow(actor, action);
    }));
    heard_.push_back(seen.combat.refused.connect([this](const Refusal& refusal) {
        if (refusal.exhausted) sound_.play_action("low-resource");
    }));
    heard_.push_back(seen.world.command_completed().connect([this](const std::string& command, bool succeeded) {
        if (!primed_ || !succeeded) return;
        if (command.starts_with("send_")) sound_.play_action("chat");
        if (command == "pickup_ground_loot_v1") sound_.play_action("pickup");
    }));
    heard_.push_back(seen.world.inventory_received().connect([this](const std::shared_ptr<const Inventory>& now) {
        if (primed_ && inventory_) hear_inventory(*now);
        inventory_ = now;
    }));
}

SoundObserver::~SoundObserver() { sound_.reset_session(); }

void SoundObserver::lose_world() {
    primed_ = false;
    own_.reset();
    mobs_.clear();
    boss_fight_ = false;
    inventory_.reset();
    walk_.reset();
    sound_.ambience({});
}

bool SoundObserver::fresh(double at) const {
    const double age = seen_.combat.world_ms() - at;
    return age >= newest_news && age <= oldest_news;
}

void SoundObserver::play(std::string_view cue, Vec3 place, double pitch, GameSound::By by) {
    sound_.play_action(cue, (place - seen_.live.own().position()).length(), pitch, by);
}

// ---- What the world says

void SoundObserver::read() {
    const std::string& self = seen_.world.actor_id();
    for (const CombatEvent& event : seen_.combat.news()) {
        if (event.kind != "hit" || event.damage <= 0 || event.target_id == self || !fresh(event.at)) continue;
        const GameSound::By by = event.actor_id == self ? GameSound::By::player : GameSound::By::others;
        play(has(event.skill, {"tamrik", "slash", "saber"}) ? "blade-hit" : "body-hit", event.position, 1, by);
        if (seen_.mobs.list().contains(event.target_id))
            play("slime-hit", event.position, 1, by);  // all mobs are slimes
    }
    const CombatState* said = seen_.combat.fighter(self);
    const OwnState own = said ? OwnState{said->health, said->burst_until > seen_.combat.world_ms()} : OwnState{};
    if (primed_) hear_own_state(own);
    own_ = own;
    primed_ = true;
}

void SoundObserver::hear_own_state(const OwnState& now) {
    if (own_->health && now.health) {
        const double before = *own_->health, health = *now.health;
        if (before > 0 && health <= 0)
            sound_.play_action("death");
        else if (before <= 0 && health > 0)
            sound_.play_action("respawn");
        else if (health < before)
            sound_.play_action("hurt");
    }
    if (now.burst != own_->burst) sound_.play_action(now.burst ? "bankai" : "power-down");
}

void SoundObserver::hear_blow(std::string_view actor_id, const CombatAction& action) {
    if (!primed_ || !fresh(action.started_at)) return;
    if (const Peer* const peer = seen_.live.peers().find(actor_id)) play(cue_of(action), peer->position);
}

// At most one sound for each answer, that of what matters most.
void SoundObserver::hear_inventory(const Inventory& now) {
    bool found = false, equipped = false, unequipped = false;
    for (const OwnedItem& item : now.items) {
        if (item.id.empty()) continue;
        const auto before = std::find_if(inventory_->items.begin(), inventory_->items.end(),
                                         [&item](const OwnedItem& known) { return known.id == item.id; });
        if (before == inventory_->items.end() || item.quantity() > before->quantity()) {
            found = true;
        } else if (item.equipped != before->equipped) {
            (item.equipped ? equipped : unequipped) = true;
        }
    }
    if (found || equipped || unequipped) sound_.play_action(found ? "pickup" : equipped ? "equip" : "unequip");
    if (now.progress.level > inventory_->progress.level) sound_.play_action("level-up");
}

// ---- What is seen

void SoundObserver::update(const Moment& now) {
    if (!primed_ || !seen_.world.ready() || !seen_.live.own().spawned()) return;
    hear_own_blow();
    hear_steps(now);
    since_tick_ += std::min(now.dt, 0.1);
    if (since_tick_ < tick) return;
    since_tick_ = 0;
    hear_mobs();
    sound_.ambience(now.place.air);
}

// With the picture: it begins at the press, and the world's word, which comes later, leaves it where it is.
void SoundObserver::hear_own_blow() {
    constexpr double same = 150;  // milliseconds
    const std::optional<CombatAction>& action = seen_.combat.own().action;
    if (!action || std::abs(action->started_at - own_blow_at_) < same || !fresh(action->started_at)) return;
    own_blow_at_ = action->started_at;
    sound_.play_action(cue_of(*action));
}

void SoundObserver::hear_mobs() {
    const auto& near = seen_.mobs.list();
    boss_fight_ = std::ranges::any_of(near, [this](const auto& one) { return is_fought_boss(one.second); });
    std::erase_if(mobs_, [&near](const auto& known) { return !near.contains(known.first); });
    for (const auto& [id, mob] : near) {
        const MobRow& row = mob.row();
        const bool boss = seen_.mobs.kind(mob).boss;
        const MobState now{.health = row.health,
                           .life = row.life,
                           .hop_at = row.hop_at,
                           .hit_at = row.hit_at,
                           .warned_at = mob.warning() ? mob.warning()->started_at : 0,
                           .strikes = mob.clip() == "strike" || mob.clip() == "crush",  // the latter: the King lands
                           .notices = boss ? is_fought_boss(mob) : mob.clip() == "notice"};
        const auto [known, is_new] = mobs_.try_emplace(id, now);
        const MobState before = std::exchange(known->second, now);
        if (is_new) continue;
        const std::string_view cue = before.health > 0 && now.health <= 0 ? "mob-death"
                                     : now.life > before.life             ? "slime-spawn"
                                     : now.hop_at > before.hop_at         ? "slime-hop"
                                                                          : "";
        if (!cue.empty()) play(cue, mob.place());
        if (now.strikes && !before.strikes) play(boss ? "slam" : "slime-strike", mob.place());
        if (cue == "mob-death")
            hear_voice(mob, "death");
        else if (now.warned_at > before.warned_at)
            hear_voice(mob, !boss ? "warn" : mob.warning()->angle < 360 ? "press" : "shockwave");
        else if (now.notices && !before.notices)
            hear_voice(mob, "notice");
        else if (now.hit_at > before.hit_at)
            hear_voice(mob, "hurt");
    }
}

bool SoundObserver::is_fought_boss(const Mob& mob) const {
    constexpr double near = 24;  // metres
    const MobRow& row = mob.row();
    return seen_.mobs.kind(mob).boss && row.alive() && row.health < seen_.mobs.most_health(row) &&
           (mob.place() - seen_.live.own().position()).length() < near;
}

void SoundObserver::hear_voice(const Mob& mob, std::string_view what) {
    const MobKind& kind = seen_.mobs.kind(mob);
    play(fmt::format("{}-{}", kind.voice, what), mob.place(), what == "warn" ? 1 : kind.pitch);
}

void SoundObserver::hear_steps(const Moment& now) {
    const OwnCharacter& own = seen_.live.own();
    const bool steps = feet_.come_down(own);
    const Walk walk{own.position(), own.airborne(), now.place.id, now.place.floor.height};
    const std::optional<Walk> before = std::exchange(walk_, walk);
    if (!before) return;
    if (walk.place != before->place || walk.floor != before->floor) {
        sound_.play_action(walk.place == before->place ? "elevator"
                           : now.place.outdoors()      ? "door-close"
                                                       : "door-open");
        return;
    }
    if (Vec2(walk.position.x - before->position.x, walk.position.z - before->position.z).length() >= longest_move)
        return;
    if (walk.airborne != before->airborne) sound_.play_action(walk.airborne ? "jump" : "land");
    if (steps && !walk.airborne && !seen_.combat.dash())
        sound_.play_action(now.place.outdoors() && seen_.landscape.grass_at(now.self) ? "step-grass" : "step-road");
}

}  // namespace game
