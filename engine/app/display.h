#pragma once
// How the game's canvas lies in the window. The game draws and points in logical pixels: a canvas of the base size,
// which either keeps its shape between bars, or grows along one axis until it fills the window.
#include "engine/base/signal.h"
#include "engine/host/host.h"

namespace engine {

class Display {
public:
    enum class Aspect { keep, expand };

    Aspect aspect() const { return aspect_; }
    Vec2 base_size() const { return base_; }
    void set_aspect(Aspect aspect);
    void set_base_size(Vec2 size);

    const Screen& screen() const { return screen_; }  // physical
    void set_screen(const Screen& screen);            // called by the application

    // All of these are logical.
    Vec2 size() const { return size_; }
    Vec2 origin() const { return origin_ / scale_; }  // of the canvas in the window: how wide the bars are
    Vec2 window_size() const { return Vec2(screen_.width, screen_.height) / scale_; }
    Insets safe_area() const;  // what notches cover of the canvas
    double keyboard_height() const;

    double scale() const { return scale_; }  // physical pixels to a logical one
    // How much of the window's pixels is drawn, across and down: what is missing, is enlarged.
    double detail() const { return detail_; }
    void set_detail(double detail);
    Vec2 to_logical(Vec2 physical) const { return (physical - origin_) / scale_; }
    Vec2 to_physical(Vec2 logical) const { return logical * scale_ + origin_; }

    Signal<> changed;  // any of the above

private:
    void arrange();

    Screen screen_;
    Aspect aspect_ = Aspect::expand;
    Vec2 base_{1280, 720}, size_{1280, 720}, origin_;  // the origin in physical pixels
    double scale_ = 1, detail_ = 1;
};

}  // namespace engine
