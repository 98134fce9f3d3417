#pragma once
// From what the server says that a character does to the animations that are drawn.
#include <string_view>

#include "game/avatar/avatar.h"
#include "game/combat/combat_clock.h"

namespace game {

// What a fight makes of a character at a moment. As it is made: nothing, the character stands, walks and jumps.
struct Acting {
    std::string_view clip;  // of its action, as the server names it; empty: none. Never kept
    double seconds = 0;     // within the clip; a pause holds them
    int combo = 0;          // strikes before this one in the series
    Form form = Form::normal;
    double transforming = -1;  // seconds since the burst began, while that shows
    Jolt jolt;

    // Of the own character alone: how it gets about meanwhile.
    double pace = 1;      // times its own speed
    bool held = false;    // by a blow: it stays where it is, in the air too
    bool paused = false;  // its clip stands still
    Turning turning;
    std::optional<engine::Vec2> dash;  // it runs there by itself
};

inline constexpr std::string_view guard_clip = "combat_guard", prowl = "prowl";  // the latter: walking behind it

// What nobody does with a weapon in hand.
bool needs_hands(std::string_view clip);

// The animation of a body that shows a clip; "idle" for one that it lacks.
std::string_view animation_for(const SpritePackage& body, std::string_view clip, int combo = 0);

}  // namespace game
