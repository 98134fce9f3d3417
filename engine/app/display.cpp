#include "engine/app/display.h"

#include <algorithm>

namespace engine {

void Display::set_base_size(Vec2 size) {
    if (size == base_) return;
    base_ = size;
    fit();
}

void Display::set_screen(const Screen& screen) {
    if (screen == screen_) return;
    screen_ = screen;
    fit();
}

void Display::set_detail(double detail) {
    if (detail == detail_) return;
    detail_ = detail;
    changed.emit();
}

void Display::fit() {
    scale_ = std::min(std::max(screen_.width, 1) / base_.x, std::max(screen_.height, 1) / base_.y);
    changed.emit();
}

Insets Display::safe_area() const {
    const Insets& covered = screen_.safe_area;
    return {covered.left / scale_, covered.top / scale_, covered.right / scale_, covered.bottom / scale_};
}

}  // namespace engine
