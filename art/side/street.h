#pragma once
// The pictures of what stands beside the road. Sprites come in steps of size, so that a race never stretches a pixel.
#include "art/side/side.h"

namespace art::beside {

inline constexpr double prop_sizes[] = {3.2, 4, 5, 6.4, 8, 10, 12.6, 16, 20, 25, 32, 40};  // pixels a metre
const std::vector<std::string>& prop_names();
Stand draw_prop(const std::string& name, double pixels_per_metre, const View& view);

// People who watch, waving either arm: seen from the front, a little turned toward the road.
inline constexpr int watchers = 8;
Stand draw_watcher(int who, bool left, const View& view);
// What a sliding wheel throws up; it grows with its age.
inline constexpr int smoke_ages = 4;
Stand draw_smoke(int age);
// Smaller by whole eighths: each new pixel takes the colour that covers most of its place.
Stand reduced(const Stand& stand, int eighths);

// Houses of the city: fronts with a shop below, sides, and signs that stand out over the pavement.
inline constexpr int house_kinds = 12, house_density = 8;  // texels a metre
double house_height(int kind);
Board paint_house(int kind, bool front, Hour hour);
inline constexpr int sign_kinds = 6;
Board paint_sign(int kind);
Board paint_gate();

}  // namespace art::beside
