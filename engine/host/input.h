#pragma once
// What players do, in logical pixels, the same on every host.
#include <bitset>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/base/geometry.h"

namespace engine {

// A physical key: its place on the keyboard, whatever is printed on it. Numbers are those of USB keyboards.
// clang-format off
enum class Key : std::uint16_t {
    none = 0,
    a = 4, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t, u, v, w, x, y, z,
    n1, n2, n3, n4, n5, n6, n7, n8, n9, n0,
    enter, escape, backspace, tab, space, minus, equals, left_bracket, right_bracket, backslash,
    semicolon = 51, apostrophe, grave, comma, period, slash, caps_lock,
    f1, f2, f3, f4, f5, f6, f7, f8, f9, f10, f11, f12,
    insert = 73, home, page_up, del, end, page_down, right, left, down, up,
    left_control = 224, left_shift, left_alt, left_meta, right_control, right_shift, right_alt, right_meta,
};
// clang-format on
std::string_view key_name(Key key);  // "A", "Space", "Left Shift"; empty for an unknown one
Key key_by_name(std::string_view name);

struct KeyEvent {
    Key key = Key::none;
    bool pressed = false, repeated = false;
    bool shift = false, control = false, alt = false;  // control: also the command key
};

// The keys that are down now.
class HeldKeys {
public:
    bool has(Key key) const { return held_[index(key)]; }
    void note(const KeyEvent& event) { held_[index(event.key)] = event.pressed; }
    std::vector<Key> all() const;

private:
    static constexpr std::size_t most = 512;  // keyboards have more than those with a name here
    static std::size_t index(Key key) { return static_cast<std::size_t>(key) % most; }
    std::bitset<most> held_;
};

struct TextEvent {
    std::string text;
    bool composing = false;  // an input method may still replace it by its next one
};

// A text that somebody writes. Positions are bytes, and always the start of a character.
struct Written {
    std::string text;
    std::size_t caret = 0, anchor = 0;               // the selection lies between them
    std::size_t composed_from = 0, composed_to = 0;  // what an input method may still replace
    friend bool operator==(const Written&, const Written&) = default;
};
enum class Phase : std::uint8_t { press, move, release, cancel };
struct PointerEvent {
    Phase phase = Phase::move;
    int button = 0;  // 1 left, 2 right, 3 middle; 0 for a move
    Vec2 position;
    int clicks = 1;
    bool from_touch = false;  // made from the first finger, after its TouchEvent
};
struct TouchEvent {
    Phase phase = Phase::press;
    int index = 0;
    Vec2 position;
};
struct WheelEvent {
    Vec2 position, steps;  // positive y scrolls towards the end
};
// Written: all that stands now where the player writes, from a host with a field of its own.
using InputEvent = std::variant<KeyEvent, TextEvent, Written, PointerEvent, TouchEvent, WheelEvent>;

}  // namespace engine
