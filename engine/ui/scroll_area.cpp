/*
 * Shows a part of its content through a clipped view. arrange() decides which bars are needed and
 * places everything, then ends in scroll_to(), through which the bars, fingers, wheel, keys and
 * reveal() go too. That method clamps the offset, moves the content, updates the bars and emits
 * scrolled. When a finger lets go, tick() scrolls on with the speed it measured before. page_ is
 * the room left beside the bars, and end() depends on it.
 */
#include "engine/ui/scroll_area.h"

namespace engine {
namespace {

constexpr double gap = 4;  // between content and bars

}  // namespace

ScrollBar::ScrollBar(bool upright, std::function<void(double)> on_move)
    : Control(Kind::scroll_bar), upright_(upright), on_move_(std::move(on_move)) {
    set_pointer_use(PointerUse::stop);
}

void ScrollBar::set(double value, double page, double whole) {
    value_ = value;
    page_ = page;
    whole_ = whole;
    redraw();
}

// On a bar of 100 with 50 of 200 in sight, the grip is 25 long, if least_grip allows it. At value
// 75, half of the hidden 150, it starts at 37.5, half of the 75 it can travel. With nothing hidden
// it fills the bar.
Vec2 ScrollBar::grip() const {
    const double length = along(size()), hidden = whole_ - page_;
    if (hidden <= 0) return {0, length};
    const double grip = std::min(length, std::max(look(&Look::least_grip), length * page_ / whole_));
    return {(length - grip) * value_ / hidden, grip};
}

bool ScrollBar::pointer(const PointerEvent& event) {
    const auto [start, length] = grip();
    const double at = along(event.position);
    // A press beside the grip holds it by its middle, so the grip jumps to the pointer.
    if (event.phase == Phase::press) held_ = at >= start && at < start + length ? at - start : length / 2;
    const double way = along(size()) - length;
    // The reverse of grip(): a start of 37.5 out of 75 gives 75 of the hidden 150. The result may
    // lie out of range, which scroll_to() clamps. A grip as long as its bar has no way to go and
    // would divide by zero.
    if (held_ && way > 0 && event.phase != Phase::cancel) on_move_((at - *held_) / way * (whole_ - page_));
    if (event.phase == Phase::release || event.phase == Phase::cancel) held_.reset();
    redraw();
    return true;
}

void ScrollBar::draw(const Painter& painter) const {
    if (size().x <= 0) return;
    look(&Look::track).draw(painter, {0, 0, size().x, size().y});
    const auto [start, length] = grip();
    look(held_ || hovered() ? &Look::fill_hover : &Look::fill)
        .draw(painter, upright_ ? Rect{0, start, size().x, length} : Rect{start, 0, length, size().y});
}

ScrollArea* ScrollArea::around(const Control& inside) {
    for (Control* at = inside.parent(); at; at = at->parent())
        if (auto* area = dynamic_cast<ScrollArea*>(at)) return area;
    return nullptr;
}

ScrollArea::ScrollArea() {
    set_clipping(true);
    set_pointer_use(PointerUse::pass);
    content_ = &add<Margin>();
    upright_ = &add<ScrollBar>(true, [this](double value) { scroll_to({offset_.x, value}); });
    level_ = &add<ScrollBar>(false, [this](double value) { scroll_to({value, offset_.y}); });
}

void ScrollArea::set_sideways(bool on) {
    sideways_ = on;
    remeasure();
}

void ScrollArea::set_strip(bool on) {
    strip_ = on;
    set_sideways(on);
}

void ScrollArea::set_follows_end(bool on) { follows_end_ = on; }

double ScrollArea::bar_below() const { return level_->look(&Look::thickness) + gap; }

// Only a strip asks for the height of its content, with room for the bar if that is wider than the
// area. Otherwise the height is left to whoever places the area.
double ScrollArea::measure_height(double width) const {
    const double content = content_->least_width();
    return strip_ ? content_->least_height(std::max(width, content)) + (content > width ? bar_below() : 0) : 0;
}

double ScrollArea::measure_width() const { return sideways_ ? 0 : content_->least_width() + upright_->least_width(); }

void ScrollArea::arrange() {
    const double upright = upright_->least_width() + gap, level = bar_below();
    // Has to be asked before page_ changes, because end() must still tell where the last layout
    // ended.
    const bool follows = follows_end_ && offset_.y >= end().y;
    page_ = size();
    const bool wide = sideways_ && content_->least_width() > page_.x;
    // Settled before the upright bar, which may be needed only because of it: content 95 high fits
    // into 100, but not into the 88 left by a bar and gap of 12.
    if (wide) page_.y -= level;
    constexpr double rounding = 0.01;  // of who gave us just as much as the content needs
    const bool high = !strip_ && content_->least_height(std::max(page_.x, sideways_ ? content_->least_width() : 0)) >
                                     page_.y + rounding;
    if (high) page_.x -= upright;

    const double width = sideways_ ? std::max(page_.x, content_->least_width()) : page_.x;
    give(*content_, {-offset_.x, -offset_.y, width, std::max(page_.y, content_->least_height(width))});
    // A bar that isn't needed gets an empty rectangle, in which it draws nothing.
    give(*upright_, high ? Rect{size().x - upright + gap, 0, upright - gap, page_.y} : Rect{});
    give(*level_, wide ? Rect{0, size().y - level + gap, page_.x, level - gap} : Rect{});
    // Also brings the old offset back into range if the content has shrunk or the view has grown.
    scroll_to(follows ? Vec2{offset_.x, end().y} : offset_);
}

Vec2 ScrollArea::end() const {
    return {std::max(0.0, content_->size().x - page_.x), std::max(0.0, content_->size().y - page_.y)};
}

void ScrollArea::scroll_to(Vec2 offset) {
    offset_ = {std::clamp(offset.x, 0.0, end().x), std::clamp(offset.y, 0.0, end().y)};
    // The content lies on whole pixels while offset_ keeps its fraction; otherwise slow steps of
    // 0.3 would be rounded away each time.
    give(*content_, {-std::round(offset_.x), -std::round(offset_.y), content_->size().x, content_->size().y});
    upright_->set(offset_.y, page_.y, content_->size().y);
    level_->set(offset_.x, page_.x, content_->size().x);
    redraw();
    scrolled.emit();
}

Rect ScrollArea::seen_of(const Control& inside) const {
    // Two corners of the view in the coordinates of the control. It is the whole size(), so the
    // room of the bars counts as in sight.
    const Vec2 from = inside.to_local(to_view({})), to = inside.to_local(to_view(size()));
    return Rect{0, 0, inside.size().x, inside.size().y}.intersection({from.x, from.y, to.x - from.x, to.y - from.y});
}

void ScrollArea::reveal(const Control& inside, const Rect& part) {
    const Vec2 from = to_local(inside.to_view(part.position())),
               to = to_local(inside.to_view({part.right(), part.bottom()}));
    // The shift along one axis, with start and end measured from the edge of the view. On a page
    // of 100, a part from 120 to 150 gives 50, one from -20 to 10 gives -20, and one in full sight
    // 0. A part longer than the page is shown from its start.
    auto step = [](double start, double end, double page) {
        return start < 0 || end - start > page ? start : std::max(0.0, end - page);
    };
    scroll_to(offset_ + Vec2{sideways_ ? step(from.x, to.x, page_.x) : 0, step(from.y, to.y, page_.y)});
}

bool ScrollArea::can_scroll(Vec2 movement) const {
    const bool level = sideways_ && std::abs(movement.x) > std::abs(movement.y);
    const double way = level ? movement.x : movement.y, at = level ? offset_.x : offset_.y;
    // A finger moving down or right pulls the content along, which needs something hidden before
    // the start; the other way needs something after the page.
    return way > 0 ? at > 0 : at < (level ? end().x : end().y);
}

bool ScrollArea::pointer(const PointerEvent& event) {
    // With nothing to scroll the touch is left to others, but a finger already held is followed to
    // its release even if the content has become short meanwhile.
    if (!event.from_touch || (end() == Vec2{} && !finger_)) return false;
    if (event.phase == Phase::press) {
        // Offset 100 and a finger at 40 hold the point 140 of the content. When the finger is at
        // 10, the offset becomes 130 and the point is under it again.
        finger_ = offset_ + event.position;
        speed_ = {};
        ticked_ = offset_;
        animate();
    }
    if (finger_ && event.phase != Phase::cancel) scroll_to(*finger_ - event.position);
    if (event.phase == Phase::release || event.phase == Phase::cancel) finger_.reset();
    return true;
}

// The content goes on as fast as the finger has moved it, and comes to rest.
bool ScrollArea::tick(double seconds) {
    if (seconds <= 0) return true;
    if (finger_) {
        // Half old and half new, so that a single uneven tick doesn't decide the speed at release.
        speed_ = speed_ * 0.5 + (offset_ - ticked_) / seconds * 0.5;
        ticked_ = offset_;
        return true;
    }
    const Vec2 before = offset_;
    scroll_to(offset_ + speed_ * seconds);
    // Falls to about 37% in a quarter of a second, however many ticks that takes.
    speed_ = speed_ * std::exp(-4 * seconds);
    // Comes to rest at an end of the content or below 10 pixels a second.
    return offset_ != before && speed_.length() > 10;
}

bool ScrollArea::key(const KeyEvent& event) {
    if (event.key != Key::page_up && event.key != Key::page_down) return false;
    scroll_to(offset_ + Vec2{0, event.key == Key::page_down ? page_.y : -page_.y});
    return true;
}

bool ScrollArea::wheel(const WheelEvent& event) {
    constexpr double step = 48;
    const Vec2 before = offset_;
    // Content that can't move up or down takes the ordinary wheel sideways.
    const bool only_sideways = end().y <= 0;
    scroll_to(offset_ + Vec2{event.steps.x + (only_sideways ? event.steps.y : 0), event.steps.y} * step);
    // False at the end of the way, which lets Ui::roll() offer the wheel to an area further out.
    return offset_ != before;
}

}  // namespace engine
