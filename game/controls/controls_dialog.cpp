/*
 * Builds a sheet with a row for each action that can be bound: its label, a list of keys and a
 * button that listens for one. Both ways of choosing end in `assign`, which passes the key to the
 * bindings and tells how it went. `listening_` names the one action that waits for a key, and the
 * buttons look there to see whether a press is meant for them. After a change, `refresh` fills the
 * rows anew from the bindings.
 */
#include "game/controls/controls_dialog.h"

#include <fmt/format.h>

#include "game/controls/key_choices.h"
#include "game/ui/labels.h"

namespace game {

using engine::Key;

// While it waits for a key, every key is that key: it has the focus.
class ControlsDialog::Listen final : public engine::Button {
public:
    Listen(ControlsDialog& dialog, Action action)
        : Button("Listen", [&dialog, action] { dialog.listen_for(action); }), dialog_(dialog), action_(action) {}

    bool pointer(const engine::PointerEvent& event) override {
        // The second click would reach listen_for again, where it means cancel, so it is swallowed
        // here.
        const bool again = event.clicks > 1 && dialog_.listening_ == action_;  // a double click is one wish
        return again || Button::pointer(event);
    }
    bool key(const engine::KeyEvent& event) override {
        if (dialog_.listening_ != action_) return Button::key(event);
        // A key still held down from before would otherwise be taken as the choice. The repeats
        // are swallowed too, so they do nothing elsewhere.
        if (!event.repeated) dialog_.take(event.key);
        return true;
    }

private:
    ControlsDialog& dialog_;
    const Action action_;
};

ControlsDialog::ControlsDialog(engine::Ui& ui, const Interface& interface, KeyBindings& keys,
                               std::function<void()> open_skills)
    : interface_(interface),
      keys_(keys),
      sheet_(ui.add<Sheet>(interface, SheetForm{.title = "Controls",
                                                .icon = "controls",
                                                .width = 600,
                                                .leads = true,
                                                .closer = "OK",
                                                .closer_for = Purpose::confirm})) {
    if (open_skills) {
        auto& skills = sheet_->body().add<engine::Button>("Skill keys / slots", [this, open = std::move(open_skills)] {
            // This sheet makes way before the other one opens.
            sheet_->hide();
            open();
        });
        set_picture(skills, "skills");
    }
    auto& grid = sheet_->body().add<engine::Grid>(3, engine::Vec2{8, 8});
    for (const auto& entry : keys_.definition().actions) add_row(grid, entry);
    if (!interface.theme.in_browser()) add_words(sheet_->body(), "F11 fills the screen.", Tone::quiet);
    sheet_->on_fit = [this, &grid] {
        const bool listens = hears_keys();
        for (const Row& row : rows_) row.listen->set_visible(listens);
        // Each action brings three controls, so 3 columns hold one action a line and 6 hold two.
        // Where the Listen buttons are hidden, 2 are enough.
        grid.set_columns(sheet_->shape() == Sheet::Shape::sideways ? 6 : listens ? 3 : 2);
        refresh();
    };
    const auto restore = [this] {
        // Cleared before the refresh, or the row that listened would go on showing that it waits.
        listening_ = Action::nothing;
        if (const auto saved = keys_.restore_defaults(); !saved) sheet_->say(saved.error(), Tone::warning);
        refresh();
    };
    sheet_->add_button("Restore defaults", restore, "Defaults");
}

void ControlsDialog::add_row(engine::Control& grid, const KeyBindings::Definition::Entry& entry) {
    grid.add<engine::Label>(entry.label);

    // The list starts empty and without a choice; `refresh` fills it. The id of an item is the
    // number of its key, hence the cast back.
    auto& choices = grid.add<engine::DropDown>(
        std::vector<engine::ListItem>(), -1,
        [this, action = entry.action](const auto& item) { assign(action, static_cast<Key>(item.id)); });
    choices.set_accessible_name(fmt::format("Key for {}", entry.label));
    choices.expand({1, 0});

    auto& listen = grid.add<Listen>(*this, entry.action);
    listen.set_accessible_name(fmt::format("Listen for {}", entry.label));
    // The controls belong to the grid; the row only points to them, so they must stay there as
    // long as the dialog uses its rows.
    rows_.push_back({entry.action, &choices, &listen});
}

// The smallest phones have no room for a button beside each choice, and hardly ever keys.
bool ControlsDialog::hears_keys() const { return interface_.display.size().x >= interface_.theme.points(340); }

void ControlsDialog::open() {
    listening_ = Action::nothing;
    sheet_->say(fmt::format("Choose a key{}. Saved on this device.",
                            hears_keys() ? fmt::format(", or {} Listen then press a key", tap(*sheet_->ui())) : ""),
                Tone::quiet);
    sheet_->open();
}

void ControlsDialog::refresh() {
    const std::vector<engine::ListItem> choices = key_choices(keys_.definition(), interface_.theme);
    for (const Row& row : rows_) {
        // The bindings give a key by name, but the list is searched by key, so the name is
        // translated first.
        const Key key = KeyBindings::key_named(keys_.key_name(row.action));
        row.choices->set_items(choices, find_choice(choices, key));
        row.listen->set_text(row.action == listening_ ? "…" : "Listen");
    }
}

void ControlsDialog::listen_for(Action action) {
    // The exchange sets the new action and returns the old one. Pressing Listen in another row
    // moves the wait there; pressing it in the same row again cancels, and `listening_` still
    // holds the action that `take` reads.
    const bool again = std::exchange(listening_, action) == action;
    if (again) return take(Key::escape);  // the way out without a keyboard
    sheet_->say(fmt::format("Press a key for {}. Escape cancels.", keys_.label(action)));
    refresh();
}

void ControlsDialog::take(Key key) {
    const Action action = listening_;
    // Escape ends the wait and leaves the binding as it was, so it can't be given to an action by
    // listening.
    if (key != Key::escape) return assign(action, key);
    listening_ = Action::nothing;
    sheet_->say("Assignment cancelled", Tone::quiet);
    refresh();
}

void ControlsDialog::assign(Action action, Key key) {
    // A choice from a list also ends any wait, even one for another action.
    listening_ = Action::nothing;
    const auto done = keys_.assign(action, key);
    if (done)
        sheet_->say(fmt::format("Saved {} controls", keys_.label(action)));
    else
        sheet_->say(done.error(), Tone::warning);
    // Needed after a failure too: the list may show the player's pick, and this sets it back to
    // the key that the bindings hold.
    refresh();
}

}  // namespace game
