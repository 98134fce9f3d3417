#pragma once
// The documents that tell the game where each frame of a layer lies on its pages.
#include "art/figures/pages.h"

namespace art {

namespace paths {
inline const std::string folder = "ports/figures-v1/", flow = "ports/combat-flow-v1/";
inline const std::string recipe = folder + "recipe-v1.json", model = folder + "wearer-v1.json",
                         motion = folder + "motion-v1.json";
std::string layer(const std::string& kind, const std::string& stance);
std::string piece(const std::string& kind, const std::string& stance);
}  // namespace paths

// What all layers of a stance have in common: times and foot points of every frame. Figures are put together only from
// layers with the same key.
std::string pose_key(const Stance& stance);

// One layer made of everything in the list.
void write_layer(Tray& tray, const std::string& name, const std::vector<Wearable>& things, const Stance& stance);
// The pieces that one cut gives, one for each of its colours.
void write_pieces(Tray& tray, const Wearable& thing, const Stance& stance);
// The ways of fists and feet.
void write_limb_paths(Tray& tray);
void write_slash_waves(Tray& tray);

}  // namespace art
