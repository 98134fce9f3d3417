#pragma once
// Sizes, colours and limits of the player's own plate. Lengths are its units: logical pixels before it is scaled.
#include "engine/files/files.h"

namespace game {

struct PortraitPolicy {
    struct Ring {
        engine::Vec2 center;
        double radius = 0, width = 0;
        int segments = 1;  // a resource
        double gap = 0;    // between them, in radians
    };
    struct Preview {
        engine::Vec2 center;
        double radius = 0, inset = 0, waist = 1;  // waist: the share of the body that is shown, from the top
    };
    struct Palette {
        engine::Color fill, edge, inner, text, muted, hp, mp, hp_text, mp_text, track, portrait, warning, stamina, low,
            online;
    };
    struct Binding {
        std::string current, maximum;  // keys of the state of a character in fights
    };

    engine::Vec2 size;
    double notice_gap = 0, notice_width = 0, notice_height = 0;
    Ring ring;
    Preview preview;
    Palette palette;
    Binding hp, mp;
    double largest_number = 0;
    std::size_t longest_notice = 0;  // characters
    double refresh_seconds = 0;

    static engine::Result<PortraitPolicy> load(const engine::Package& package);
};

}  // namespace game
