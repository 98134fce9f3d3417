#pragma once
// How the game's canvas lies in the window. The game draws and points in logical pixels: a canvas of the base size,
// which grows along one axis until it fills the window.
#include "engine/base/signal.h"
#include "engine/host/host.h"

namespace engine {

class Display {
public:
    void set_base_size(Vec2 size);

    const Screen& screen() const { return screen_; }  // physical
    void set_screen(const Screen& screen);            // called by the application

    double scale() const { return scale_; }  // physical pixels to a logical one
    // How much of the window's pixels is drawn, across and down: what is missing, is enlarged.
    double detail() const { return detail_; }
    void set_detail(double detail);

    // All of these are logical.
    Vec2 size() const { return Vec2(screen_.width, screen_.height) / scale_; }
    Insets safe_area() const;  // what notches cover
    double keyboard_height() const { return screen_.keyboard_height / scale_; }

    Signal<> changed;  // any of the above

private:
    void fit();

    Screen screen_;
    Vec2 base_{1280, 720};
    double scale_ = 1, detail_ = 1;
};

}  // namespace engine
