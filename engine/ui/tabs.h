#pragma once
// Buttons of which one is chosen, each with the page that it shows.
//     auto& tabs = column.add<Tabs>();
//     tabs.add_tab("Character", column.add<Column>());
//     tabs.add_tab("Bag", column.add<Grid>(4));
#include "engine/ui/button.h"
#include "engine/ui/containers.h"

namespace engine {

class Tabs : public Box {
public:
    explicit Tabs(Axis axis = Axis::across) : Box(axis) {}
    std::function<void(int)> on_pick;  // by the player

    Button& add_tab(std::string text);  // the first one is chosen
    Button& add_tab(std::string text, Control& page);
    void select(int index);
    int selected() const { return selected_; }

private:
    void show();
    std::vector<std::pair<Handle<Button>, Handle<Control>>> tabs_;  // a page may be missing
    int selected_ = 0;
};

}  // namespace engine
