#pragma once
// Fonts, icons, frames and pictures of the interface. Paths are those of the game's package.
#include "art/core/bakery.h"

namespace art {

inline constexpr const char* font_folder = "ports/synchronization-v1/cyber-ui-v1/fonts/";

void bake_fonts(Tray& tray);
void bake_letters(Tray& tray);  // what these fonts lack
void draw_font_sheet(Tray& tray);

void bake_icons(Tray& tray);
void bake_equipment_icons(Tray& tray);
void bake_skill_icons(Tray& tray);
void bake_cut_icons(Tray& tray);   // of the boss party and the dash
void bake_turntables(Tray& tray);  // of the radio
void draw_icon_sheet(Tray& tray);

// Checks the colours and frames written in data/ and derives the sign-in dialog's frame definition.
void bake_frames(Tray& tray);
void draw_frame_sheet(Tray& tray);

// Entry policy with its pinned route table, and checks of the rules that start, sign-in and session rely on.
void bake_policies(Tray& tray);
// The list of public documents with their digests.
void bake_information(Tray& tray);

}  // namespace art
