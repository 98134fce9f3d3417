#pragma once
// From places in the world to screen pixels. The world is composed on a canvas 720 logical pixels high, where the
// focus lies on an anchor; zoom works about that anchor, and the canvas is scaled to the viewport.
// Two logical pixels make one of the baked art. Built anew each frame, once the navigation has its focus.
#include "game/view/navigation.h"

namespace game {

class ScreenMapping {
public:
    static constexpr double canvas_height = 720, art_pixel = 2;

    // `viewport` in screen pixels, `anchor` in logical ones.
    ScreenMapping(const Navigation& navigation, const engine::Rect& viewport, engine::Vec2 anchor, double zoom = 1)
        : navigation_(navigation), viewport_(viewport), anchor_(anchor), zoom_(zoom) {}

    const Navigation& navigation() const { return navigation_; }
    const engine::Rect& viewport() const { return viewport_; }
    engine::Vec2 anchor() const { return anchor_; }
    double zoom() const { return zoom_; }
    double canvas_scale() const { return viewport_.height / canvas_height; }

    engine::Vec2 screen_point(engine::Vec2 ground, double height = 0) const;  // logical, before zoom
    engine::Vec2 projected_point(engine::Vec2 point) const { return anchor_ + (point - anchor_) * zoom_; }
    engine::Vec2 screen_pixel(engine::Vec2 ground, double height = 0) const;
    double sprite_scale(engine::Vec2 ground) const;    // screen pixels to one of the baked art; 0 behind the camera
    double horizon_y() const;                          // screen pixels from the top
    engine::Vec2 ground_at(engine::Vec2 pixel) const;  // far outside every map above the horizon

    // The ground is drawn in pixels of this size, as large as those of who stands at the focus. They lie on those of
    // its tiles and move with them: else they would flicker at every step. The upper left one is at the horizon.
    double ground_pixel() const { return art_pixel * canvas_scale() * zoom_; }
    engine::Vec2 ground_corner() const;

private:
    const Navigation& navigation_;
    engine::Rect viewport_;
    engine::Vec2 anchor_;
    double zoom_;
};

}  // namespace game
