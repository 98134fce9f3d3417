#pragma once
// Every gear card, in the bag and on the ground, is painted here: a frame with cut corners in the colour of its tier,
// and behind the picture the tier's own ground.
#include "engine/canvas/painter.h"
#include "engine/files/files.h"
#include "game/items/gear_cards.h"

namespace game {

struct CardStyle {
    struct Ground {
        engine::Color top, bottom, ink;
        std::string pattern;  // "lines", "grid", "diagonal", "sunburst", "stars", "diamonds"
        double spacing = 8;
    };
    double notch = 0;
    engine::Color shadow, fill;
    double highlight_mix = 0, shadow_mix = 0, pattern_opacity = 0;
    int gradient_steps = 1, most_segments = 0;
    std::vector<Ground> grounds;  // by tier

    static engine::Result<CardStyle> load(const engine::Package& package);
};

class CardPainter {
public:
    CardPainter(CardStyle style = {}) : style_(std::move(style)) {}

    void frame(engine::Painter painter, const engine::Rect& area, const Rarity& rarity) const;
    // `strong`: behind a thing, where nothing has to be read.
    void ground(engine::Painter painter, const engine::Rect& area, int tier, bool strong) const;

private:
    const CardStyle::Ground& of(int tier) const;
    CardStyle style_;
};

}  // namespace game
