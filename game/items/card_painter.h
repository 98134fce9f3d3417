#pragma once
// Every gear card, in the bag and on the ground, is painted here: a frame with cut corners in the colour of its tier,
// and behind the picture the tier's own ground.
#include "engine/files/files.h"
#include "engine/ui/button.h"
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
    explicit CardPainter(CardStyle style) : style_(std::move(style)) {}

    void frame(engine::Painter painter, const engine::Rect& area, const Rarity& rarity) const;
    // `strong`: behind a thing, where nothing has to be read.
    void ground(engine::Painter painter, const engine::Rect& area, int tier, bool strong) const;

private:
    const CardStyle::Ground& of(int tier) const;
    const CardStyle style_;
};

// The pictures of items, by kind, on one page.
class Thumbnails {
public:
    static engine::Result<Thumbnails> load(const engine::Package& package, const std::string& manifest);
    // As large as fits with whole pixels of a screen that has so many to one of the room's.
    std::optional<engine::Icon> icon(std::string_view kind, engine::Vec2 room, double screen = 1) const;
    // In the middle of the area. False: there is no picture of that kind.
    bool draw(engine::Painter painter, std::string_view kind, const engine::Rect& area, double screen = 1) const;

private:
    engine::TextureRef page_;
    std::map<std::string, engine::Rect, std::less<>> places_;
};

}  // namespace game
