#pragma once
// The chart on the club's wall: stamped from a sheet onto its ground, whenever there are other prices.
#include "engine/canvas/resources.h"
#include "game/club/price_feed.h"

namespace game {

struct ChartArt {
    engine::Image ground, stamps;
    std::map<char, engine::Rect> glyphs;  // on the stamps
    double glyph_advance = 0;             // pixels
    struct Stamps {
        engine::Rect wick, body, volume;
    } rising, falling;

    static engine::Result<ChartArt> load(const engine::Package& package);
};

class ChartPicture {
public:
    explicit ChartPicture(ChartArt art);

    bool update(const Prices& prices);  // true: it shows something else now
    const engine::TextureRef& texture() const { return shown_; }

private:
    void stamp(engine::Image& on, const engine::Rect& piece, int x, int y, int width, int height) const;
    void write(engine::Image& on, std::string_view text, int x, int y) const;
    void draw_candles(engine::Image& on, const Prices& prices) const;

    const ChartArt art_;
    std::optional<Prices> drawn_;
    std::shared_ptr<engine::Texture> texture_;
    engine::TextureRef shown_ = texture_;
};

}  // namespace game
