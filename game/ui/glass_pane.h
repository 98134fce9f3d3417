#pragma once
// What holds words over the world, which shines through.
#include "engine/ui/containers.h"
#include "game/ui/design_theme.h"

namespace game {

class GlassPane : public engine::Margin {
public:
    GlassPane(const DesignTheme& theme, engine::Insets margins) : Margin(margins), theme_(theme) {}
    void set_over_words(bool over) { density_ = over ? 0.94f : 0.78f, redraw(); }  // which would be read through it

protected:
    void draw(const engine::Painter& painter) const override {
        theme_.glass(theme_.palette().paper, density_).draw(painter, {0, 0, size().x, size().y});
    }

private:
    const DesignTheme& theme_;
    float density_ = 0.78f;
};

}  // namespace game
