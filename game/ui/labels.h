#pragma once
// Words on the screen: things that are counted, and how an id is shown.
#include "engine/base/utf8.h"
#include "engine/ui/ui.h"

namespace game {

// "1 slot", "2 slots".
inline std::string counted(std::int64_t count, std::string_view thing) {
    return std::to_string(count).append(" ").append(thing).append(count == 1 ? "" : "s");
}

// "Dash [V]", or the name alone where it has no key.
std::string with_key(std::string_view name, std::string_view key);

// What whoever points does to a control.
inline std::string_view tap(const engine::Ui& ui) { return ui.by_finger() ? "tap" : "click"; }

// What servers and the line say was written for fingers.
inline std::string said_to_hand(std::string text, const engine::Ui& ui) {
    constexpr std::string_view taps = " tap ";
    if (const std::size_t at = text.find(taps); at != std::string::npos && !ui.by_finger())
        text.replace(at + 1, taps.size() - 2, tap(ui));
    return text;
}

// "map_legend" as "Map Legend", "attackPower" as "Attack Power", "strike3" as "Strike 3".
std::string in_words(std::string_view id);

}  // namespace game
