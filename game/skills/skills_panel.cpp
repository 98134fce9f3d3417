#include "game/skills/skills_panel.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

#include "game/controls/key_choices.h"
#include "game/ui/labels.h"

namespace game {

using engine::Key;

namespace {

constexpr char touch_only[] = "Touch only";

}  // namespace

// While it waits, every key is that key: it has the focus.
class SkillsPanel::KeyCatcher final : public engine::Button {
public:
    explicit KeyCatcher(SkillsPanel& panel) : Button("Press a keyboard key"), panel_(panel) {
        on_press = [this] {
            panel_.listening_ = true;
            panel_.key_sheet_->say("Press the key to assign…");
            grab_focus();
        };
    }
    bool key(const engine::KeyEvent& event) override {
        if (!panel_.listening_) return Button::key(event);
        if (!event.repeated) panel_.take_key(event.key);
        return true;
    }

private:
    SkillsPanel& panel_;
};

SkillsPanel::SkillsPanel(engine::Ui& ui, const Interface& interface, SkillLayout& layout, const KeyBindings& keys,
                         SkillGrid& grid)
    : ui_(ui), interface_(interface), layout_(layout), keys_(keys), grid_(grid) {
    heard_.push_back(layout.changed.connect([this] { refresh(); }));
    heard_.push_back(grid.weapon_changed.connect([this] { refresh(); }));
}

void SkillsPanel::open(std::string_view category) {
    if (!layout_.loaded()) layout_.refresh();
    chosen_ = nullptr;
    tiles_.clear();
    sheet_ = ui_.add<Sheet>(interface_, SheetForm{.title = "SKILLS", .icon = "skills", .width = 480, .modal = false});
    sheet_->on_fit = [this] { sheet_->leave_hands_free(), fit_tiles(); };
    sheet_->on_press_outside = [this](engine::Vec2 at) {
        if (grid_.slot_at(at)) return false;  // the chosen skill goes there
        sheet_->request_close();
        return true;
    };
    auto& tabs = sheet_->aside().add<engine::Tabs>();
    const auto& categories = layout_.policy().categories;
    for (const std::string& name : categories) {
        auto& page = sheet_->body().add<engine::Grid>(2, engine::Vec2{12, 8});
        tabs.add_tab(name, page);
        for (const Skill& skill : layout_.policy().skills)
            if (skill.category == name) add_skill(page, skill);
    }
    if (const auto wanted = std::ranges::find(categories, category); wanted != categories.end())
        category_ = static_cast<int>(wanted - categories.begin());
    tabs.select(category_);
    tabs.on_pick = [this](int picked) {
        category_ = picked;
        if (chosen_) choose_nothing(guidance(), Tone::quiet);  // it isn't to be seen any more
    };
    set_purpose(sheet_->add_button("Refresh", [this] { layout_.refresh(); }), Purpose::refresh);
    sheet_->say(first_line(), Tone::quiet);
    sheet_->open();
    refresh();
}

std::string SkillsPanel::guidance() const {
    return fmt::format("Drag a skill to a square, or select it and {} a square.", tap(ui_));
}

std::string SkillsPanel::first_line() const {
    if (interface_.theme.mobile()) return guidance();  // without keys
    std::vector<std::string> skills;
    const SkillSlots& usual = layout_.policy().usual;
    for (std::size_t slot = 0; slot < usual.size(); ++slot) {
        const SkillSlot& now = layout_.slots()[slot];
        if (now.skill != usual[slot].skill || now.key != usual[slot].key) return guidance();
        if (const Skill* skill = layout_.policy().find(now.skill))
            skills.push_back(skill->label + " " + interface_.theme.key_label(now.key));
    }
    return fmt::format("Defaults are ready: {}. Drag a skill to change its slot or key.", fmt::join(skills, " · "));
}

void SkillsPanel::fit_tiles() {
    for (const Tile& tile : tiles_) {
        tile.button->set_minimum_size({140, interface_.theme.points(56)});
        tile.button->set_icon(grid_.tile_icon(*tile.skill));
    }
}

void SkillsPanel::add_skill(engine::Control& grid, const Skill& skill) {
    auto& tile = grid.add<engine::Button>(skill.label, [this, &skill] { choose(skill); });
    tile.set_text_align(engine::Align::start);
    tile.set_dragging(
        [this, &skill] {
            auto ghost = std::make_unique<engine::Button>(skill.label);
            ghost->set_icon(grid_.tile_icon(skill));
            return ghost;
        },
        [this, &skill](engine::Vec2 point) {
            choose(skill);
            if (const auto slot = grid_.slot_at(point)) place(slot_action(*slot));
        });
    tiles_.push_back({&tile, &skill});
    auto& words = grid.add<engine::Label>(skill.description);
    words.set_wrap(true);
    words.expand({1, 0});
}

void SkillsPanel::choose(const Skill& skill) {
    chosen_ = &skill;
    for (const Tile& tile : tiles_) tile.button->set_on(tile.skill == &skill);
    sheet_->say(fmt::format("Now drag {} to a slot, or {} an empty square.", skill.label, tap(ui_)));
}

void SkillsPanel::choose_nothing(std::string text, Tone tone) {
    chosen_ = nullptr;
    for (const Tile& tile : tiles_) tile.button->set_on(false);
    sheet_->say(std::move(text), tone);
}

void SkillsPanel::refresh() {
    if (!is_open()) return;
    fit_tiles();
    for (const Tile& tile : tiles_) {
        tile.button->set_enabled(layout_.ready());
        grid_.introduce(*tile.button, *tile.skill);
    }
    const bool was_unloaded = std::exchange(unloaded_, !layout_.error().empty());
    if (unloaded_)
        sheet_->say(fmt::format("Skills could not load: {}. Use Refresh saved skills.", layout_.error()),
                    Tone::warning);
    else if (was_unloaded)
        sheet_->say(guidance(), Tone::quiet);
}

// ---- The key of one

bool SkillsPanel::place(Action cell) {
    if (!is_open()) return false;
    const int slot = static_cast<int>(cell) - static_cast<int>(Action::slot_0);
    if (slot < 0 || slot >= slot_count) return true;
    const bool by_finger = chosen_ && interface_.theme.mobile();  // then the key is nobody's concern
    if (!chosen_) chosen_ = layout_.skill_in(slot);
    if (by_finger)
        put(slot, *chosen_, layout_.slots()[static_cast<std::size_t>(slot)].key);
    else if (chosen_)
        ask_for_key(slot, *chosen_);
    else
        sheet_->say(fmt::format("Choose a skill first, then {} this square.", tap(ui_)));
    return true;
}

void SkillsPanel::ask_for_key(int slot, const Skill& skill) {
    slot_ = slot;
    listening_ = false;
    const SkillPolicy& policy = layout_.policy();
    const SkillSlot& now = layout_.slots()[static_cast<std::size_t>(slot)];
    const std::string& suggested = now.skill == skill.id ? now.key : skill.suggested_key;
    std::vector<engine::ListItem> items = key_choices(keys_.definition(), interface_.theme);
    for (const std::string& key : policy.reserved_keys)
        std::erase_if(items,
                      [id = static_cast<int>(KeyBindings::key_named(key))](const auto& item) { return item.id == id; });
    items.insert(items.begin(), {touch_only});
    const int selected = std::max(0, find_choice(items, KeyBindings::key_named(suggested)));
    key_sheet_ =
        ui_.add<Sheet>(interface_, SheetForm{.title = skill.label, .icon = skill.id, .width = 390, .closer = "Cancel"});
    key_sheet_->say(fmt::format("Assign {} to slot {}. Pick its key:", skill.label, slot + 1), Tone::plain);
    choices_ = &key_sheet_->body().add<engine::DropDown>(std::move(items), selected, [](const auto&) {});
    choices_->set_accessible_name("Key");
    key_sheet_->body().add<KeyCatcher>(*this);
    set_purpose(key_sheet_->body().add<engine::Button>("Clear this slot", [this] { clear(); }), Purpose::clear);
    auto& saves = key_sheet_->add_button("Save slot", [this, &skill] { save(skill); });
    key_sheet_->lead_with(set_purpose(saves, Purpose::confirm));
    key_sheet_->on_close_request = [this] {
        key_sheet_->hide();
        choose_nothing(guidance(), Tone::quiet);
    };
    key_sheet_->open();
}

void SkillsPanel::take_key(Key key) {
    const int found = find_choice(choices_->items(), key);
    if (found <= 0) return key_sheet_->say("Choose a supported key.", Tone::warning);
    listening_ = false;
    choices_->select(found);
    key_sheet_->say(fmt::format("Selected {}", choices_->text()));
}

void SkillsPanel::save(const Skill& skill) {
    key_sheet_->hide();
    const Key chosen = static_cast<Key>(choices_->items()[static_cast<std::size_t>(choices_->selected())].id);
    const std::string_view key = keys_.name_of_key(chosen);
    const Action taken = keys_.meanings(chosen)[1];
    // The dash gives way by itself, and what another skill has is the layout's to refuse.
    if (!key.empty() && taken != Action::nothing && taken != Action::dash && taken <= Action::menu)
        return sheet_->say(fmt::format("That key is already assigned to {}.", keys_.label(taken)), Tone::warning);
    put(slot_, skill, key);
}

void SkillsPanel::put(int slot, const Skill& skill, std::string_view key) {
    tell(layout_.assign(slot, skill.id, key,
                        [this](bool saved) { answer(saved, "Saved. Drag another skill or close to play."); }));
}

void SkillsPanel::clear() {
    key_sheet_->hide();
    tell(layout_.clear(slot_, [this](bool saved) { answer(saved, "Slot cleared."); }));
}

void SkillsPanel::tell(bool asked) {
    refresh();
    const bool knows_why = !layout_.ready() && !layout_.error().empty();
    if (!asked) sheet_->say(knows_why ? layout_.error() : "That key is already used. Choose another.", Tone::warning);
}

void SkillsPanel::answer(bool saved, const char* success) {
    if (saved) return choose_nothing(success, Tone::news);
    unloaded_ = false;  // what is loaded next doesn't take the reason away
    sheet_->say(layout_.error(), Tone::warning);
}

}  // namespace game
