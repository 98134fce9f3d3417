#pragma once
// Where the player puts skills into the skill bar: by dragging one onto a cell, or by choosing it and then the cell.
// Each is asked for its key, and every change is saved at once.
#include "engine/ui/list.h"
#include "engine/ui/tabs.h"
#include "game/skills/skill_grid.h"
#include "game/ui/sheet.h"

namespace game {

class SkillsPanel {
public:
    SkillsPanel(engine::Ui& ui, const Interface& interface, SkillLayout& layout, const KeyBindings& keys,
                SkillGrid& grid);

    void open(std::string_view category = {});  // nothing: the last one
    bool is_open() const { return sheet_ && sheet_->visible(); }
    bool chooses() const { return is_open() && chosen_; }  // a skill, which goes into the next slot
    // The chosen skill into a slot, or the slot's own for another key. False while the panel is closed.
    bool place(Action cell);

private:
    class KeyCatcher;
    std::string first_line() const;  // what lies in the cells, as long as the player has changed nothing
    void fit_tiles();
    void add_skill(engine::Control& grid, const Skill& skill);
    void choose(const Skill& skill);
    std::string guidance() const;
    void choose_nothing(std::string text, Tone tone);
    void refresh();
    void ask_for_key(int slot, const Skill& skill);
    void put(int slot, const Skill& skill, std::string_view key);
    void take_key(engine::Key key);
    void save(const Skill& skill);
    void clear();
    void tell(bool asked);                         // right after
    void answer(bool saved, const char* success);  // of the world

    engine::Ui& ui_;
    const Interface& interface_;
    SkillLayout& layout_;
    const KeyBindings& keys_;
    const SkillGrid& grid_;
    engine::Owned<Sheet> sheet_, key_sheet_;
    struct Tile {
        engine::Button* button;
        const Skill* skill;
    };
    std::vector<Tile> tiles_;        // of the sheet
    const Skill* chosen_ = nullptr;  // none again as soon as the world has saved it
    int category_ = 0;               // also when it is opened again
    int slot_ = 0;                   // that is asked about
    engine::DropDown* choices_ = nullptr;
    bool listening_ = false, unloaded_ = false;
    engine::Connections heard_;
};

}  // namespace game
