#pragma once
// A button over the world, through which the world shines. The keyboard never goes to it: it steers the character.
#include "engine/ui/button.h"
#include "game/ui/design_theme.h"

namespace game {

class GlassButton : public engine::Button {
public:
    GlassButton(const DesignTheme& theme, std::string text, std::function<void()> on_press);

protected:
    void draw(const engine::Painter& painter) const override;
    void draw_glass(const engine::Painter& painter, const engine::Rect& area) const;  // its ground alone

private:
    const DesignTheme& theme_;
};

}  // namespace game
