#pragma once
// Rows to choose from: a list that stays, a menu that pops up, a drop-down that shows the choice.
#include "engine/ui/button.h"
#include "engine/ui/window.h"

namespace engine {

struct ListItem {
    std::string text;
    int id = 0;
    bool enabled = true;
    std::optional<Icon> icon = {};
};

// As high as all its rows: put it into a ScrollArea.
class List : public Control {
public:
    explicit List(Kind kind = Kind::list);
    std::function<void(int index)> on_pick;  // by the player

    void set_items(std::vector<ListItem> items);
    const std::vector<ListItem>& items() const { return items_; }
    void select(int index);  // -1: none
    int selected() const { return selected_; }
    Rect row(int index) const;

    bool pointer(const PointerEvent& event) override;
    bool key(const KeyEvent& event) override;
    void state_changed() override;
    Rect caret_area() const override;

protected:
    double measure_width() const override;
    double measure_height(double) const override;
    void draw(const Painter& painter) const override;

private:
    double row_height() const;
    int row_at(Vec2 point) const;
    void pick(int index);
    std::vector<ListItem> items_;
    int selected_ = -1, pointed_ = -1;
};

// Goes when the player picks, presses Escape or points elsewhere.
class Menu : public Layer {
public:
    // Opens below `at`, a box in the view, or above it where there is more room.
    Menu(std::vector<ListItem> items, const Rect& at, std::function<void(int index)> on_pick);
    List& list() const { return *list_; }

    bool pointer(const PointerEvent& event) override;
    bool key(const KeyEvent& event) override;

protected:
    void arrange() override;

private:
    Rect at_;
    Panel* panel_;
    List* list_;
};

class DropDown : public Button {
public:
    explicit DropDown(std::vector<ListItem> items, int selected = 0, std::function<void(int index)> on_pick = {});
    std::function<void(int index)> on_pick;  // by the player
    void set_items(std::vector<ListItem> items, int selected = 0);
    const std::vector<ListItem>& items() const { return items_; }
    void select(int index);
    int selected() const { return selected_; }
    Menu* menu() const { return menu_.get(); }  // while open

protected:
    double measure_width() const override;
    double mark_width() const override;
    void draw(const Painter& painter) const override;

private:
    void open();
    std::vector<ListItem> items_;
    int selected_ = -1;
    Owned<Menu> menu_;
};

}  // namespace engine
