#include "game/masters/frame_strip.h"

#include <fmt/format.h>

#include "game/avatar/idle_figure.h"

namespace game {

using engine::Painter;
using engine::Rect;
using engine::Vec2;

namespace {

constexpr double art_pixel = 2, margin = 8, height = 184, number = 24;

}  // namespace

FrameStrip::FrameStrip(const Interface& interface, std::function<void(double)> on_seek)
    : interface_(interface), on_seek_(std::move(on_seek)) {
    set_pointer_use(engine::PointerUse::pass);
    draw_apart();
}

void FrameStrip::show(const Avatar& avatar, std::string_view name, Facing facing, const SpriteClip* clip) {
    frames_.clear();
    marked_ = 0;
    double left = 0, right = 0, top = 0, bottom = 0;
    for (std::size_t i = 0; clip && i < clip->frames.size(); ++i) {
        frames_.push_back({clip->frames[i].seconds, avatar.picture_of(name, facing, i)});
        const auto& picture = frames_.back().picture;
        if (!picture) continue;
        left = std::max(left, picture->pivot.x);
        top = std::max(top, picture->pivot.y);
        right = std::max(right, picture->texture->width() - picture->pivot.x);
        bottom = std::max(bottom, picture->texture->height() - picture->pivot.y);
    }
    bounds_ = {-left, -top, left + right, top + bottom};
    // As in the world, but a blade swung overhead has to fit too.
    scale_ = whole_scale(std::min(art_pixel, (height - number - margin) / std::max(1.0, bounds_.height)),
                         interface_.display.scale());
    remeasure();
}

void FrameStrip::mark(std::size_t frame) {
    if (frame == marked_ || frame >= frames_.size()) return;
    marked_ = frame;
    redraw();
    if (engine::ScrollArea* const area = engine::ScrollArea::around(*this); area && !pressed_)
        area->reveal(*this, cell(frame));
}

double FrameStrip::cell_width() const { return std::max(48.0, bounds_.width * scale_ + margin); }

Rect FrameStrip::cell(std::size_t frame) const {
    return {static_cast<double>(frame) * cell_width(), 0, cell_width(), size().y};
}

double FrameStrip::measure_width() const { return cell_width() * static_cast<double>(frames_.size()); }

double FrameStrip::measure_height(double) const { return height; }

bool FrameStrip::pointer(const engine::PointerEvent& event) {
    if (event.phase == engine::Phase::cancel) pressed_.reset();
    if (event.phase != engine::Phase::press && event.phase != engine::Phase::release) return pressed_.has_value();
    const auto at = static_cast<std::size_t>(std::max(0.0, event.position.x) / cell_width());
    const bool same = pressed_ == at;
    pressed_ = event.phase == engine::Phase::press ? std::optional(at) : std::nullopt;
    if (event.phase == engine::Phase::release && same && at < frames_.size()) on_seek_(frames_[at].seconds);
    return true;
}

void FrameStrip::draw(const Painter& painter) const {
    Painter pen = painter;
    const Palette& colors = interface_.theme.palette();
    const engine::Lettering small{interface_.theme.fonts().small, interface_.theme.small_font(), {}, 0, global_scale()};
    const double foot = size().y - small.line_height() - margin - bounds_.bottom() * scale_;
    for (std::size_t i = 0; i < frames_.size(); ++i) {
        const Rect area = cell(i);
        const bool now = i == marked_;
        if (now) {
            pen.rect(area, colors.pressed);
        } else if (i % 2 == 1) {
            pen.rect(area, colors.raised.faded(0.35f));
        }
        if (const auto& picture = frames_[i].picture) {
            const Vec2 corner = Vec2{area.x + margin / 2 - bounds_.x * scale_, foot} - picture->pivot * scale_;
            pen.picture(picture->texture, {std::round(corner.x), std::round(corner.y),
                                           picture->texture->width() * scale_, picture->texture->height() * scale_});
        }
        const std::string label = fmt::format("{}", i + 1);
        small.draw(pen, label,
                   {std::floor(area.x + (area.width - small.width(label)) / 2), size().y - small.line_height() - 2},
                   now ? colors.ink : colors.muted);
    }
}

}  // namespace game
