#include "game/controls/key_choices.h"

#include <algorithm>

namespace game {

using engine::ListItem;

std::vector<ListItem> key_choices(const KeyBindings::Definition& definition, const DesignTheme& theme) {
    std::vector<ListItem> items;
    for (const std::string& name : definition.choices)
        items.push_back({theme.key_label(name), static_cast<int>(KeyBindings::key_named(name))});
    const auto is_letter = [](const ListItem& item) {
        return item.id >= static_cast<int>(engine::Key::a) && item.id <= static_cast<int>(engine::Key::z);
    };
    const auto first = std::ranges::find_if(items, is_letter), last = std::find_if_not(first, items.end(), is_letter);
    std::sort(first, last, [](const ListItem& one, const ListItem& other) { return one.text < other.text; });
    return items;
}

int find_choice(const std::vector<ListItem>& choices, engine::Key key) {
    const auto found = std::ranges::find(choices, static_cast<int>(key), &ListItem::id);
    return found == choices.end() ? -1 : static_cast<int>(found - choices.begin());
}

}  // namespace game
