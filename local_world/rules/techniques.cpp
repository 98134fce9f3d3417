#include "local_world/rules/techniques.h"

#include <algorithm>
#include <cmath>

namespace local_world {

using engine::JsonReader;

namespace {

constexpr float fist_reach = 0.9f;      // metres
constexpr float bullet_radius = 0.25f;  // of what flies without a size of its own

float real(const JsonReader& value) { return static_cast<float>(value.number()); }
float real(const JsonReader& object, std::string_view key) { return object.has(key) ? real(object[key]) : 0; }
int whole(const JsonReader& object, std::string_view key) {
    return object.has(key) ? static_cast<int>(object[key].integer()) : 0;
}
bool flag(const JsonReader& object, std::string_view key) { return object.has(key) && object[key].boolean(); }
int times(int value, double factor) { return static_cast<int>(std::round(value * factor)); }

}  // namespace

engine::Result<Techniques> Techniques::load(const engine::Package& package) {
    engine::Documents documents(package);
    Techniques out;
    documents.read("ports/combat-flow-v1/combat-catalog-v4.json",
                   [&](const JsonReader& read) { out.read_catalog(read); });
    documents.read("ports/attack-motion-tuning-v1/weapon-profiles-v1.json", [&](const JsonReader& read) {
        for (const JsonReader& each : read["profiles"].members())
            out.weapons_[each.key()] = {real(each["reach"]), real(each["heavyReach"]), real(each["airImpactRadius"])};
    });
    documents.read("ports/combat-flow-v1/policy-v5.json", [&](const JsonReader& read) { out.read_flow(read); });
    documents.read("ports/combat-flow-v1/combat-clock-v2.json", [&](const JsonReader& read) { out.read_clock(read); });
    documents.read("jump-v14.json", [&](const JsonReader& read) {
        const JsonReader policy = read["policy"], has = policy["resources"], guard = policy["guard"];
        out.resources_ = {.stamina = has["stamina"].number(),
                          .stamina_back = has["staminaRegenPerSecond"].number(),
                          .mana = has["mana"].number(),
                          .mana_back = has["manaRegenPerSecond"].number(),
                          .guard_drain = has["guardDrainPerSecond"].number(),
                          .jump = policy["jump"]["stamina"].number(),
                          .rest_msec = has["staminaRegenDelayMs"].integer(),
                          .guard_break_msec = guard["breakStunMs"].integer(),
                          .guarded_damage = guard["damageTaken"].number(),
                          .guard_cost = guard["staminaPerDamage"].number()};
    });
    return documents.done(std::move(out));
}

void Techniques::read_catalog(const JsonReader& read) {
    const JsonReader policy = read["policy"], burst = policy["burst"];
    burst_ = {burst["durationMs"].integer(), whole(burst, "energyCost"), whole(burst, "energyPerHit"),
              whole(burst, "maxEnergy"), burst["damageMultiplier"].number()};
    timing_.press_waits = policy["cadence"]["inputBufferMs"].integer();
    timing_.chain_goes_on = policy["cadence"]["comboWindowMs"].integer();
    timing_.hit_freeze = policy["hit"]["freezeMs"].integer();
    timing_.hurt_freeze = policy["hit"]["hurtFreezeMs"].integer();
    for (const JsonReader& each : read["abilities"].items()) {
        const JsonReader source = each["source"];
        const std::string kind = source["kind"].text();
        Ability ability{.id = each["id"].text(), .verb = each["verb"].text(), .handler = each["handler"].text()};
        if (kind == "weapon") ability.weapon = source["inventoryKind"].text();
        if (kind == "owned-skill") ability.item = source["inventoryKind"].text();
        ability.empty_hands = flag(source, "requiresEmptyHands");
        ability.full_set = flag(source, "requiresFullSet");
        ability.bankai = flag(source, "requiresBankai");
        for (const JsonReader& variant : each["variants"].members()) {
            Technique technique{.ability = ability.id,
                                .variant = variant["id"].text(),
                                .environment = variant.key(),
                                .handler = ability.handler,
                                .damage = whole(variant, "damage"),
                                .poise = whole(variant, "poise"),
                                .stamina = real(variant, "stamina"),
                                .mana = real(variant, "manaCost"),
                                .reach = real(variant, "range"),
                                .angle = real(variant, "facingDegrees")};
            if (variant.has("shots")) technique.shots = whole(variant, "shots");
            if (variant.has("projectile")) {
                technique.lane = real(variant["projectile"]["radius"]);
                technique.flight_speed = real(variant["projectile"]["speed"]);
            }
            if (variant.has("beamRadius")) technique.lane = real(variant["beamRadius"]);
            if (ability.handler == "projectile") technique.lane = bullet_radius;
            ability.smashes[variant.key()] =
                variant.has("condition") && variant["condition"].text() == "airborne-smash";
            if (ability.id == "dodge") {
                timing_.dash_again = variant["cooldownMs"].integer();
                timing_.untouchable_from = variant["untouchableFromMs"].integer();
                timing_.untouchable_until = variant["untouchableUntilMs"].integer();
            }
            ability.variants[variant.key()] = std::move(technique);
        }
        abilities_.push_back(std::move(ability));
    }
}

void Techniques::read_flow(const JsonReader& read) {
    for (const JsonReader& step : read["primaryChain"].items())
        chain_.push_back({whole(step, "damage"), whole(step, "poise"), step["stamina"].number()});
    if (chain_.empty()) read["primaryChain"].refuse("is empty");
    const JsonReader kick = read["kick"];
    kick_.damage = whole(kick, "damage");
    kick_.poise = whole(kick, "poise");
    kick_.stamina = kick["stamina"].number();
    kick_.mana = kick["manaCost"].number();
    kick_.reach = real(kick["range"]);
    kick_.clip = kick["clip"].text();
    fists_ = read["motion"]["primaryClips"].texts();
    const auto factors = [](const JsonReader& from) {
        return Factors{from["damageMultiplier"].number(), from["poiseMultiplier"].number()};
    };
    for (const JsonReader& each : read["weaponProfiles"].members()) {
        Weapon& weapon = weapons_[each.key()];
        weapon.primary = factors(each["primary"]);
        weapon.kick = factors(each["secondary"]);
    }
    if (!weapons_.contains("unarmed")) read["weaponProfiles"].refuse("has no \"unarmed\"");
}

void Techniques::read_clock(const JsonReader& read) {
    const double frame = read["frameMs"].number();
    for (const JsonReader& each : read["moves"].members()) {
        const auto msec = [&](std::string_view key) {
            return static_cast<std::int64_t>(std::lround(each[key].number() * frame));
        };
        moves_[each.key()] = {msec("startup"), msec("active"), msec("recoveryHit"), msec("recoveryWhiff")};
    }
    const JsonReader policy = read["policy"], reaction = policy["reaction"];
    timing_.down = policy["practice"]["playerRecoveryMs"].integer();
    timing_.knocked_down = reaction["knockdownMs"].integer();
    timing_.fall = reaction["fallMs"].integer();
    timing_.get_up = reaction["getUpMs"].integer();
}

const Techniques::Weapon& Techniques::weapon(const std::string& kind) const {
    const auto found = weapons_.find(kind);
    return found == weapons_.end() ? weapons_.at("unarmed") : found->second;
}

const Techniques::Ability* Techniques::choose(const std::string& verb, const Hands& hands) const {
    constexpr std::string_view explicit_skill = "skill:";
    std::string id;
    if (verb.starts_with(explicit_skill)) id = verb.substr(explicit_skill.size());
    if (verb == "skill") id = "pulse";
    if (verb == "light" && hands.bankai && hands.weapon == "tamrik") id = "tamrik-bankai-wave";
    const auto found = std::ranges::find_if(abilities_, [&](const Ability& each) {
        if (!id.empty() ? each.id != id || (verb != "light" && each.verb != "skill") : each.verb != verb) return false;
        // Nobody owns a skill or wears the whole royal armour yet.
        return each.item.empty() && !each.full_set && (!each.bankai || hands.bankai) &&
               (!each.empty_hands || hands.weapon.empty()) && (each.weapon.empty() || each.weapon == hands.weapon);
    });
    return found == abilities_.end() ? nullptr : &*found;
}

// The weapon in hand decides over reach and force of whatever strikes with it.
void Techniques::arm(Technique& technique, const Ability& ability, const Hands& hands) const {
    if (ability.handler != "melee") return;
    const Weapon& held = weapon(hands.weapon);
    const bool smash = ability.smashes.at(technique.environment);
    if (ability.id == "kick") {
        technique.damage = times(kick_.damage, held.kick.damage);
        technique.poise = times(kick_.poise, held.kick.poise);
        technique.stamina = kick_.stamina;
        technique.mana = kick_.mana;
        technique.reach = kick_.reach;
        technique.clip = kick_.clip;
    } else if (smash) {
        technique.reach = held.smash_radius;
    } else if (ability.verb == "light") {
        const Step& step = chain_[static_cast<std::size_t>(technique.combo) % chain_.size()];
        technique.damage = times(step.damage, held.primary.damage);
        technique.poise = times(step.poise, held.primary.poise);
        technique.stamina = step.stamina;
        technique.reach = hands.weapon.empty() ? fist_reach : held.reach;
        if (hands.weapon.empty() && !fists_.empty())
            technique.clip = fists_[static_cast<std::size_t>(technique.combo) % fists_.size()];
    } else {
        technique.reach = ability.verb == "heavy" ? held.heavy_reach : held.reach;
    }
}

std::optional<Technique> Techniques::find(const std::string& verb, const Hands& hands, int combo) const {
    const Ability* ability = choose(verb, hands);
    if (!ability) return {};
    auto variant = ability->variants.find(hands.airborne || verb == "dodge" ? "air" : "ground");
    if (variant == ability->variants.end()) variant = ability->variants.begin();
    Technique technique = variant->second;
    technique.combo = verb == "light" || verb == "fire" ? combo : 0;
    arm(technique, *ability, hands);
    const std::string key =
        fmt::format("{}|{}|{}|{}", technique.ability, technique.variant, technique.environment, technique.combo);
    const auto move = moves_.find(key);
    if (move == moves_.end()) return {};
    technique.active_at = move->second.startup;
    technique.active_end = technique.active_at + move->second.active;
    technique.end_after_hit = technique.active_end + move->second.after_hit;
    technique.end_after_miss = technique.active_end + move->second.after_miss;
    return technique;
}

}  // namespace local_world
