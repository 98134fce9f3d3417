/*
 * Translates between actions and their names through one table, in which the position of a name is
 * the value of its action.
 */
#include "game/controls/action.h"

#include <algorithm>
#include <iterator>

namespace game {
namespace {

constexpr std::string_view names[] = {"",       "left",   "right", "up",        "down",   "run",    "jump",   "dash",
                                      "menu",   "strike", "kick",  "pulse",     "combat", "bankai", "slot_0", "slot_1",
                                      "slot_2", "slot_3", "talk",  "inventory", "mount",  "chat"};
// Catches a name too many or too few, but not two in the wrong order.
static_assert(std::size(names) == action_count);

}  // namespace

std::string_view name_of(Action action) { return names[static_cast<std::size_t>(action)]; }

Action action_named(std::string_view name) {
    const auto found = std::find(std::begin(names), std::end(names), name);
    // "jump" stands at 6, the value of Action::jump. `guard` goes by "combat" and `burst` by
    // "bankai".
    return found == std::end(names) ? Action::nothing : static_cast<Action>(found - std::begin(names));
}

}  // namespace game
