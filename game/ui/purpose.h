#pragma once
// What a button is for, told where it is made: its icon, its sound and its colour of warning follow, whatever its words
// are.
//     set_purpose(row.add<engine::Button>("Destroy 1", [this] { destroy(); }), Purpose::destroy);
#include "engine/ui/button.h"

namespace game {

enum class Purpose : std::uint8_t {
    plain,  // words alone
    add,
    back,  // to what was asked before
    clear,
    close,  // a cross where it has no words
    confirm,
    destroy,
    drop,
    equip,
    leave,
    next,
    previous,
    refresh,
    search,
    unequip,
    upload,
    use,
};

engine::Button& set_purpose(engine::Button& button, Purpose purpose);
Purpose purpose_of(const engine::Control& control);
// For one that has an icon of its own, by its role: a tool, a skill, a place.
engine::Button& set_picture(engine::Button& button, std::string role);
// What one mostly wants now: it glows. A sheet has one at most, which its `lead_with` names.
engine::Button& set_leading(engine::Button& button, bool leads = true);

}  // namespace game
