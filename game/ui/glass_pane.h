#pragma once
// What holds words over the world, which shines through.
#include "engine/ui/containers.h"
#include "game/ui/design_theme.h"

namespace game {

class GlassPane : public engine::Margin {
public:
    GlassPane(const DesignTheme& theme, engine::Insets margins) : Margin(margins), theme_(theme) {}

protected:
    void draw(const engine::Painter& painter) const override {
        theme_.glass(theme_.palette().paper, 0.78f).draw(painter, {0, 0, size().x, size().y});
    }

private:
    const DesignTheme& theme_;
};

}  // namespace game
