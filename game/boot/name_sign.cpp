#include "game/boot/name_sign.h"

#include <cmath>

namespace game {
namespace {

constexpr char file[] = "ports/startup-login-v1/name-v1.png";
constexpr double most = 0.5;  // of the view's longer side

}  // namespace

NameSign::NameSign(const engine::Package& package) {
    if (const auto letters = engine::read_texture(package, file)) letters_ = *letters;
}

engine::Vec2 NameSign::shown_size(double width) const {
    if (!letters_) return {};
    const engine::View& view = ui()->view();
    const double screen = global_scale() * view.physical_per_logical,
                 room = std::min(width, most * std::max(view.size.x, view.size.y)) * screen;
    const double zoom = std::max(1.0, std::floor(room / letters_->width())) / screen;
    return {letters_->width() * zoom, letters_->height() * zoom};
}

void NameSign::draw(const engine::Painter& painter) const {
    const engine::Vec2 shown = shown_size(size().x);
    if (letters_)
        engine::Painter(painter).picture(letters_, {std::round((size().x - shown.x) / 2), 0, shown.x, shown.y});
}

}  // namespace game
