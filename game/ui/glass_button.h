#pragma once
// A button over the world, through which the world shines. The keyboard never goes to it: it steers the character.
#include "engine/ui/button.h"
#include "game/ui/design_theme.h"

namespace game {

class GlassButton : public engine::Button {
public:
    GlassButton(const DesignTheme& theme, std::string text, std::function<void()> on_press);

    // The one that does the same, by its American name: drawn as a key behind the words. Empty: none.
    void set_key(std::string_view name);

protected:
    void draw(const engine::Painter& painter) const override;
    double mark_width() const override;
    void draw_glass(const engine::Painter& painter, const engine::Rect& area) const;  // its ground alone

    void draw_face(const engine::Painter& painter) const;  // words, icon and key alone

private:
    engine::Lettering key_letters() const;
    double key_width() const;

    const DesignTheme& theme_;
    std::string key_;
};

}  // namespace game
