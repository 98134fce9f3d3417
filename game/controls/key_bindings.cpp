#include "game/controls/key_bindings.h"

#include <algorithm>

namespace game {

using engine::Error;
using engine::Json;
using engine::Key;
using engine::Result;

namespace {

constexpr char definition_file[] = "ports/player-qol-v1/bindings-policy-v1.json",
               comfort_file[] = "ports/player-qol-v1/policy-v1.json";
constexpr int file_version = 1;

// Keys that mean something as long as the player gave them no other action.
constexpr std::pair<Key, Action> given[] = {
    {Key::i, Action::inventory}, {Key::m, Action::mount}, {Key::enter, Action::chat}};
constexpr Key talk_key = Key::e;  // besides what it is bound to: most of the time nobody is there to talk to

constexpr std::pair<std::string_view, Key> modifiers[] = {
    {"Shift", Key::left_shift}, {"Ctrl", Key::left_control}, {"Alt", Key::left_alt}};

constexpr Key either_side(Key key) {
    if (key == Key::right_shift) return Key::left_shift;
    if (key == Key::right_control) return Key::left_control;
    if (key == Key::right_alt) return Key::left_alt;
    return key;
}

bool has(const KeyBindings::Keys& keys, Key key) { return std::find(keys.begin(), keys.end(), key) != keys.end(); }

}  // namespace

Key KeyBindings::key_named(std::string_view name) {
    for (const auto& [known, key] : modifiers)
        if (known == name) return key;
    return engine::key_by_name(name);
}

Result<KeyBindings::Definition> KeyBindings::Definition::load(const engine::Package& package) {
    const auto keys = [](const engine::JsonReader& names) {
        Keys found;
        for (const std::string& name : names.texts()) {
            found.push_back(key_named(name));
            if (found.back() == Key::none) names.refuse("names no key");
        }
        return found;
    };
    engine::Documents documents(package);
    Definition definition = documents.read(definition_file, [&](const engine::JsonReader& json) {
        Definition read{.storage = json["storage"].text(), .choices = json["keyChoices"].texts()};
        for (const engine::JsonReader& entry : json["actions"].items()) {
            const Action action = action_named(entry["id"].text());
            if (action == Action::nothing) entry.refuse("names no action");
            read.actions.push_back({action, entry["label"].text(), keys(entry["keys"])});
        }
        return read;
    });
    definition.dash_fallbacks = documents.read(
        comfort_file, [&](const engine::JsonReader& json) { return keys(json["controls"]["dashFallbackKeys"]); });
    return documents.done(std::move(definition));
}

KeyBindings::KeyBindings(Definition definition, engine::UserFiles& files)
    : definition_(std::move(definition)), files_(files) {
    load();
}

// ---- The player's file

void KeyBindings::take_defaults() {
    for (const Definition::Entry& entry : definition_.actions) of(entry.action) = entry.keys;
    preferred_dash_ = of(Action::dash).empty() ? Key::none : of(Action::dash).front();
    settle_dash();
}

// Nothing where the list isn't one of keys that may be chosen.
std::optional<KeyBindings::Keys> KeyBindings::read_keys(const Json& names) const {
    const auto& choices = definition_.choices;
    if (!names.is_array() || names.empty()) return {};
    Keys keys;
    for (const Json& name : names) {
        const std::string* text = engine::as_text(name);
        if (!text || std::find(choices.begin(), choices.end(), *text) == choices.end()) return {};
        keys.push_back(key_named(*text));
    }
    return keys;
}

// All of the file holds, or nothing does. An action that it doesn't name keeps those of its own keys that are free.
void KeyBindings::load() {
    take_defaults();
    const Result<Json> json = files_.read_json(definition_.storage);
    const Json* saved = json ? engine::find(*json, "bindings") : nullptr;
    if (!saved || engine::integer_or(*saved, "version", 0) != file_version) return;

    auto keys = keys_;
    Keys taken;
    std::optional<Key> dash;
    std::vector<const Definition::Entry*> unnamed;
    for (const Definition::Entry& entry : definition_.actions) {
        const Json* names = engine::find(*saved, name_of(entry.action));
        if (!names) {
            unnamed.push_back(&entry);
            continue;
        }
        std::optional<Keys> chosen = read_keys(*names);
        if (!chosen) return;
        if (entry.action == Action::dash) {  // it gives way to the others
            dash = chosen->front();
            continue;
        }
        for (const Key key : *chosen) {
            if (has(taken, key)) return;
            taken.push_back(key);
        }
        keys[index(entry.action)] = *std::move(chosen);
    }
    for (const Definition::Entry* entry : unnamed)
        std::erase_if(keys[index(entry->action)], [&](Key key) { return has(taken, key); });

    keys_ = std::move(keys);
    if (dash) preferred_dash_ = *dash;
    settle_dash();
}

Result<void> KeyBindings::save() {
    Json saved = {{"version", file_version}};
    for (const Definition::Entry& entry : definition_.actions) {
        Json names = Json::array();
        if (entry.action == Action::dash)
            names.push_back(name_of_key(preferred_dash_));
        else
            for (const Key key : of(entry.action)) names.push_back(name_of_key(key));
        if (!names.empty()) saved[std::string(name_of(entry.action))] = std::move(names);
    }
    const std::string text = engine::write_json({{"bindings", std::move(saved)}}, engine::JsonStyle::indented);
    const engine::WriteResult written = files_.write(definition_.storage, engine::as_bytes(text));
    if (written) return {};
    return Error{written.failure() == engine::WriteResult::Failure::old_one_stays ? "Could not commit controls"
                                                                                  : "Could not save controls"};
}

// ---- Changes

Result<void> KeyBindings::assign(Action action, Key key) {
    key = either_side(key);
    const auto& actions = definition_.actions;
    const bool known = std::any_of(actions.begin(), actions.end(), [&](const auto& e) { return e.action == action; });
    if (!known || name_of_key(key).empty()) return Error{"Unsupported key"};
    if (const Action other = holder(key); other != Action::nothing && other != action)
        return Error{"Key already assigned to " + std::string(label(other))};

    const auto keys_before = keys_;
    const Key dash_before = preferred_dash_;
    of(action) = {key};
    if (action == Action::dash) preferred_dash_ = key;
    settle_dash();
    if (auto saved = save(); !saved) {
        keys_ = keys_before;
        preferred_dash_ = dash_before;
        return saved;
    }
    changed.emit();
    return {};
}

Result<void> KeyBindings::restore_defaults() {
    take_defaults();
    Result<void> saved = save();
    changed.emit();
    return saved;
}

void KeyBindings::set_slot_keys(const std::array<Key, slot_count>& keys, std::array<std::string, slot_count> skills) {
    skills_ = std::move(skills);
    for (int slot = 0; slot < slot_count; ++slot) {
        const Key key = keys[static_cast<std::size_t>(slot)];
        of(slot_action(slot)) = key == Key::none ? Keys() : Keys{either_side(key)};
    }
    // The skill bar is the account's, the file this device's: a key that was chosen here is a skill's there.
    const auto is_skill = [&](Key key) { return std::ranges::count(keys, key) > 0; };
    for (const Definition::Entry& entry : definition_.actions) {
        Keys& own = of(entry.action);
        if (entry.action == Action::dash || own == entry.keys || std::ranges::none_of(own, is_skill)) continue;
        own.clear();
        std::ranges::copy_if(entry.keys, std::back_inserter(own),
                             [&](Key key) { return holder(key) == Action::nothing; });
    }
    settle_dash();
}

// The player's choice if it is free, for as long as it is.
void KeyBindings::settle_dash() {
    Keys& dash = of(Action::dash);
    dash.clear();
    Keys wanted{preferred_dash_};
    wanted.insert(wanted.end(), definition_.dash_fallbacks.begin(), definition_.dash_fallbacks.end());
    for (const Key key : wanted)
        if (key != Key::none && holder(key) == Action::nothing) {
            dash = {key};
            return;
        }
}

// ---- Questions

Action KeyBindings::holder(Key key) const {
    for (std::size_t i = 0; i < action_count; ++i)
        if (has(keys_[i], key)) return static_cast<Action>(i);
    return Action::nothing;
}

std::array<Action, 2> KeyBindings::meanings(Key key) const {
    key = either_side(key);
    Action bound = holder(key);
    for (const auto& [usual, action] : given)
        if (bound == Action::nothing && key == usual) bound = action;
    return {key == talk_key ? Action::talk : Action::nothing, bound};
}

bool KeyBindings::held(Action action, const engine::HeldKeys& held) const {
    const Keys& keys = of(action);
    return std::any_of(keys.begin(), keys.end(), [&](Key key) {
        return held.has(key) || (key == Key::left_shift && held.has(Key::right_shift));
    });
}

engine::Vec2 KeyBindings::axis(const engine::HeldKeys& keys) const {
    const auto push = [&](Action action) { return held(action, keys) ? 1.0 : 0.0; };
    return {push(Action::right) - push(Action::left), push(Action::down) - push(Action::up)};
}

std::string_view KeyBindings::label(Action action) const {
    for (const Definition::Entry& entry : definition_.actions)
        if (entry.action == action) return entry.label;
    for (int slot = 0; slot < slot_count; ++slot)
        if (const std::string& skill = skills_[static_cast<std::size_t>(slot)];
            action == slot_action(slot) && !skill.empty())
            return skill;
    return name_of(action);
}

bool KeyBindings::is_changed(Action action) const {
    return std::ranges::any_of(definition_.actions, [&](const Definition::Entry& entry) {
        return entry.action == action && entry.keys != of(action);
    });
}

std::string_view KeyBindings::key_name(Action action) const {
    if (!of(action).empty()) return name_of_key(of(action).front());
    for (const auto& [usual, meant] : given)
        if (meant == action && holder(usual) == Action::nothing) return name_of_key(usual);
    return {};
}

std::string_view KeyBindings::name_of_key(Key key) const {
    for (const std::string& name : definition_.choices)
        if (key_named(name) == key) return name;
    return {};
}

}  // namespace game
