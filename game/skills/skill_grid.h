#pragma once
// What the right thumb finds: four skills, dash and jump. A cell and its key do the same.
#include "game/controls/key_bindings.h"
#include "game/effects/fight.h"
#include "game/items/item_parts.h"
#include "game/skills/skill_cell.h"
#include "game/skills/skill_layout.h"
#include "game/ui/foreground.h"
#include "game/ui/hud_layer.h"

namespace game {

class SkillGrid {
public:
    struct Uses {
        std::function<void(Action)> press;  // of a cell
        std::function<void()> choose;       // an empty one wants a skill
        // When one against the King can be used again, in world milliseconds; none: it is another role's.
        std::function<std::optional<double>(std::string_view skill)> ready_at;
    };
    SkillGrid(const Foreground& front, const ItemParts& items, SkillLayout& layout, KeyBindings& keys, Fight& fight,
              Uses uses);

    void update(bool choosing);  // a place for a skill
    void lay_out(const HudSpace& space);
    bool press(Action action);                                        // of a place: what lies in it
    bool holds(Action action) const;                                  // there is a skill in that place
    std::optional<int> slot_at(engine::Vec2 point) const;             // of the view
    std::optional<engine::Icon> tile_icon(const Skill& skill) const;  // beside its name
    // What a button is called that stands for it, and what one reads there: a strike names the weapon in hand.
    void introduce(engine::Control& button, const Skill& skill, std::string_view key = {}) const;

    engine::Signal<> weapon_changed;  // and with it pictures and names

private:
    struct Readiness {
        double share = 1, charge = -1, seconds = 0;
    };
    void refresh();
    void show(SkillCell& cell, std::string_view role, std::string_view name, std::string_view key) const;
    std::string_view weapon_name() const;
    std::optional<engine::Icon> weapon_icon() const;
    std::optional<engine::Icon> icon(std::string_view role) const;
    Readiness readiness(const Skill& skill) const;
    double stamina_for(std::string_view verb) const;  // that it costs
    double affordable(std::string_view verb) const;
    std::array<int, slot_count> order() const;
    std::array<SkillCell*, slot_count + 2> cells() const {
        return {slots_[0], slots_[1], slots_[2], slots_[3], &dash_, &jump_};
    }

    const Interface& interface_;
    const ItemParts& items_;
    SkillLayout& layout_;
    KeyBindings& keys_;
    Fight& fight_;
    const Uses uses_;
    HudLayer layer_;
    std::array<SkillCell*, slot_count> slots_{};
    SkillCell &dash_, &jump_;
    HudSpace space_;
    std::string weapon_;  // as shown
    int charge_ = -1;     // likewise, of the second form
    engine::Connections heard_;
};

}  // namespace game
