/*
 * Holds buttons with optional pages and one chosen index, which show() applies to all of them.
 * select() is silent; a press also tells on_pick.
 */
#include "engine/ui/tabs.h"

namespace engine {

Button& Tabs::add_tab(std::string text) {
    const int index = static_cast<int>(tabs_.size());
    // The index stays right because entries are only appended; show() skips a button or page that
    // is gone.
    const auto press = [this, index] {
        select(index);
        if (const auto tell = on_pick) tell(index);
    };
    auto& tab = add<Button>(std::move(text), press, Kind::tab);
    tab.expand({1, 0});
    tabs_.emplace_back(tab, Handle<Control>());
    show();
    return tab;
}

Button& Tabs::add_tab(std::string text, Control& page) {
    Button& tab = add_tab(std::move(text));
    tabs_.back().second = page;
    // The page wasn't known to the first show(), so this one hides it unless its tab is chosen.
    show();
    return tab;
}

void Tabs::select(int index) {
    selected_ = index;
    show();
}

void Tabs::show() {
    for (int i = 0; i < static_cast<int>(tabs_.size()); ++i) {
        const auto& [tab, page] = tabs_[static_cast<std::size_t>(i)];
        if (tab) tab->set_on(i == selected_);
        if (page) page->set_visible(i == selected_);
    }
}

}  // namespace engine
