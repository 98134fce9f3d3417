#pragma once
// What is seen above the horizon: bands of colour, drifting clouds, stars and the moon, and the city all around; and
// the trees before it. It turns with the view.
#include "engine/canvas/painter.h"
#include "engine/canvas/palette_image.h"
#include "engine/files/files.h"
#include "game/view/screen_mapping.h"

namespace game {

class Sky {
public:
    static engine::Result<Sky> load(const engine::Package& package);

    // `evening`: how much of one lies over it, 0 to 1.
    void draw(engine::Painter painter, const ScreenMapping& screen, bool night, double evening, double seconds);
    // Far trees, on the ground between its edge and the horizon.
    void draw_woods(engine::Painter painter, const ScreenMapping& screen, bool night, double evening) const;
    void set_plain(bool plain) { plain_ = plain; }  // bands of colour and nothing else

private:
    struct BandsKey {
        int height;  // texels
        bool night;
        double evening;
        friend bool operator==(const BandsKey&, const BandsKey&) = default;
    };
    void paint_bands(const BandsKey& key);
    void draw_plain(engine::Painter& painter, double horizon, double width, bool night) const;
    void draw_stars(engine::Painter& painter, const ScreenMapping& screen, double seconds) const;

    engine::TextureRef atlas_, city_, evening_city_, woods_;
    engine::PaletteImage shades_;  // the colours of the bands, on a part of the atlas
    std::shared_ptr<engine::Texture> bands_;
    std::optional<BandsKey> painted_;
    struct {
        engine::Color top, horizon;
    } colors_[2];  // by day, by night
    int plain_bands_ = 2;
    bool plain_ = false;
};

}  // namespace game
