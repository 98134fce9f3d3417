#include "game/controls/turn_strip.h"

namespace game {

using engine::Phase;
using engine::Vec2;

namespace {

constexpr char gesture_file[] = "ports/pixel-landscape-v1/manual-view-policy-v6.json";

}  // namespace

engine::Result<TurnStrip::Gesture> TurnStrip::Gesture::load(const engine::Package& package) {
    return engine::read_document(package, gesture_file, [](const engine::JsonReader& json) {
        const engine::JsonReader gesture = json["gesture"];
        return Gesture{gesture["thresholdPixels"].number(), gesture["verticalCancelPixels"].number()};
    });
}

TurnStrip::TurnStrip(const DesignTheme& theme, const Icons& icons, Gesture gesture, std::function<void(int)> turn)
    : theme_(theme),
      left_(icons.texture("previous")),
      right_(icons.texture("next")),
      gesture_(gesture),
      turn_(std::move(turn)) {
    set_pointer_use(engine::PointerUse::stop);
    set_cursor(engine::Cursor::hand);
}

bool TurnStrip::pointer(const engine::PointerEvent& event) {
    if (event.phase == Phase::press) {
        if (event.button != 1) return false;
        start_ = event.position;
        redraw();
        return true;
    }
    if (!start_) return true;
    const Vec2 way = event.position - *start_;
    if (event.phase == Phase::move) {
        if (std::abs(way.y) > gesture_.ends_beyond) {
            start_.reset();
        } else if (std::abs(way.x) >= gesture_.turns_at) {
            start_.reset();
            turn_(way.x < 0 ? 1 : -1);
        }
    } else {
        start_.reset();
        if (event.phase == Phase::release && engine::Rect{0, 0, size().x, size().y}.contains(event.position))
            turn_(event.position.x < size().x / 2 ? 1 : -1);
    }
    redraw();
    return true;
}

void TurnStrip::draw(const engine::Painter& painter) const {
    const Palette& colors = theme_.palette();
    const engine::Rect pane{0, 6, size().x, size().y - 12};
    theme_.glass(start_ ? colors.pressed : hovered() ? colors.hover : colors.paper, 0.46f).draw(painter, pane);

    engine::Painter pen = painter;
    const auto put = [&](const std::optional<engine::Icon>& icon, double x) {
        if (!icon) return;
        const Vec2 size = icon->size;
        pen.region(icon->texture, icon->source, {x, std::floor(pane.y + (pane.height - size.y) / 2), size.x, size.y});
    };
    put(left_, 6);
    put(right_, size().x - 6 - (right_ ? right_->size.x : 0));
    const engine::Lettering letters = lettering();
    if (letters.width(text()) > size().x - 2 * (6 + (left_ ? left_->size.x : 0))) return;  // the arrows say enough
    letters.draw(
        painter, text(),
        {std::floor((size().x - letters.width(text())) / 2), std::floor((size().y - letters.line_height()) / 2)},
        colors.ink);
}

}  // namespace game
