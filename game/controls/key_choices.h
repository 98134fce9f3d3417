#pragma once
#include "engine/ui/list.h"
#include "game/controls/key_bindings.h"
#include "game/ui/design_theme.h"

namespace game {

// The keys that an action or a skill can be given, as the player reads them. An item's `id` is its engine::Key.
std::vector<engine::ListItem> key_choices(const KeyBindings::Definition& definition, const DesignTheme& theme);

int find_choice(const std::vector<engine::ListItem>& choices, engine::Key key);  // -1: it can't be chosen

}  // namespace game
