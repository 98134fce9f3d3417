#pragma once
// Which key asks for what. The player's choices are kept in a file of their own; a key means its place on the
// keyboard, whatever is printed on it, and both Shift keys are one.
#include <array>
#include <vector>

#include "engine/base/signal.h"
#include "engine/files/files.h"
#include "engine/host/input.h"
#include "game/controls/action.h"

namespace game {

class KeyBindings {
public:
    using Keys = std::vector<engine::Key>;
    struct Definition {
        struct Entry {
            Action action = Action::nothing;
            std::string label;
            Keys keys;  // at first
        };
        std::string storage;               // the player's file
        std::vector<Entry> actions;        // those that the player can give another key
        std::vector<std::string> choices;  // the keys that they can be given, by name
        Keys dash_fallbacks;               // for the dash, when another action has its key

        static engine::Result<Definition> load(const engine::Package& package);
    };

    KeyBindings(Definition definition, engine::UserFiles& files);

    // What a press of a key asks for. The second counts when nobody answers the first.
    std::array<Action, 2> meanings(engine::Key key) const;
    engine::Vec2 axis(const engine::HeldKeys& held) const;  // right and towards the viewer, each -1, 0 or 1

    // Exactly this key from now on, and saved. The error tells the player why not.
    engine::Result<void> assign(Action action, engine::Key key);
    engine::Result<void> restore_defaults();  // holds in this run even if it can't be saved

    // The keys of the skill bar belong to its layout and are not kept here. Key::none for a slot without one. `skills`:
    // what the player calls them.
    void set_slot_keys(const std::array<engine::Key, slot_count>& keys,
                       std::array<std::string, slot_count> skills = {});

    const Definition& definition() const { return definition_; }
    std::string_view label(Action action) const;
    bool is_changed(Action action) const;  // it has other keys than at first

    // Keys by name, as in the documents: DesignTheme::key_label tells what the player calls them. Empty: there is none.
    std::string_view key_name(Action action) const;       // its first
    std::string_view name_of_key(engine::Key key) const;  // unless nobody can choose it
    static engine::Key key_named(std::string_view name);

    engine::Signal<> changed;

private:
    static std::size_t index(Action action) { return static_cast<std::size_t>(action); }
    Keys& of(Action action) { return keys_[index(action)]; }
    const Keys& of(Action action) const { return keys_[index(action)]; }
    Action holder(engine::Key key) const;  // none: it is free
    bool held(Action action, const engine::HeldKeys& held) const;

    void take_defaults();
    std::optional<Keys> read_keys(const engine::Json& names) const;
    void load();
    void settle_dash();
    engine::Result<void> save();

    const Definition definition_;
    engine::UserFiles& files_;
    std::array<Keys, action_count> keys_;
    std::array<std::string, slot_count> skills_;
    engine::Key preferred_dash_ = engine::Key::none;  // the player's choice, also while another action has it
};

}  // namespace game
