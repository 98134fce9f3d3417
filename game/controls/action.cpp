#include "game/controls/action.h"

#include <algorithm>
#include <iterator>

namespace game {
namespace {

constexpr std::string_view names[] = {"", "left", "right", "up", "down", "run", "jump", "menu"};

}  // namespace

std::string_view name_of(Action action) { return names[static_cast<std::size_t>(action)]; }

Action action_named(std::string_view name) {
    const auto found = std::find(std::begin(names), std::end(names), name);
    return found == std::end(names) ? Action::none : static_cast<Action>(found - std::begin(names));
}

}  // namespace game
