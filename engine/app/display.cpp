#include "engine/app/display.h"

#include <algorithm>

namespace engine {

void Display::set_base_size(Vec2 size) {
    if (size == base_) return;
    base_ = size;
    fit();
}

// A window that nobody sees may have no height: then the last one stays.
void Display::set_screen(const Screen& screen) {
    if (screen == screen_ || screen.width <= 0 || screen.height <= 0) return;
    screen_ = screen;
    fit();
}

void Display::set_detail(double detail) {
    if (detail == detail_) return;
    detail_ = detail;
    changed.emit();
}

void Display::fit() {
    scale_ = std::min(screen_.width / base_.x, screen_.height / base_.y);
    changed.emit();
}

Insets Display::safe_area() const {
    const Insets& covered = screen_.safe_area;
    return {covered.left / scale_, covered.top / scale_, covered.right / scale_, covered.bottom / scale_};
}

}  // namespace engine
