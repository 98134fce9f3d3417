#pragma once
// Sizes of the sign-in panel and its ribbon, as the shipped frame definition gives them.
#include "engine/files/files.h"

namespace game {

struct FrameDefinition {
    struct Banner {
        std::string title, subtitle, badge;
        double title_size = 0, subtitle_size = 0;
        bool diamond = false;
    } banner;
    double icon_inset = 0, icon_size = 0, text_inset = 0;  // of a glyph in a field
    double padding = 0, form_gap = 0;
    engine::Rect music;  // the start screen's button for it; that for the interface's sounds stands below
    double audio_gap = 0;

    static engine::Result<FrameDefinition> load(const engine::Package& package);
};

}  // namespace game
