#pragma once
// Sizes of the sign-in panel, its ribbon and the sound buttons beside it, as the shipped frame definition gives them.
#include "engine/files/files.h"

namespace game {

struct FrameDefinition {
    struct Banner {
        std::string title, subtitle, badge;
        double title_size = 0, subtitle_size = 0;
        bool diamond = false;
        double height = 0, overhang = 0, lift = 0;  // how far it hangs over the panel's sides, and over its upper edge
    } banner;
    double icon_inset = 0, icon_size = 0, text_inset = 0;  // of a glyph in a field

    engine::Vec2 panel;  // at most
    float fill_alpha = 1;
    double safe_gap = 0;  // around it, at least
    double padding = 0, form_top = 0, form_gap = 0;

    // The start screen's buttons for music and for the interface's sounds, in points: one below the other, or in a row
    // on a screen that is both narrower and lower than `in_row_below`.
    struct SoundButtons {
        struct Widths {
            double music = 0, controls = 0;
        };
        engine::Vec2 at, in_row_below;
        double height = 0, gap = 0;
        Widths widths, widths_in_row;
    } sounds;

    static engine::Result<FrameDefinition> load(const engine::Package& package);
};

}  // namespace game
