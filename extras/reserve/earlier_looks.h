#pragma once
// What the interface looked like before its design tokens: flat boxes on the start screen, light dialogs with round
// corners, and notched frames for all else.
#include "engine/files/files.h"
#include "game/ui/pixel_frame.h"

namespace reserve {

engine::Theme start_look(engine::FontRef font);
engine::Theme light_look(engine::FontRef font);

// After the frame definition in the data. Game masters had the same with a few other colours.
struct FrameLook {
    struct Colors {
        engine::Color fill, mint, inner, text, hover, pressed, violet, primary, primary_text, muted;
    } colors;
    double panel_notch = 0, notch = 0, outer_width = 0, inner_width = 0, inner_inset = 0;
    double margin = 0, vertical_margin = 0, font_size = 0;

    static engine::Result<FrameLook> load(const engine::Package& package);

    std::shared_ptr<game::PixelFrame> box(engine::Color fill, engine::Color edge, bool panel = false,
                                          bool focus = false) const;
    engine::Theme create(engine::FontRef font, bool primary = false) const;  // primary: its buttons are what one wants
    engine::Theme for_menus(engine::FontRef font) const;                     // and all that opens from them
};

}  // namespace reserve
