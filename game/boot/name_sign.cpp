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

void NameSign::draw(const engine::Painter& painter) const {
    if (!letters_) return;
    const double screen = global_scale() * ui()->view().physical_per_logical,
                 room = std::min(size().x, most * std::max(size().x, size().y)) * screen;
    const double zoom = std::max(1.0, std::floor(room / letters_->width())) / screen;
    const engine::Vec2 shown{letters_->width() * zoom, letters_->height() * zoom};
    engine::Painter(painter).picture(letters_, {std::round((size().x - shown.x) / 2), 0, shown.x, shown.y});
}

}  // namespace game
