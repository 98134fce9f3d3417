#include "game/skills/skill_grid.h"

#include <fmt/format.h>

#include <cmath>

#include "game/ui/labels.h"

namespace game {

using engine::Vec2;

namespace {

constexpr int icon_rows = 24;     // as drawn
constexpr double blink_ms = 700;  // of the star, once it is full
constexpr std::string_view against_king = "king:";

}  // namespace

SkillGrid::SkillGrid(const Foreground& front, const ItemParts& items, SkillLayout& layout, KeyBindings& keys,
                     Fight& fight, Uses uses)
    : interface_(front.interface),
      items_(items),
      layout_(layout),
      keys_(keys),
      fight_(fight),
      uses_(std::move(uses)),
      layer_(front.services.ui),
      dash_(layer_.canvas().add<SkillCell>(front.interface.theme, "", [this] { uses_.press(Action::dash); })),
      jump_(layer_.canvas().add<SkillCell>(front.interface.theme, "", [this] { uses_.press(Action::jump); })) {
    for (int slot = 0; slot < slot_count; ++slot)
        slots_[static_cast<std::size_t>(slot)] = &layer_.canvas().add<SkillCell>(
            front.interface.theme, "", [this, slot] { uses_.press(slot_action(slot)); });
    for (SkillCell* cell : cells()) cell->set_press_at_once(true);  // in a fight thumbs slip
    heard_.push_back(layout.changed.connect([this] { refresh(); }));
    heard_.push_back(keys.changed.connect([this] { refresh(); }));
}

// ---- What they show

void SkillGrid::lay_out(const HudSpace& space) {
    space_ = space;
    layer_.lay_out(space);
    for (SkillCell* cell : cells()) {
        cell->restyle().font = interface_.theme.fonts().small;
        cell->restyle().font_size = space.small_letters();
    }
    dash_.place(space.cell(2, 0));
    jump_.place(space.cell(2, 1));
    refresh();
}

// A kick stands below the strike.
std::array<int, slot_count> SkillGrid::order() const {
    int strike = -1, kick = -1;
    for (int slot = 0; slot < slot_count; ++slot) {
        const std::string& skill = layout_.slots()[static_cast<std::size_t>(slot)].skill;
        if (skill == "strike") strike = slot;
        if (skill == "kick") kick = slot;
    }
    std::array<int, slot_count> order{0, 1, 2, 3};
    if (strike < 0 || kick < 0) return order;
    std::array<int, 2> others{};
    std::size_t found = 0;
    for (int slot = 0; slot < slot_count; ++slot)
        if (slot != strike && slot != kick) others[found++] = slot;
    return {strike, others[0], kick, others[1]};
}

void SkillGrid::refresh() {
    std::array<engine::Key, slot_count> keys{};
    std::array<std::string, slot_count> skills;
    for (std::size_t i = 0; i < keys.size(); ++i) {
        keys[i] = KeyBindings::key_named(layout_.slots()[i].key);
        if (const Skill* skill = layout_.skill_in(static_cast<int>(i))) skills[i] = skill->label;
    }
    keys_.set_slot_keys(keys, std::move(skills));
    weapon_ = fight_.combat().access().weapon;

    int place = 0;
    for (const int slot : order()) {
        SkillCell& cell = *slots_[static_cast<std::size_t>(slot)];
        cell.place(space_.cell(place % 2, place / 2));
        ++place;
        const Skill* skill = layout_.skill_in(slot);
        const auto index = static_cast<std::size_t>(slot);
        const bool has_key = keys_.meanings(keys[index])[1] == slot_action(slot);  // "Controls" may have taken it away
        const std::string key = has_key ? interface_.theme.key_label(layout_.slots()[index].key) : "";
        show(cell, skill ? skill->id : "add", "Add", key);
        if (skill) introduce(cell, *skill, key);
    }
    charge_ = -1;
    show(dash_, "dash", "Dash", interface_.theme.key_label(keys_.key_name(Action::dash)));
    dash_.set_tooltip(fmt::format("{} · {} stamina · {}s cooldown", dash_.tooltip(), stamina_for("dodge"),
                                  fight_.combat().rules().book().timing().dash_again / 1000.0));
    show(jump_, "jump", "Jump", interface_.theme.key_label(keys_.key_name(Action::jump)));
}

void SkillGrid::show(SkillCell& cell, std::string_view role, std::string_view name, std::string_view key) const {
    cell.show(icon(role), space_.touch ? "" : key);
    cell.set_accessible_name(std::string(name));
    cell.set_tooltip(with_key(name, key));
}

void SkillGrid::introduce(engine::Control& button, const Skill& skill, std::string_view key) const {
    const bool strikes = skill.action == Action::strike;
    button.set_accessible_name(strikes ? fmt::format("Strike with {}", weapon_name()) : skill.label);
    if (skill.action == Action::kick)
        button.set_tooltip(fmt::format("Kick · secondary attack · {} stamina", stamina_for("skill:kick")));
    else if (!skill.verb.empty())
        button.set_tooltip(skill.description);
    else
        button.set_tooltip(with_key(strikes ? fmt::format("Strike · {}", weapon_name()) : skill.label, key));
}

std::string_view SkillGrid::weapon_name() const {
    return weapon_.empty() || weapon_ == no_item ? "Unarmed" : items_.catalog.name(weapon_);
}

// The weapon in hand as it strikes, in its own pixels.
std::optional<engine::Icon> SkillGrid::weapon_icon() const {
    const auto weapon = items_.strikes.weapons.find(weapon_);
    if (weapon == items_.strikes.weapons.end()) return std::nullopt;
    const Vec2 size{static_cast<double>(weapon->second->width()), static_cast<double>(weapon->second->height())};
    return engine::Icon{weapon->second, {0, 0, size.x, size.y}, size};
}

std::optional<engine::Icon> SkillGrid::icon(std::string_view role) const {
    const double screen = space_.scale * interface_.display.scale(),
                 pixel = std::max(1.0, std::floor(0.64 * space_.cell_size() / icon_rows * screen)) / screen;
    auto weapon = role == "strike" ? weapon_icon() : std::nullopt;
    if (!weapon) return interface_.icons.texture(role, icon_rows, pixel, screen);
    weapon->size = weapon->size * pixel;
    return weapon;
}

std::optional<engine::Icon> SkillGrid::tile_icon(const Skill& skill) const {
    std::optional<engine::Icon> icon = interface_.icon(skill.id);
    auto weapon = skill.action == Action::strike ? weapon_icon() : std::nullopt;
    if (!weapon || !icon) return icon;
    const double fitting = icon->size.y / weapon->size.y, screen = interface_.display.scale(),
                 pixel = std::min(fitting, std::max(1.0, std::round(fitting * screen)) / screen);
    weapon->size = weapon->size * pixel;
    return weapon;
}

// ---- How ready they are

void SkillGrid::update(bool choosing) {
    if (fight_.combat().access().weapon != weapon_) {
        refresh();
        weapon_changed.emit();
    }
    const int charge = static_cast<int>(fight_.combat().own().energy);
    const bool charged = std::exchange(charge_, charge) != charge;
    for (int slot = 0; slot < slot_count; ++slot) {
        const Skill* skill = layout_.skill_in(slot);
        const Readiness now = skill ? readiness(*skill) : Readiness();
        SkillCell& cell = *slots_[static_cast<std::size_t>(slot)];
        cell.set_ready(now.share);
        cell.set_charge(now.charge);
        cell.set_seconds(now.seconds);
        cell.set_choosable(choosing);
        cell.set_on(skill && skill->action == Action::guard && fight_.combat().guard_held());
        cell.set_beckons(now.charge >= 1 && now.seconds <= 0,
                         std::fmod(fight_.combat().world_ms(), blink_ms) < blink_ms / 2);
        if (charged && skill && skill->action == Action::burst)
            cell.set_tooltip(fmt::format("Bankai charge {} / {:.0f} · Gain charge from confirmed hits.", charge,
                                         fight_.combat().rules().book().burst().cost));
    }
    dash_.set_ready(affordable("dodge"));
    jump_.set_ready(fight_.combat().jump_refusal().empty() ? 1 : 0);
}

SkillGrid::Readiness SkillGrid::readiness(const Skill& skill) const {
    const CombatController& combat = fight_.combat();
    const FightBook::Burst& burst = combat.rules().book().burst();
    if (skill.verb.starts_with(against_king)) {
        const std::optional<double> ready_at = uses_.ready_at(skill.id);
        const double left = ready_at ? std::max(0.0, *ready_at - combat.world_ms()) : 0;
        return {.share = ready_at && left <= 0 ? 1.0 : 0.0, .seconds = left / 1000};
    }
    if (!skill.verb.empty()) return {affordable(skill.verb)};
    switch (skill.action) {
        case Action::strike:
            return {affordable(combat.primary_verb())};
        case Action::kick:
            return {affordable("skill:kick")};
        case Action::pulse:
            return {affordable("skill")};
        case Action::burst: {
            const double left = combat.own().burst_until - combat.world_ms(),
                         charge = combat.own().energy / std::max(1.0, burst.cost);
            if (left > 0) return {left / burst.lasts_ms, charge, left / 1000};
            return {charge, charge};
        }
        default:
            return {};
    }
}

double SkillGrid::stamina_for(std::string_view verb) const {
    const auto strike = fight_.combat().rules().book().strike(verb, fight_.combat().access(), false);
    return strike ? strike->blow().stamina : 0;
}

// How much of what it costs is there.
double SkillGrid::affordable(std::string_view verb) const {
    const CombatController& combat = fight_.combat();
    const auto strike = combat.rules().book().strike(verb, combat.access(), false);
    if (!strike || !combat.known()) return 1;
    const AbilityVariant::Blow& cost = strike->blow();
    const double stamina = cost.stamina > 0
                               ? combat.rules().clock.stamina(combat.own(), combat.world_ms()) / cost.stamina
                               : 1,
                 mana = cost.mana > 0 ? combat.own().mana / cost.mana : 1;
    return std::min(stamina, mana);
}

// ---- What they do

bool SkillGrid::press(Action action) {
    for (int slot = 0; slot < slot_count; ++slot) {
        if (action != slot_action(slot)) continue;
        const Skill* skill = layout_.skill_in(slot);
        if (!skill) return uses_.choose(), true;
        return skill->verb.empty() ? fight_.press(skill->action) : fight_.request(skill->verb);
    }
    return false;
}

bool SkillGrid::holds(Action action) const {
    for (int slot = 0; slot < slot_count; ++slot)
        if (action == slot_action(slot)) return layout_.skill_in(slot);
    return false;
}

std::optional<int> SkillGrid::slot_at(Vec2 point) const {
    for (int slot = 0; slot < slot_count; ++slot)
        if (slots_[static_cast<std::size_t>(slot)]->global_rect().contains(point)) return slot;
    return {};
}

}  // namespace game
