#pragma once
#include "engine/ui/containers.h"
#include "game/ui/sheet.h"

namespace game {

// Ground that lies a little deeper than its sheet: for what one chooses from, and what one wears. Phones have no room
// for it.
class Well final : public engine::Margin {
public:
    Well(const DesignTheme& theme, const Sheet& sheet, double margin) : theme_(theme), sheet_(sheet), margin_(margin) {}

protected:
    bool plain() const { return sheet_.shape() != Sheet::Shape::desktop; }
    engine::Insets inner_margins() const override {
        const double margin = plain() ? 0 : margin_;
        return {margin, margin, margin, margin};
    }
    void draw(const engine::Painter& painter) const override {
        if (plain()) return;
        PixelFrame ground = theme_.glass(theme_.palette().edge, 0.45f);
        ground.stroke = {0, 0, 0, 0};
        ground.draw(painter, {0, 0, size().x, size().y});
    }

private:
    const DesignTheme& theme_;
    const Sheet& sheet_;
    const double margin_;
};

}  // namespace game
