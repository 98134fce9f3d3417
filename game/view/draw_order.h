#pragma once
// What lies above what: the higher number hides the lower one.

namespace game::layer {  // of the canvas; windows and what lies above them: engine::Layer

inline constexpr int curtain = 1, hud = 2;  // over the world
inline constexpr int start = 200;           // and the way from one scene to another
inline constexpr int fallen = 850, entry = 900, start_tips = 901;
inline constexpr int notices = 1001;  // over the windows

}  // namespace game::layer

namespace game::order {  // within the world's layer

// Below all that stands. The club's hall counts on from its number.
inline constexpr int club_hall = -4000, behind_sky = -3, sky = -2, ground = -1;
inline constexpr int on_ground = 0, sun_shadows = 1, puddles = 1;

// What stands: at the focus, and more for each metre towards the viewer. In rooms also for each metre above the floor,
// but always between these two.
inline constexpr int focus = 1500, per_meter = 32;
inline constexpr int per_meter_up = 16, farthest = 101, nearest = 3900;

// Above what stands; names of people and mobs, and the aim, above all of it: half a name tells nothing.
inline constexpr int petals = 1900, loot_names = 2900, blows = 3000, waves = 3010;
inline constexpr int people_names = 3700, mob_names = 3800, aim = 3900, club_names = 3901;

}  // namespace game::order
