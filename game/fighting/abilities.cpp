#include "game/fighting/abilities.h"

#include <cmath>

namespace game {
namespace {

constexpr char catalog_file[] = "ports/combat-flow-v1/combat-catalog-v4.json";
constexpr char flow_file[] = "ports/combat-flow-v1/policy-v5.json";
constexpr char weapons_file[] = "ports/attack-motion-tuning-v1/weapon-profiles-v1.json";
constexpr char fists[] = "unarmed";

using engine::JsonReader;

double number(const JsonReader& json, std::string_view key, double otherwise = 0) {
    return json.has(key) ? json[key].number() : otherwise;
}
bool flag(const JsonReader& json, std::string_view key) { return json.has(key) && json[key].boolean(); }
std::string text(const JsonReader& json, std::string_view key) { return json.has(key) ? json[key].text() : ""; }

AbilityVariant::Blow read_blow(const JsonReader& json) {
    return {number(json, "damage"), number(json, "poise"), number(json, "stamina"), number(json, "manaCost"),
            number(json, "push")};
}

AbilityVariant read_variant(const JsonReader& json) {
    AbilityVariant variant{.id = json["id"].text(),
                           .label = json["label"].text(),
                           .smash = text(json, "condition") == "airborne-smash",
                           .range = number(json, "range"),
                           .minimum_range = number(json, "minimumRange"),
                           .facing_degrees = number(json, "facingDegrees", 360),
                           .max_vertical_distance = number(json, "maxVerticalDistance"),
                           .allow_unfocused = !json.has("allowUnfocused") || json["allowUnfocused"].boolean(),
                           .blows = {read_blow(json)},
                           .shots = json.has("shots") ? static_cast<int>(json["shots"].integer()) : 1,
                           .beam_radius = number(json, "beamRadius", 1),
                           .beam_height = number(json, "beamOriginHeight", 1.18),
                           .beam_forward = number(json, "beamOriginForward", 0.72)};
    if (json.has("projectile")) {
        const JsonReader shot = json["projectile"];
        variant.projectile = {shot["radius"].number(), shot["originHeight"].number(), shot["airPitchRadians"].number(),
                              shot["speed"].number()};
    }
    return variant;
}

Ability read_ability(const JsonReader& json) {
    const JsonReader source = json["source"];
    return {.id = json["id"].text(),
            .verb = json["verb"].text(),
            .handler = json["handler"].text(),
            .source = {.kind = source["kind"].text(),
                       .inventory_kind = text(source, "inventoryKind"),
                       .empty_hands = flag(source, "requiresEmptyHands"),
                       .equipped = flag(source, "requiresEquipped"),
                       .full_set = flag(source, "requiresFullSet"),
                       .burst = flag(source, "requiresBankai"),
                       .excluded_weapons = source.has("excludedWeapons") ? source["excludedWeapons"].texts()
                                                                         : std::vector<std::string>()},
            .ground = read_variant(json["variants"]["ground"]),
            .air = read_variant(json["variants"]["air"])};
}

const Ability* find_in(const std::vector<Ability>& all, std::string_view id) {
    const auto found = std::find_if(all.begin(), all.end(), [&](const Ability& a) { return a.id == id; });
    return found == all.end() ? nullptr : &*found;
}

}  // namespace

engine::Result<Abilities> Abilities::load(const engine::Package& package) {
    engine::Documents documents(package);
    Abilities abilities;
    const auto read = [&](const char* file, void (Abilities::*part)(const JsonReader&)) {
        const auto done =
            engine::read_document(package, file, [&](const JsonReader& json) { (abilities.*part)(json); });
        if (!done) documents.refuse(done.error());
    };
    read(catalog_file, &Abilities::read_catalog);
    read(flow_file, &Abilities::read_flow);
    read(weapons_file, &Abilities::read_weapons);
    if (!documents.sound()) return documents.done(Abilities());

    std::vector<std::string> hands = {""};  // empty, and each weapon; fists stand for any other
    for (const auto& [kind, profile] : abilities.weapons_) hands.push_back(kind);
    for (const std::string& weapon : hands)
        for (const Ability& ability : abilities.catalog_)
            abilities.refined_[weapon].push_back(abilities.refined(ability, weapon));
    return abilities;
}

void Abilities::read_catalog(const JsonReader& json) {
    for (const JsonReader& ability : json["abilities"].items()) catalog_.push_back(read_ability(ability));
    for (const JsonReader& bit : json["orvanth"]["armorBits"].items()) armor_bits_.push_back(bit.integer());
}

void Abilities::read_flow(const JsonReader& json) {
    for (const JsonReader& step : json["primaryChain"].items()) chain_.push_back(read_blow(step));
    if (chain_.empty()) json["primaryChain"].refuse("is empty");
    const JsonReader kick = json["kick"];
    kick_ = {.range = kick["range"].number(),
             .air_range = kick["airRange"].number(),
             .height = kick["height"].number(),
             .clip = kick["clip"].text(),
             .air_clip = kick["airClip"].text(),
             .blow = read_blow(kick)};
    fist_clips_ = json["motion"]["primaryClips"].texts();
    if (fist_clips_.size() != 4) json["motion"]["primaryClips"].refuse("has not four clips");
    const auto factors = [](const JsonReader& of) {
        return Factors{of["damageMultiplier"].number(), of["poiseMultiplier"].number()};
    };
    for (const JsonReader& weapon : json["weaponProfiles"].members())
        forces_[weapon.key()] = {.strikes = factors(weapon["primary"]), .kicks = factors(weapon["secondary"])};
    if (!forces_.contains(fists)) json["weaponProfiles"].refuse("lacks fists");
}

void Abilities::read_weapons(const JsonReader& json) {
    for (const JsonReader& weapon : json["profiles"].members()) {
        WeaponProfile& profile = weapons_[weapon.key()];
        profile = {weapon["reach"].number(), weapon["heavyReach"].number(), weapon["airImpactRadius"].number(), {}};
        for (std::size_t i = 0; i < profile.arcs.size(); ++i) profile.arcs[i] = weapon["arcs"][i].vec2();
    }
    if (!weapons_.contains(fists)) json["profiles"].refuse("lacks fists");
}

const WeaponProfile& Abilities::weapon(std::string_view kind) const {
    const auto found = weapons_.find(kind);
    return found == weapons_.end() ? weapons_.find(fists)->second : found->second;
}

Ability Abilities::refined(Ability ability, std::string_view weapon) const {
    if (ability.handler != "melee") return ability;
    if (ability.source.kind == "weapon") weapon = ability.source.inventory_kind;  // it needs that one
    const WeaponProfile& profile = this->weapon(weapon);
    const auto known = forces_.find(weapon);
    const Force& force = known == forces_.end() ? forces_.find(fists)->second : known->second;
    const auto scaled = [](AbilityVariant::Blow blow, const Factors& factors) {
        blow.damage = std::round(blow.damage * factors.damage);
        blow.poise = std::round(blow.poise * factors.poise);
        return blow;
    };
    const bool kick = ability.id == "kick", light = ability.verb == "light";
    for (AbilityVariant* variant : {&ability.ground, &ability.air}) {
        if (kick) {
            variant->range = variant == &ability.air ? kick_.air_range : kick_.range;
            const double push = variant->blow(0).push;
            variant->blows = {scaled(kick_.blow, force.kicks)};
            variant->blows.front().push = push;
            variant->limb_clips = {variant == &ability.air ? kick_.air_clip : kick_.clip};
            continue;
        }
        if (variant->smash) {
            variant->range = profile.smash_radius;
            continue;
        }
        variant->range = ability.verb == "heavy" ? profile.heavy_reach : profile.reach;
        if (!light) continue;
        variant->blows.clear();
        for (const AbilityVariant::Blow& step : chain_) variant->blows.push_back(scaled(step, force.strikes));
        if (weapon.empty() || weapon == fists) variant->limb_clips = fist_clips_;
    }
    return ability;
}

std::string_view Abilities::canonical(std::string_view action) {
    static constexpr std::pair<std::string_view, std::string_view> aliases[] = {
        {"kick", "skill:kick"},
        {"strike", "light"},
        {"attack", "light"},
        {"punch", "light"},
        {"pulse", "skill"},
        {"royal-tamrik-shot", "light"},
        {"royal-tamrik-volley", "skill"},
        {"overdrive", "burst"},
        {"charge", "melee_charge_start"},
        {"charge_cancel", "melee_charge_cancel"},
        {"gate-of-tamriks", "skill:gate-of-tamriks"}};
    for (const auto& [alias, verb] : aliases)
        if (action == alias) return verb;
    return action;
}

std::string_view Abilities::strike_verb(const CombatAccess& access) {
    return access.weapon == "pixel_blaster" && !access.full_set ? "fire" : "light";
}

const std::vector<Ability>& Abilities::with(std::string_view weapon) const {
    const auto known = refined_.find(weapon);
    return known == refined_.end() ? refined_.find(fists)->second : known->second;
}

const Ability* Abilities::find(std::string_view id, std::string_view weapon) const { return find_in(with(weapon), id); }

const Ability* Abilities::listed(std::string_view id) const { return find_in(catalog_, id); }

const Ability* Abilities::find_skill(std::string_view item_kind) const {
    const auto found = std::find_if(catalog_.begin(), catalog_.end(), [&](const Ability& a) {
        return a.source.kind == "owned-skill" && a.source.inventory_kind == item_kind;
    });
    return found == catalog_.end() ? nullptr : &*found;
}

bool Abilities::full_set(std::int64_t mask) const {
    return armor_bits_.size() == 6 &&
           std::all_of(armor_bits_.begin(), armor_bits_.end(), [&](std::int64_t bit) { return (mask & bit) == bit; });
}

bool Abilities::usable(const Ability& ability, const CombatAccess& access) const {
    const Ability::Source& source = ability.source;
    if (source.burst && !access.burst) return false;
    if (ability.id == "gate-of-tamriks" && access.full_set) return true;
    if (source.empty_hands && !access.weapon.empty()) return false;
    if (std::count(source.excluded_weapons.begin(), source.excluded_weapons.end(), access.weapon)) return false;
    if (source.equipped && access.equipped_skill != ability.id) return false;
    if (source.full_set && !access.full_set) return false;
    if (source.kind == "weapon") return access.weapon == source.inventory_kind;
    if (source.kind == "owned-skill")
        return std::count(access.owned.begin(), access.owned.end(), source.inventory_kind) > 0;
    return source.kind == "starter";
}

const Ability* Abilities::resolve(std::string_view verb, const CombatAccess& access) const {
    const auto named = [&](std::string_view id) { return find(id, access.weapon); };
    const auto usable_or_none = [&](const Ability* ability) {
        return ability && usable(*ability, access) ? ability : nullptr;
    };

    const bool light = verb == "light" || verb == "fire";
    if (access.weapon == "tamrik") {
        if (verb == "burst") return nullptr;
        if (light && access.burst) return named("tamrik-bankai-wave");
    }
    if (access.full_set && verb == "burst") return usable_or_none(named("gate-of-tamriks"));
    if (verb.starts_with("skill:")) {
        const std::string_view id = verb.substr(6);
        if (access.full_set && (id == "pulse" || id == "zephrane")) return nullptr;
        const Ability* ability = usable_or_none(named(id));
        return ability && ability->verb == "skill" ? ability : nullptr;
    }
    if (access.full_set && light) return usable_or_none(named("royal-tamrik-shot"));
    const Ability* ability = nullptr;
    if (access.full_set && (verb == "skill" || verb == "heavy"))
        ability = named("royal-tamrik-volley");
    else if (verb == "skill")
        ability = named(access.equipped_skill.empty() ? "pulse" : access.equipped_skill);
    else
        for (const Ability& other : with(access.weapon))
            if (other.verb == verb && usable(other, access)) return &other;
    if (const Ability* found = usable_or_none(ability)) return found;
    return verb == "skill" ? usable_or_none(named("pulse")) : nullptr;
}

}  // namespace game
