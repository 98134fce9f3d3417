#include "engine/app/display.h"

#include <algorithm>
#include <cmath>

namespace engine {

void Display::set_aspect(Aspect aspect) {
    if (aspect == aspect_) return;
    aspect_ = aspect;
    arrange();
}

void Display::set_base_size(Vec2 size) {
    if (size == base_) return;
    base_ = size;
    arrange();
}

void Display::set_screen(const Screen& screen) {
    if (screen == screen_) return;
    screen_ = screen;
    arrange();
}

void Display::set_detail(double detail) {
    if (detail == detail_) return;
    detail_ = detail;
    changed.emit();
}

void Display::arrange() {
    const Vec2 window(std::max(screen_.width, 1), std::max(screen_.height, 1));
    scale_ = std::min(window.x / base_.x, window.y / base_.y);
    size_ = aspect_ == Aspect::expand ? window / scale_ : base_;
    const Vec2 rest = window - size_ * scale_;
    origin_ = {std::floor(rest.x / 2), std::floor(rest.y / 2)};  // bars of whole pixels keep the canvas sharp
    changed.emit();
}

Insets Display::safe_area() const {
    const auto covered = [&](double inset, double bar) { return std::max(0.0, inset - bar) / scale_; };
    const Insets& safe = screen_.safe_area;
    return {covered(safe.left, origin_.x), covered(safe.top, origin_.y), covered(safe.right, origin_.x),
            covered(safe.bottom, origin_.y)};
}

double Display::keyboard_height() const { return std::max(0.0, screen_.keyboard_height - origin_.y) / scale_; }

}  // namespace engine
