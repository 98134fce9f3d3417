#pragma once
// Rows to choose from: a list that stays, a menu that pops up, a drop-down that shows the choice.
#include "engine/ui/scroll_area.h"
#include "engine/ui/window.h"

namespace engine {

struct ListItem {
    std::string text;
    int id = 0;
    bool enabled = true;
    std::optional<Icon> icon = {};
};

// As high as all its rows: put it into a ScrollArea. The rows are buttons, all of one height. Only those in sight
// exist, so that thousands cost no more than a dozen.
class List : public Control {
public:
    explicit List(std::vector<ListItem> items = {}, std::function<void(const ListItem&)> on_pick = {},
                  Kind row_kind = Kind::list);
    std::function<void(const ListItem&)> on_pick;  // by the player

    void set_items(std::vector<ListItem> items);
    const std::vector<ListItem>& items() const { return items_; }
    void select(int index);  // -1: none
    int selected() const { return selected_; }

    bool key(const KeyEvent& event) override;
    Rect caret_area() const override;

protected:
    double measure_width() const override;
    double measure_height(double) const override { return row_height() * count(); }
    void arrange() override;
    // More of a row, at its right; how wide that is.
    virtual double draw_row(Painter /*pen*/, int /*index*/, Vec2 /*size*/) const { return 0; }

private:
    class Item;
    int count() const { return static_cast<int>(items_.size()); }
    const ListItem& item(int index) const { return items_[static_cast<std::size_t>(index)]; }
    double row_height() const;
    Rect row_area(int index) const { return {0, index * row_height(), size().x, row_height()}; }
    void show_rows();
    void pick(int index);
    static constexpr int measured = 100;  // of many, the first tell how wide and high they are
    std::vector<ListItem> items_;
    int selected_ = -1, revision_ = 0;
    Handle<ScrollArea> area_;  // around it
    Connection scrolled_;
};

// Opens below a box in the view, or above it where there is more room. Goes when the player picks, presses Escape
// or points elsewhere.
class Menu : public Layer {
public:
    Menu(std::vector<ListItem> items, const Rect& at, std::function<void(const ListItem&)> on_pick);
    List& list() const { return *list_; }

    bool modal() const override { return true; }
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
    explicit DropDown(std::vector<ListItem> items, int selected = 0, std::function<void(const ListItem&)> on_pick = {});
    std::function<void(const ListItem&)> on_pick;  // by the player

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
