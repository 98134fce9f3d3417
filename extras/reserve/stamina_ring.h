#pragma once
// Stamina as a ring of segments with a plaque below, in place of the bar on the player's plate.
#include "engine/files/files.h"
#include "engine/ui/control.h"
#include "game/hud/vitals.h"

namespace reserve {

class StaminaRing final : public engine::Control {
public:
    struct Definition {
        engine::Vec2 canvas, center, baseline;
        double radius = 0, gap = 0, width = 0, low = 0;  // gap: radians at each end of a segment
        int segments = 0;
        engine::Color empty, normal, few, plaque;
        engine::Rect plaque_rect;
        std::string prefix;
        double text_width = 0, font_size = 0;

        static engine::Result<Definition> load(const engine::Package& package);
    };
    StaminaRing(const Definition& definition, engine::FontRef font);
    void show(const game::Metric& stamina);
    std::string_view text() const override { return label_; }

protected:
    void draw(const engine::Painter& painter) const override;

private:
    const Definition& definition_;
    const engine::FontRef font_;
    game::Metric stamina_;
    std::string label_;
};

}  // namespace reserve
