#pragma once
// The training room as one sees it, from its side: wall, floor, the dummy and what a fight leaves in the air. Lengths
// are pixels of the canvas over which the controls lie.
#include "game/ui/design_theme.h"
#include "game/ui/hud_space.h"

namespace game {

class Dojo {
public:
    Dojo(const DesignTheme& theme, int petals) : theme_(theme), petals_(petals) {}

    void lay_out(const HudSpace& space) { space_ = space; }
    void look_at(double x) { x_ = x; }  // metres along the room: the view follows the player

    // Where something stands: metres along the room, and toward the viewer as it is drawn.
    engine::Vec2 point(double x, double depth) const;
    engine::Vec2 foot() const;  // of whoever stands in the middle of the view

    void draw(engine::Painter& painter) const;
    void draw_shadow(engine::Painter& painter, engine::Vec2 foot, double radius) const;
    // `wobble`: pixels by which a blow has moved its head.
    void draw_dummy(engine::Painter& painter, engine::Vec2 foot, bool struck, double wobble, double health) const;
    void draw_pulse(engine::Painter& painter, engine::Vec2 foot, double part) const;     // 0 to 1
    void draw_burst(engine::Painter& painter, engine::Vec2 foot, double seconds) const;  // since it began

private:
    const DesignTheme& theme_;
    const int petals_;
    HudSpace space_;
    double x_ = 0;
};

}  // namespace game
