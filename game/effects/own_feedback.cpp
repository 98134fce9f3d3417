#include "game/effects/own_feedback.h"

#include <cmath>

#include "engine/ui/label.h"

namespace game {

using engine::Color;
using engine::Vec2;

namespace {

constexpr int words_layer = 850, veil_order = 5000;
constexpr double sway_seconds = 0.26, red_seconds = 0.18, fresh_ms = 3000;

void add_line(engine::Control& words, std::string text, double size, Color color) {
    auto& line = words.add<engine::Label>(std::move(text));
    line.restyle().font_size = size;
    line.restyle().text = color;
    line.restyle().outline = Color::rgb(0x0b1325);
    line.restyle().outline_width = 2;
    line.set_text_align(engine::Align::center);
}

}  // namespace

OwnFeedback::OwnFeedback(engine::Services& services, const CombatController& combat)
    : combat_(combat),
      layer_(services.ui.add<engine::Layer>(words_layer)),
      canvas_(layer_->add()),
      words_(canvas_.add<engine::Column>(18)) {
    add_line(words_, "YOU DIED", 48, Color::rgb(0xeaa5bd));
    add_line(words_, "Returning to Tamrik Corp…", 22, Color::rgb(0xfff8ee));
    canvas_.set_visible(false);
}

void OwnFeedback::read(std::string_view self, double seconds) {
    for (const CombatEvent& event : combat_.news())
        if (event.target_id == self && event.damage > 0 && std::abs(combat_.now() - event.at) < fresh_ms)
            hurt_at_ = seconds;
}

void OwnFeedback::update() {
    const CombatState& own = combat_.own();
    const bool down = own.health && *own.health <= 0 && own.max_health > 0;
    if (down == dead_) return;
    dead_ = down;
    canvas_.set_visible(dead_);
}

void OwnFeedback::lay_out(const HudSpace& space) {
    canvas_.set_scale(space.scale);
    canvas_.place({0, 0, space.size.x, space.size.y});
    words_.place({0, space.size.y * 0.36, space.size.x, 0});
}

void OwnFeedback::draw(const engine::Painter& painter, const Moment& now) const {
    if (dead_) painter.at(veil_order).rect(now.screen.viewport(), Color::rgb(0x1b0f24, 0.55f));
}

Jolt OwnFeedback::jolt(double seconds) const {
    const double since = seconds - hurt_at_;
    if (dead_ || since < 0 || since >= sway_seconds) return {};
    const double sway = std::sin(engine::pi * since / sway_seconds);
    return {.tint = since < red_seconds ? Color{1, 0.35f, 0.35f, 1} : Color(),
            .lean = -0.12 * sway,
            .shift = Vec2(-5, -3) * (sway / ScreenMapping::art_pixel)};
}

}  // namespace game
