#include "game/controls/movement_controls.h"

#include <algorithm>

#include "engine/base/utf8.h"
#include "engine/ui/lettering.h"

namespace game {

using engine::Phase;
using engine::Vec2;

namespace {

constexpr double deflection = 68.0 / 70, grip = 90.0 / 68;  // of the radius, and of the deflection
constexpr double walking = 0.6;

}  // namespace

void MovementControls::release() {
    stick_ = {};
    finger_.reset();
    mouse_ = false;
}

Vec2 MovementControls::push_at(Vec2 position) const {
    return (position / space_.scale - space_.stick_center()) / (space_.stick_radius() * deflection);
}

void MovementControls::pull(Vec2 position) {
    stick_ = push_at(position);
    if (stick_.length() > 1) stick_ = stick_ / stick_.length();
}

bool MovementControls::input(const engine::InputEvent& event, bool free) {
    if (const auto* finger = std::get_if<engine::TouchEvent>(&event)) return touch(*finger, free);
    if (const auto* pointer = std::get_if<engine::PointerEvent>(&event)) return point(*pointer, free);
    return false;
}

bool MovementControls::touch(const engine::TouchEvent& event, bool free) {
    if (free && event.phase == Phase::press && !finger_ && push_at(event.position).length() < grip) {
        release();
        finger_ = event.index;
    }
    if (finger_ != event.index) return false;
    if (event.phase == Phase::release || event.phase == Phase::cancel)
        release();
    else
        pull(event.position);
    return true;
}

bool MovementControls::point(const engine::PointerEvent& event, bool free) {
    if (event.from_touch) return finger_.has_value();
    if (finger_) return false;
    if (free && event.phase == Phase::press && event.button == 1 && push_at(event.position).length() < grip) {
        mouse_ = true;
        pull(event.position);
        return true;
    }
    if (!mouse_) return false;
    if (event.phase == Phase::release || event.phase == Phase::cancel)
        release();
    else
        pull(event.position);
    return false;
}

Vec2 MovementControls::axis() const {
    const Vec2 keys = keys_.axis(held_);
    if (keys == Vec2()) return stick_;
    return keys / keys.length() * (runs_ ? 1 : walking);
}

void MovementControls::draw(engine::Painter painter) const {
    const Palette& colors = theme_.palette();
    const Vec2 center = space_.stick_center();
    const double radius = space_.stick_radius(), knob = radius * 0.29;
    painter = painter.transformed(engine::Transform::scaling(space_.scale));
    painter.circle(center, radius, colors.edge.faded(0.26f), 48);
    painter.arc(center, radius - 1, 0, 2 * engine::pi, colors.edge.faded(0.75f), 2, 48);
    painter.arc(center, radius - 3, 0, 2 * engine::pi, colors.muted.faded(0.85f), 2, 48);
    for (const Vec2 way : {Vec2{0, -1}, Vec2{1, 0}, Vec2{0, 1}, Vec2{-1, 0}}) {
        const Vec2 side{way.y, way.x}, tip = center + way * (radius - 14);
        painter.polygon(std::array{tip, tip - way * 8 + side * 7, tip - way * 8 - side * 7}, colors.ink.faded(0.8f));
    }
    const Vec2 at = center + stick_ * (radius * 0.8);
    painter.circle(at, knob + 2, colors.edge);
    painter.circle(at, knob, colors.green);
    painter.circle(at - Vec2{2, 2}, knob - 5, colors.green_ink);
    if (space_.touch) return;

    std::string label = runs_ ? "RUN" : "WALK";
    if (const std::string_view key = keys_.key_name(Action::run); !key.empty())
        label += " · " + engine::upper_case(theme_.key_label(key));
    const engine::Lettering letters{
        .font = theme_.fonts().text, .size = 16, .outline = colors.edge, .outline_width = 2};
    letters.draw(painter, label, {center.x - letters.width(label) / 2, center.y + radius + 10}, colors.ink);
}

}  // namespace game
