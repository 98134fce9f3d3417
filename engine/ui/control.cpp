/*
 * Holds the tree of controls together and keeps their measured sizes, rectangles and pictures up
 * to date. A change only sets marks, on the control and up through its ancestors; layout and
 * drawing later go down from parents to children and renew what is marked. The upward walks stop
 * early at a control already marked, which relies on the marks above it being set too. Layout has
 * to come before drawing, as drawing, hit tests and conversions of points read the rectangles it
 * leaves behind.
 */
#include "engine/ui/control.h"

#include "engine/base/check.h"
#include "engine/ui/scroll_area.h"
#include "engine/ui/ui.h"

namespace engine {

Control::~Control() = default;

// The tree.

Control& Control::insert(std::unique_ptr<Control> child, std::size_t place) {
    // The reference is taken before `child` is moved into the list. Any `place` beyond the end,
    // such as `last`, appends.
    Control& control = *child;
    control.parent_ = this;
    children_.insert(children_.begin() + static_cast<std::ptrdiff_t>(std::min(place, children_.size())),
                     std::move(child));
    // The child's subtree is reset first; then this control and its ancestors are marked, so that
    // the next layout gets down to it.
    control.enter(ui_);
    remeasure();
    return control;
}

std::unique_ptr<Control> Control::take() {
    check(parent_, "only a child can be taken out");
    auto& siblings = parent_->children_;
    const auto at = std::find_if(siblings.begin(), siblings.end(), [this](const auto& c) { return c.get() == this; });
    // Ownership is moved out before the erase, which would otherwise destroy this control in the
    // middle of its own method.
    std::unique_ptr<Control> self = std::move(*at);
    siblings.erase(at);
    // The old parent is measured anew, as it no longer has to make room for this child.
    std::exchange(parent_, nullptr)->remeasure();
    enter(nullptr);
    return self;
}

void Control::discard() {
    if (!parent_) return;
    // Kept here because take() sets `ui_` to null for the whole subtree.
    Ui* ui = ui_;
    std::unique_ptr<Control> self = take();
    // Weak pointers from alive() expire now, although the controls themselves may exist a while
    // longer.
    each([](Control& control) { control.alive_.reset(); });
    // With a Ui, ownership passes to it. Without one, `self` frees this control on return, so
    // nothing may touch it afterwards.
    if (ui) ui->bury(std::move(self));
}

// Each discard() removes the child from `children_`, which ends the loop. Going from the back, no
// siblings have to move up.
void Control::clear() {
    while (!children_.empty()) children_.back()->discard();
}

// Runs on entering a tree and, with null, on leaving one. Themes and scale come from the
// ancestors, so nothing measured, dressed or drawn in the old place holds in the new one.
void Control::enter(Ui* ui) {
    ui_ = ui;
    stale_ = true;
    width_.reset();
    height_.reset();
    dressed_ = drawn_ = false;
    if (ui) ui->ask_dressing(*this);
    for (std::size_t i = 0; i < children_.size(); ++i) children_[i]->enter(ui);
}

bool Control::within(const Control& ancestor) const {
    for (const Control* at = this; at; at = at->parent_)
        if (at == &ancestor) return true;
    return false;
}

// Appearance.

void Control::set_visible(bool visible) {
    if (visible == visible_) return;
    visible_ = visible;
    // Hiding doesn't change this control's own least size, only what the parent needs and how it
    // arranges the rest.
    if (parent_) parent_->remeasure();
    dress();
}

bool Control::shown() const {
    for (const Control* at = this; at; at = at->parent_)
        if (!at->visible_) return false;
    return ui_;
}

void Control::set_keeps_room(bool keeps) {
    keeps_room_ = keeps;
    if (parent_) parent_->remeasure();
}

void Control::set_opacity(float opacity) {
    if (opacity != opacity_) opacity_ = opacity, redraw();
}

void Control::set_scale(double scale) {
    if (scale == scale_) return;
    scale_ = scale;
    each([](Control& control) {  // letters have other widths now, and what fits a finger another size
        control.remeasure();
        control.dress();
    });
}

void Control::set_clipping(bool clips) {
    if (clips != clips_) clips_ = clips, redraw();
}

void Control::draw_apart() {
    apart_ = std::make_unique<Apart>();
    // The parent's kept picture still contains this control, so it has to be recorded again
    // without it.
    if (parent_) parent_->redraw();
}

void Control::set_enabled(bool enabled) {
    if (enabled == enabled_) return;
    enabled_ = enabled;
    state_changed();
}

void Control::set_theme(ThemeRef theme) {
    if (theme == theme_) return;
    theme_ = std::move(theme);
    each([](Control& control) {
        control.remeasure();
        control.dress();
    });
}

// Null when neither this control nor an ancestor has a theme.
const ThemeRef& Control::theme_in_force() const { return theme_ || !parent_ ? theme_ : parent_->theme_in_force(); }

// The marks are set before the caller has changed anything. A reference kept and written to after
// the next measuring would leave old sizes and pictures in place.
Look& Control::restyle() {
    if (!own_look_) own_look_ = std::make_unique<Look>();
    remeasure();
    dress();
    return *own_look_;
}

// The control's own look wins, then the nearest theme upward that sets the part. Own looks of
// ancestors don't count. The nearer theme's `every` comes before a more specific entry in a theme
// further up.
template <class T>
const T* Control::find_look(T Look::*part) const {
    if (own_look_ && *own_look_.*part) return &(*own_look_.*part);
    for (const Control* at = this; at; at = at->parent_) {
        if (!at->theme_) continue;
        // The kind is always that of the asking control, not of the ancestor holding the theme.
        // From it the search goes on through its relatives until Kind::plain.
        for (Kind kind = kind_; kind != Kind::plain; kind = relative(kind))
            if (const T& found = (*at->theme_)[kind].*part) return &found;
        if (const T& found = at->theme_->every.*part) return &found;
    }
    return nullptr;
}

Color Control::look(std::optional<Color> Look::*part, Color otherwise) const {
    const auto* found = find_look(part);
    return found ? **found : otherwise;
}

double Control::look(std::optional<double> Look::*part) const {
    const auto* found = find_look(part);
    return found ? **found : 0;
}

const StyleBox& Control::look(StyleRef Look::*part) const {
    // Static, because the caller gets a reference that must outlive this call.
    static const EmptyStyle empty;
    const auto* found = find_look(part);
    return found ? **found : empty;
}

// The scale of all ancestors goes in too, which is why set_scale() has everything below measured
// anew.
Lettering Control::lettering() const {
    const FontRef* font = find_look(&Look::font);
    return {font ? *font : nullptr, look(&Look::font_size), look(&Look::outline), look(&Look::outline_width),
            global_scale()};
}

// Measuring and placing.

void Control::place(const Placement& placement) {
    if (placement == placement_) return;
    placement_ = placement;
    // Only the parent reads the placement, so this control's own measurements stay valid.
    if (parent_) parent_->remeasure();
}

// All edges refer to the parent's upper left corner. Offsets point inward, so right and bottom are
// negative: x 10 and width 100 give a right offset of -110, and placed() gets 110 - 10 = 100 back.
void Control::place(const Rect& rect) { place({{}, {}, {}, {rect.x, rect.y, -rect.right(), -rect.bottom()}}); }

void Control::fill(Insets margins) { place({{0, 0}, {1, 1}, {0, 0}, margins}); }

// `corner` is at once the point in the parent, the matching point of the control and the pivot.
// With corner {1, 0}, offset {-8, 8} and size {100, 40} the left offset is -108 and the right one
// 8: the control is 100 wide and ends 8 before the parent's right edge. If it needs more width,
// that edge stays where it is.
void Control::attach(Vec2 corner, Vec2 offset, Vec2 size) {
    const double left = offset.x - corner.x * size.x, top = offset.y - corner.y * size.y;
    place({corner, corner, corner, {left, top, -left - size.x, -top - size.y}});
}

void Control::expand(Vec2 shares) {
    if (shares == shares_) return;
    shares_ = shares;
    remeasure();
}

void Control::align(Align horizontal, Align vertical) {
    horizontal_ = horizontal;
    vertical_ = vertical;
    remeasure();
}

void Control::set_minimum_size(Vec2 size) {
    if (size == minimum_) return;
    minimum_ = size;
    remeasure();
}

// Measured once and kept until remeasure() or enter() drops it. Whatever measure_width() reads
// must therefore call remeasure() when it changes.
double Control::least_width() const {
    if (!width_) width_ = std::max({minimum_.x, look(&Look::least_width), measure_width()});
    return *width_;
}

// Only the height for the last width asked is kept; another width measures again and replaces it.
double Control::least_height(double width) const {
    if (!height_ || height_->x != width)
        height_ = Vec2{width, std::max({minimum_.y, look(&Look::least_height), measure_height(width)})};
    return height_->y;
}

// Solves placed() for the parent's width. A child from 0.25 to 0.75 that needs 100, with offsets
// of 10 on both sides, asks for 120 / 0.5 = 240. Children whose two edges hang on the same
// fraction don't grow with the parent and ask for nothing.
double Control::measure_width() const {
    double width = 0;
    for (const auto& child : children_) {
        const Placement& at = child->placement_;
        if (child->visible_ && at.to.x > at.from.x)
            width = std::max(width, (child->least_width() + at.offset.left + at.offset.right) / (at.to.x - at.from.x));
    }
    return width;
}

double Control::measure_height(double width) const {
    double height = 0;
    for (const auto& child : children_) {
        const Placement& at = child->placement_;
        if (!child->visible_ || at.to.y <= at.from.y) continue;
        // The width that placed() will give the child, including its growth to the least width, so
        // that the height is measured for the right one.
        const double inside =
            std::max(child->least_width(), (at.to.x - at.from.x) * width - at.offset.left - at.offset.right);
        height =
            std::max(height, (child->least_height(inside) + at.offset.top + at.offset.bottom) / (at.to.y - at.from.y));
    }
    return height;
}

Rect Control::placed(const Control& child) const {
    const Placement& at = child.placement_;
    double x = at.from.x * rect_.width + at.offset.left, y = at.from.y * rect_.height + at.offset.top;
    double width = at.to.x * rect_.width - at.offset.right - x, height = at.to.y * rect_.height - at.offset.bottom - y;
    // Missing room is added by the pivot: at 0 the control grows to the right, at 1 to the left,
    // at 0.5 to both sides. Width is settled first, since the least height depends on it.
    if (const double more = child.least_width() - width; more > 0) x -= more * at.pivot.x, width += more;
    if (const double more = child.least_height(width) - height; more > 0) y -= more * at.pivot.y, height += more;
    return {std::round(x), std::round(y), width, height};
}

std::vector<Control*> Control::cells() const {
    std::vector<Control*> found;
    for (const auto& child : children_)
        if (child->visible_ || child->keeps_room_) found.push_back(child.get());
    return found;
}

void Control::arrange() {
    for (const auto& child : children_)
        if (child->visible_) give(*child, placed(*child));
}

// A child that only moves keeps its inner arrangement. `stale_` is set without telling the
// ancestors, so this belongs in arrange(), after which lay_out() goes down into stale children.
void Control::give(Control& child, const Rect& rect) {
    if (rect == child.rect_) return;
    if (rect.size() != child.size()) child.stale_ = true;
    child.rect_ = rect;
    child.redraw();
}

void Control::give_within(Control& child, const Rect& cell) {
    auto start = [](Align align, double room, double size) {
        return align == Align::center ? std::round((room - size) / 2) : align == Align::end ? room - size : 0.0;
    };
    const double width = child.horizontal_ == Align::fill ? cell.width : std::min(cell.width, child.least_width());
    // A child that doesn't fill its cell gets its least size, but never more than the cell.
    const double height =
        child.vertical_ == Align::fill ? cell.height : std::min(cell.height, child.least_height(width));
    give(child, {cell.x + start(child.horizontal_, cell.width, width),
                 cell.y + start(child.vertical_, cell.height, height), width, height});
}

void Control::lay_out() {
    // Cleared before arrange(), so a mark set during it isn't lost. Hidden children are passed
    // over and stay stale; set_visible() marks the parent, so a later pass gets to them.
    stale_ = false;
    arrange();
    for (const auto& child : children_)
        if (child->stale_ && child->visible_) child->lay_out();
}

// Being stale isn't enough to stop: a control can be measured again before it is arranged, and its
// ancestors may then hold sizes built on that. Only when both sizes are gone as well is there
// nothing left to drop further up.
void Control::remeasure() {
    for (Control* at = this; at && !(at->stale_ && !at->width_ && !at->height_); at = at->parent_) {
        at->stale_ = true;
        at->width_.reset();
        at->height_.reset();
    }
    redraw();
}

void Control::redraw() {
    for (Control* at = this; at && at->drawn_; at = at->parent_) {
        at->drawn_ = false;
        // A control drawn apart has its own picture, so those of its ancestors remain valid.
        if (at->apart_ && at->apart_->painter) break;
    }
}

void Control::dress() {
    // While `dressed_` is false a request is already waiting. Changes made while `dressing_` is
    // set don't ask again, or dressing could go on without end.
    if (!ui_ || !dressed_ || ui_->dressing_) return;
    dressed_ = false;
    ui_->ask_dressing(*this);
}

// Drawing. `seen` is the part of the parent that isn't cut off.
void Control::draw_all(const Painter& painter, const Rect& seen) const {
    // The old painter is dropped first. If this control is then drawn as part of its parent's
    // picture, redraw() has to climb past it again.
    if (apart_) apart_->painter.reset();
    if (!apart_ || !ui_->drawn_apart_) return draw_tree(painter, seen);
    // Nothing is drawn yet: the control is queued with its painter and visible area, and
    // replay_apart() records it because `drawn_` is false.
    drawn_ = false;
    apart_->painter = painter.onto(apart_->picture);
    apart_->seen = seen;
    ui_->drawn_apart_->push_back(this);
}

// Needs the painter that draw_all() left. The picture is recorded anew only after a redraw();
// otherwise the kept one is replayed.
void Control::replay_apart(Painter& painter) const {
    if (!drawn_) {
        apart_->picture.clear();
        draw_tree(*apart_->painter, apart_->seen);
    }
    painter.replay(apart_->picture);
}

void Control::draw_tree(const Painter& painter, const Rect& seen) const {
    // Set even for a hidden control. Otherwise redraw() would stop here when it appears, and the
    // ancestors would keep a picture without it.
    drawn_ = true;
    if (!visible_ || opacity_ <= 0) return;
    Painter pen = painter.moved(rect_.position());
    if (scale_ != 1) pen = pen.transformed(Transform::scaling(scale_));
    if (opacity_ < 1) pen = pen.faded(opacity_);
    const Rect area{0, 0, rect_.width, rect_.height};
    // `seen` in own units: with the control at 50, 20 and scale 2, an area 0, 0, 200, 100 becomes
    // -25, -10, 100, 50. The scale must not be 0.
    Rect inside{(seen.x - rect_.x) / scale_, (seen.y - rect_.y) / scale_, seen.width / scale_, seen.height / scale_};
    if (clips_) {
        inside = inside.intersection(area);
        if (inside.empty()) return;
        pen = pen.clipped(area.grown(look(&Look::outline_width)));  // words keep their rim
    }
    constexpr double shadow = 16;  // what a style may draw outside
    // Out of sight only the control's own drawing is skipped. Its children are still asked, as
    // without clipping they may lie outside it.
    const bool in_sight = !inside.intersection(area.grown(shadow)).empty();
    if (in_sight) draw(pen);
    for (const auto& child : children_) child->draw_all(pen, inside);
    if (in_sight) draw_over(pen);
}

// Undoes position and scale in the same way as drawing. Without clipping, children are found
// outside this rectangle too, and a control that ignores pointers still lets its children be
// found.
Control* Control::hit(Vec2 point) {
    if (!visible_) return nullptr;
    const Vec2 own = (point - rect_.position()) / scale_;
    const bool inside = Rect{0, 0, rect_.width, rect_.height}.contains(own);
    if (clips_ && !inside) return nullptr;
    for (std::size_t i = children_.size(); i-- > 0;)  // the last is drawn above the others
        if (Control* found = children_[i]->hit(own)) return found;
    return inside && pointer_use_ != PointerUse::ignore ? this : nullptr;
}

Vec2 Control::to_view(Vec2 point) const {
    // Scale before position at each level: the point 10, 10 in a control at 50, 20 with scale 2 is
    // 70, 40 in its parent.
    for (const Control* at = this; at; at = at->parent_) point = point * at->scale_ + at->rect_.position();
    return point;
}

// Taking off the view position of the own origin and dividing by the total scale is enough, since
// levels only move and scale.
Vec2 Control::to_local(Vec2 view_point) const { return (view_point - to_view({})) / global_scale(); }

Rect Control::global_rect() const {
    const Vec2 at = to_view({}), size = rect_.size() * global_scale();
    return {at.x, at.y, size.x, size.y};
}

double Control::global_scale() const {
    double scale = 1;
    for (const Control* control = this; control; control = control->parent_) scale *= control->scale_;
    return scale;
}

// Use.

void Control::animate() {
    if (ui_) ui_->animate(*this);
}

void Control::grab_focus() {
    if (ui_) ui_->set_focus(this);
}
// Goes on after the first scroll area, so nested ones all scroll, the innermost first.
void Control::reveal(const Rect& part) const {
    for (Control* at = parent_; at; at = at->parent_)
        if (auto* area = dynamic_cast<ScrollArea*>(at)) area->reveal(*this, part);
}
bool Control::has_focus() const { return ui_ && ui_->focus() == this; }
bool Control::shows_focus() const { return has_focus() && ui_->focus_shown(); }
bool Control::hovered() const { return ui_ && ui_->hovered() == this; }

// A name that exists gets the new value in place, so each occurs once.
void Control::set_mark(std::string_view name, std::string value) {
    for (auto& [key, old] : marks_)
        if (key == name) {
            old = std::move(value);
            return;
        }
    marks_.emplace_back(name, std::move(value));
}

// The view points into `marks_` and may not outlive the next set_mark(). A mark set to an empty
// value looks like one never set.
std::string_view Control::mark(std::string_view name) const {
    for (const auto& [key, value] : marks_)
        if (key == name) return value;
    return {};
}

}  // namespace engine
