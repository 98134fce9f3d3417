#include "game/fighting/fight_book.h"

#include <cmath>

namespace game {

using engine::JsonReader;

namespace {

constexpr int series_length = 4;

int whole(const JsonReader& json) { return static_cast<int>(json.integer()); }

}  // namespace

std::string_view Strike::limb_clip() const {
    const std::vector<std::string>& clips = variant->limb_clips;
    return clips.empty() ? std::string_view() : clips[std::min<std::size_t>(combo, clips.size() - 1)];
}

engine::Result<FightBook> FightBook::load(const engine::Package& package) {
    engine::Documents documents(package);
    FightBook book;
    book.abilities_ = documents.load<Abilities>();
    documents.read("ports/combat-flow-v1/combat-catalog-v4.json",
                   [&](const JsonReader& json) { book.read_catalog(json); });
    documents.read("ports/combat-flow-v1/combat-clock-v2.json", [&](const JsonReader& json) { book.read_clock(json); });
    documents.read("jump-v14.json", [&](const JsonReader& json) { book.read_resources(json); });
    return documents.done(std::move(book));
}

void FightBook::read_catalog(const JsonReader& json) {
    const JsonReader policy = json["policy"], burst = policy["burst"], cadence = policy["cadence"], hit = policy["hit"];
    burst_ = {.lasts_ms = whole(burst["durationMs"]),
              .cost = burst["energyCost"].number(),
              .per_hit = burst["energyPerHit"].number(),
              .most = burst["maxEnergy"].number(),
              .damage = burst["damageMultiplier"].number()};
    timing_.press_waits = whole(cadence["inputBufferMs"]);
    timing_.press_is_kept = whole(policy["airborne"]["takeoffInputBufferMs"]);
    timing_.series_goes_on = whole(cadence["comboWindowMs"]);
    timing_.hit_freeze = whole(hit["freezeMs"]);
    timing_.hurt_freeze = whole(hit["hurtFreezeMs"]);
    for (const JsonReader& ability : json["abilities"].items()) {
        if (ability["id"].text() != "dodge") continue;
        const JsonReader dash = ability["variants"]["ground"];
        timing_.dash_again = whole(dash["cooldownMs"]);
        timing_.untouchable_from = whole(dash["untouchableFromMs"]);
        timing_.untouchable_until = whole(dash["untouchableUntilMs"]);
    }
}

void FightBook::read_clock(const JsonReader& json) {
    frame_ms_ = json["frameMs"].number();
    const JsonReader policy = json["policy"], reaction = policy["reaction"];
    timing_.down = whole(policy["practice"]["playerRecoveryMs"]);
    timing_.knocked_down = whole(reaction["knockdownMs"]);
    timing_.fall = whole(reaction["fallMs"]);
    timing_.get_up = whole(reaction["getUpMs"]);
    for (const JsonReader& each : json["moves"].members()) {  // ability|variant|environment|combo
        std::vector<std::string> part(1);
        for (const char c : each.key())
            if (c == '|')
                part.emplace_back();
            else
                part.back() += c;
        if (part.size() != 4 || part[3].size() != 1) {
            each.refuse("is no ability, variant, environment and combo");
            continue;
        }
        Move move{.clip = each["clip"].text(),
                  .pulse = each["handler"].text() == "pulse",
                  .chain = each.has("chain") && each["chain"].boolean(),
                  .startup = each["startup"].number(),
                  .active = each["active"].number(),
                  .recovery_hit = each["recoveryHit"].number(),
                  .recovery_whiff = each["recoveryWhiff"].number()};
        if (each.has("movementMultiplier")) move.movement_multiplier = each["movementMultiplier"].number();
        const auto ms = [&](double frames) { return static_cast<int>(std::lround(frames * frame_ms_)); };
        move.active_at = ms(move.startup);
        move.active_end = move.active_at + ms(move.active);
        move.end_after_hit = move.active_end + ms(move.recovery_hit);
        move.end_after_miss = move.active_end + ms(move.recovery_whiff);
        moves_[{part[0], part[1], part[2] == "air", part[3][0] - '0'}] = std::move(move);
    }
}

void FightBook::read_resources(const JsonReader& json) {
    const JsonReader policy = json["policy"], has = policy["resources"], guard = policy["guard"];
    resources_ = {.stamina = has["stamina"].number(),
                  .stamina_back = has["staminaRegenPerSecond"].number(),
                  .mana = has["mana"].number(),
                  .mana_back = has["manaRegenPerSecond"].number(),
                  .guard_drain = has["guardDrainPerSecond"].number(),
                  .jump = policy["jump"]["stamina"].number(),
                  .rest_ms = whole(has["staminaRegenDelayMs"]),
                  .guard_break_ms = whole(guard["breakStunMs"]),
                  .guarded_damage = guard["damageTaken"].number(),
                  .guard_cost = guard["staminaPerDamage"].number()};
    timing_.jump_after_hit =
        static_cast<int>(std::lround(json["followThroughFrames"].number() * json["frameMs"].number()));
}

const Move* FightBook::move(const std::string& ability, const std::string& variant, bool in_air, int combo) const {
    const auto found = moves_.find(std::tie(ability, variant, in_air, combo));
    return found == moves_.end() ? nullptr : &found->second;
}

std::optional<Strike> FightBook::strike(std::string_view verb, const CombatAccess& hands, bool in_air,
                                        const Series& last) const {
    const Ability* ability = abilities_.resolve(verb, hands);
    if (!ability) return {};
    const bool flies = in_air || verb == "dodge";  // a dash leaves the ground
    const AbilityVariant& variant = ability->variant(flies);
    const bool goes_on =
        (verb == "light" || verb == "fire") && last.ability == ability->id && last.rested_ms <= timing_.series_goes_on;
    const int combo = goes_on ? (last.combo + 1) % series_length : 0;
    const Move* move = this->move(ability->id, variant.id, flies, combo);
    if (!move) return {};
    return Strike{ability, &variant, move, combo};
}

}  // namespace game
