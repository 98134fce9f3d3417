/*
 * Shows the target, four bars, a row of verbs and one status line, and picks targets and words for
 * combat events. The status line has two sources: a passing message from `say`, and the phase that
 * `show` keeps up to date underneath. `tell` chooses between them by the time left in `says_for_`,
 * which `tick` counts down. Buttons only pass their verb on; nothing here changes the fight.
 */
#include "extras/reserve/combat_panel.h"

#include <fmt/format.h>

namespace reserve {

using engine::Json;
using game::CombatPhase;

namespace {

constexpr double reach = 30;  // metres
constexpr double status_seconds = 1.6;

// In the order of `parts` in `show`; bars, names and values share one index.
constexpr const char* resources[] = {"HP", "STAMINA", "CHARGE", "MANA"};
constexpr std::pair<const char*, const char*> verbs[] = {
    {"Strike", "light"},    {"Break", "heavy"}, {"Evade", "dodge"},     {"Guard", "guard"},
    {"Overdrive", "burst"}, {"Skill", "skill"}, {"Focus next", "focus"}};

std::string_view name_of(CombatPhase phase) {
    // Indexed by the phase's number, so the names must keep the order of CombatPhase and cover all
    // its values.
    constexpr std::string_view names[] = {"Down",  "Staggered", "Hit",    "Guard",   "Ready",
                                          "Evade", "Startup",   "Active", "Recovery"};
    return names[static_cast<std::size_t>(phase)];
}

// "heavy_hit" and "heavyHit" → "Heavy Hit"
std::string words(std::string_view kind) {
    const auto is_capital = [](char c) { return c >= 'A' && c <= 'Z'; };
    std::string out;
    for (const char c : kind) {
        // A capital that already follows a space gets no second one, so "heavy_Hit" also becomes
        // "Heavy Hit".
        const bool begins = out.empty() || out.back() == ' ';
        if (c == '_') {
            out += ' ';
        } else if (begins) {
            out += c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c;
        } else if (is_capital(c)) {
            (out += ' ') += c;
        } else {
            out += c;
        }
    }
    return out;
}

}  // namespace

// Goes round the targets by key in one pass, without sorting them. With a, c and f in reach, c
// leads to f and f back to a. A focus that is dead, out of reach or unknown starts again at the
// first, and null means nobody is left. The result points into `all`.
const Target* Target::after(std::string_view focus, const std::vector<Target>& all, engine::Vec3 from) {
    const Target *first = nullptr, *next = nullptr;
    bool known = false;
    for (const Target& target : all) {
        if (target.health <= 0 || (target.position - from).length() >= reach) continue;
        known |= target.key == focus;
        if (!first || target.key < first->key) first = &target;
        if (target.key > focus && (!next || target.key < next->key)) next = &target;
    }
    return known && next ? next : first;
}

std::string cry_of(const Json& event, std::string_view self) {
    const std::string kind = engine::text_or(event, "kind");
    if (self.empty() || (engine::text_or(event, "actorId") != self && engine::text_or(event, "targetId") != self))
        return {};
    // A broken poise outranks everything else, damage included.
    if (engine::bool_or(event, "poiseBreak", false)) return "BREAK!";
    if (kind == "whiff" && engine::text_or(event, "reason") == "No contact") return "Miss";
    const double damage = engine::number_or(event, "damage", 0);
    // "heavy_hit" with a damage of 12.5 reads "Heavy Hit · -12.5"; without damage, the words stand
    // alone.
    return damage > 0 ? fmt::format("{} · -{}", words(kind), damage) : words(kind);
}

CombatPanel::CombatPanel(std::function<void(const char* verb)> press) {
    auto& column = add<engine::Column>();
    column.add<engine::Label>("Combat");
    target_ = &column.add<engine::Label>("Target: none");
    auto& grid = column.add<engine::Grid>(2);
    for (std::size_t i = 0; i < bars_.size(); ++i) {
        grid.add<engine::Label>(resources[i]);
        bars_[i] = &grid.add<engine::ProgressBar>();
        bars_[i]->expand({1, 0});
    }
    auto& buttons = column.add<engine::Grid>(3);
    for (const auto& [label, verb] : verbs) buttons.add<engine::Button>(label, [press, verb = verb] { press(verb); });
    status_ = &column.add<engine::Label>();
}

void CombatPanel::show(const game::CombatState& own, double now, double burst_energy, std::string_view target) {
    target_->set_text(fmt::format("Target: {}", target.empty() ? "none" : target));
    // Unknown health shows as an empty bar. The lower limit of 1 keeps a burst cost of 0 from
    // dividing by zero; an energy of 30 with a cost of 60 fills half.
    const double parts[] = {own.health.value_or(0) / own.max_health, own.stamina / own.max_stamina,
                            own.energy / std::max(1.0, burst_energy), own.mana / own.max_mana};
    for (std::size_t i = 0; i < bars_.size(); ++i) bars_[i]->set_value(100 * std::clamp(parts[i], 0.0, 1.0));
    // Only stored, so that a message still on show is not overwritten.
    phase_ = fmt::format("{} · confirmed by server", name_of(game::CombatClock::phase(own, now)));
    tell();
}

// A new message replaces the old one and gets its full time again.
void CombatPanel::say(std::string status) {
    said_ = std::move(status);
    says_for_ = status_seconds;
    tell();
    animate();
}

bool CombatPanel::tick(double seconds) {
    says_for_ -= seconds;
    if (says_for_ > 0) return true;
    // The time is up, so this puts back the latest phase, which may have changed while the message
    // stood.
    tell();
    return false;
}

void CombatPanel::tell() { status_->set_text(says_for_ > 0 ? said_ : phase_); }

}  // namespace reserve
