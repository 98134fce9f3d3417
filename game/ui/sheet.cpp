/*
 * Lays out a window with a head, a scrolling body and buttons in one of three shapes: a window on
 * roomy screens, a sheet at the lower edge of upright phones, and one at the right with a rail of
 * buttons when they lie sideways. fit() is the centre: it picks shape_, lets find_place() set
 * across_ and most_, then chooses which words fit. Whatever changes the form or the free edges
 * ends there. Measuring and arranging share around_body() and parts(), so that the height asked
 * for matches what is placed. Sizes are written in points and turned into pixels by points().
 */
#include "game/ui/sheet.h"

#include "engine/ui/tabs.h"
#include "engine/ui/ui.h"
#include "game/ui/button_margins.h"
#include "game/ui/hatching.h"
#include "game/ui/hud_space.h"

namespace game {

using engine::Button;
using engine::Rect;
using engine::Vec2;

namespace {

// In points.
constexpr double finger = 48, rim = 8, apart = 12, least_apart = 6;
constexpr double head = 56, foot = 60;            // above and below the content
constexpr double lid = 40, rail = 84, tile = 54;  // sideways: above it, beside it, and a button there
constexpr double lift = 4;                        // above what phones keep for themselves

}  // namespace

// The base takes its title before the form is moved into form_. The closer is made first and stays
// last in buttons_, which add_button() relies on.
Sheet::Sheet(const Interface& interface, SheetForm form)
    : Window(form.title), interface_(interface), form_(std::move(form)) {
    set_modal(form_.modal);
    icon_ = &add<engine::Picture>();
    title_ = &add<engine::Label>(form_.title);
    title_->restyle().font = interface_.theme.fonts().title;
    set_tone(*title_, Tone::heading);
    below_ = &add<engine::Label>(form_.below);
    below_->restyle().font = interface_.theme.fonts().small;
    set_tone(*below_, Tone::heading);
    line_ = &add<engine::Label>();
    line_->set_wrap(true);
    line_->set_visible(false);
    side_ = &add<engine::ScrollArea>();
    aside_ = &side_->content().add<engine::Column>();
    area_ = &add<engine::ScrollArea>();
    body_ = &area_->content().add<engine::Column>();
    if (!form_.closer.empty()) {
        Button& closer = make_button(form_.closer, [this] { request_close(); });
        closer.set_accessible_name(form_.closer);
        set_purpose(closer, form_.closer_for);
        closer.set_mark("closes");
        buttons_.push_back(&closer);
        if (form_.leads) lead_out();
        if (!form_.short_closer.empty()) wordings_.push_back({&closer, form_.closer, form_.short_closer});
    }
    cross_ = &add<Button>("", [this] { request_close(); });
    set_purpose(*cross_, Purpose::close).set_mark("awake");
    resized_ = interface_.resized.connect([this, here = engine::Handle<Sheet>(*this)] {
        if (here) fit();  // once discarded it has nobody any more to tell
    });
}

void Sheet::open() {
    if (ui()) ui()->settle();  // its buttons have their icons: now one knows which words fit
    fit();
    show();
}

Button& Sheet::make_button(std::string text, std::function<void()> on_press) {
    // Only a child so far: callers put it into buttons_, which is what the layout goes through. It
    // is shaped at once, so that one made while the sheet is sideways starts as a tile.
    auto& button = add<Button>(std::move(text), std::move(on_press), engine::Kind::dialog_button);
    shape_button(button);
    return button;
}

// In the rail it is a tile with small letters.
void Sheet::shape_button(Button& button) const {
    // This flag hides the constant of the same name. The mark remembers the last shape, so
    // repeated fits leave a button alone until it enters or leaves the rail.
    const bool tile = shape_ == Shape::sideways;
    if (tile == !button.mark("tile").empty()) return;
    button.set_mark("tile", tile ? "yes" : "");
    button.set_icon_above(tile);
    engine::Look& own = button.restyle();
    own.font = tile ? interface_.theme.fonts().text : nullptr;
    own.font_size = tile ? std::optional(interface_.theme.small_font()) : std::nullopt;
    // Both ways start without styles of its own, so that a button which leaves the rail doesn't
    // keep the margins of a tile.
    own.normal = own.hover = own.pressed = own.disabled = nullptr;
    const double edge = points(2);
    if (tile) set_margins(button, {edge, edge, edge, edge});
}

Button& Sheet::add_button(std::string text, std::function<void()> on_press, std::string brief) {
    Button& button = make_button(text, std::move(on_press));
    // The full text stays as the accessible name while the visible one may become brief. Which of
    // the two is shown is decided in the next fit().
    if (!brief.empty()) {
        button.set_accessible_name(text);
        wordings_.push_back({&button, std::move(text), std::move(brief)});
    }
    // Before the closer, if there is one: adding "A" and then "B" gives A, B, closer.
    buttons_.insert(buttons_.end() - (form_.closer.empty() ? 0 : 1), &button);
    return button;
}

void Sheet::lead_with(Button& button) {
    // At most one button glows, so the former one loses its mark first, if it still exists.
    if (leading_.get() != &button) {
        if (leading_) set_leading(*leading_, false);
        leading_ = button;
        set_leading(button);
    }
    set_first_focus(button);
    // The focus moves only in the top window, and only if nothing has it or what has it was merely
    // offered it. A field somebody has chosen keeps it.
    if (engine::Ui* all = ui(); all && all->top_window() == this && (!all->focus() || all->offers_focus()))
        all->offer_focus(&button);
}

engine::Grid& Sheet::add_grid(Columns columns, engine::Control& part) {
    auto& grid = part.add<engine::FoldingGrid>(1);
    // It starts with one column; fit() gives it the number for the shape and passes over grids
    // that no longer exist.
    grids_.emplace_back(grid, columns);
    fit();
    return grid;
}

void Sheet::set_width(double points) {
    form_.width = points;
    fit();
}

void Sheet::leave_free(const engine::Insets& edges) {
    if (edges == free_) return;
    free_ = edges;
    fit();
}

void Sheet::leave_hands_free() {
    const HudSpace space = HudSpace::of(interface_.display, interface_.theme);
    // Logical pixels to points, by way of the screen's: with a scale of 3 and 2 pixels to a point
    // the factor is 1.5, so 100 logical pixels become 150 points.
    const double point = space.scale / points(1);
    leave_free(space.upright() ? engine::Insets{0, 0, 0, (space.size.y - space.hands_top()) * point}
                               : engine::Insets{0, 0, (space.size.x - space.cell(0, 0).x) * point, 0});
}

Rect Sheet::free_view() const {
    const Vec2 view = interface_.display.size();
    const Rect here = visible() ? global_rect() : Rect();
    // A desktop window lies over the view and a sheet without a size covers nothing yet, so both
    // leave the whole view. Otherwise it is what lies above the sheet, or to its left.
    if (here.empty() || shape_ == Shape::desktop) return {0, 0, view.x, view.y};
    return shape_ == Shape::upright ? Rect{0, 0, view.x, here.y} : Rect{0, 0, here.x, view.y};
}

void Sheet::fit() {
    if (form_.master) interface_.set_for_masters(*this, true);  // anew: the look follows the device
    const Vec2 view = interface_.display.size();
    const double roomy = points(600);  // tablets have as much both ways
    // With 2 pixels to a point the limit is 1200: 1080 by 2400 is upright, 2400 by 1080 is
    // sideways under a mobile theme and desktop under another, and 1600 by 2400 is desktop. The
    // steps below depend on this order: the place needs the shape, and the words need the width
    // and height found with the place.
    shape_ = view.x < roomy                                ? Shape::upright
             : view.y < roomy && interface_.theme.mobile() ? Shape::sideways
                                                           : Shape::desktop;
    find_place();
    for (const auto& beside : aside_->children())
        if (auto* tabs = dynamic_cast<engine::Tabs*>(beside.get()))
            tabs->set_axis(shape_ == Shape::sideways ? engine::Box::Axis::along : engine::Box::Axis::across);
    for (const auto& [grid, columns] : grids_)
        if (grid)
            grid->set_columns(shape_ == Shape::desktop    ? columns.desktop
                              : shape_ == Shape::sideways ? columns.sideways
                                                          : columns.upright);
    fit_head();
    fit_buttons();
    remeasure();
    // Called through a copy, so that the function may replace on_fit while it runs. It comes last,
    // when the new shape is settled.
    if (const auto tell = on_fit) tell();
}

void Sheet::find_place() {
    const engine::Display& display = interface_.display;
    const Vec2 view = display.size();
    const engine::Insets safe = display.safe_area();
    const double keyboard = display.keyboard_height();
    const double content = shape_ != Shape::desktop && form_.phone_width > 0 ? form_.phone_width
                           : interface_.theme.mobile()                       ? std::max(form_.width, form_.phone_width)
                                                                             : form_.width * stretch();
    // An open keyboard takes the place of the lower inset instead of adding to it, since both are
    // measured from the bottom of the screen.
    const double below = (keyboard > 0 ? keyboard : safe.bottom) + points(free_.bottom + lift),
                 above = std::max(safe.top, points(rim)) + points(free_.top), width = points(content + 2 * pad());
    // The most height the sheet may have; what needs more has to scroll.
    most_ = view.y - above - below;
    if (shape_ == Shape::upright) most_ = std::min(most_, view.y * form_.share);
    across_ = std::min(width, view.x - 2 * points(rim));
    switch (shape_) {
        case Shape::desktop: {
            // Where its left edge would be, and how far right it may be. In a view of 1000, a
            // centred window of 400 stands at 300; if 400 must stay free at the right, including
            // the rim, it may only start at 200 and moves 100 to the left.
            const double usual = form_.corner.x * (view.x - across_) + form_.apart.x,
                         rightmost = std::max(0.0, view.x - across_ - points(free_.right + rim)),
                         aside = std::max(0.0, usual - rightmost);  // no more than it must
            // The keyboard lifts a window by its share of corner.y: one at the bottom by the full
            // height, a centred one by half, one at the top not at all. Height 0 is only a start,
            // as the content decides it.
            attach(form_.corner, form_.apart - Vec2{aside, keyboard * form_.corner.y}, {across_, 0});
            if (form_.corner.y != 0.5) most_ -= std::abs(form_.apart.y);
            break;
        }
        case Shape::upright:
            // Narrow forms are widened to 374 points here, but the rims at both sides stay free
            // even if the view is smaller than that.
            across_ = std::min(std::max(width, points(374)), view.x - 2 * points(rim));
            attach({0.5, 1}, {0, -below}, {across_, 0});
            break;
        case Shape::sideways: {
            const double right = safe.right + points(free_.right + lift), left = safe.left + points(free_.left + lift);
            // The rail comes on top of the width of the content, so that the body doesn't lose it.
            across_ = std::min(width + points(rail), view.x - left - right);
            attach({1, 1}, {-right, -below}, {across_, 0});
            break;
        }
    }
}

double Sheet::stretch() const {
    const DesignTheme& theme = interface_.theme;
    // Only with a mouse theme on a desktop: a theme pixel of 3 makes the window 1.5 times as wide,
    // and one below 2 leaves it as it is.
    return shape_ == Shape::desktop && !theme.mobile() ? std::max(1.0, theme.pixel() / 2) : 1;
}

// It has room for two lines: a long title, or a short one and the smaller words below it.
void Sheet::fit_head() {
    const engine::Lettering small = below_->lettering();
    // The smaller words need one line beside the cross, and together with the title no more than
    // 44 points of height. If they don't fit they are hidden, and the title may take two lines
    // instead.
    below_->set_visible(!form_.below.empty() && shape_ != Shape::sideways &&
                        small.width(form_.below) <= across_ - points(2 * pad() + finger) &&
                        small.line_height() + title_->lettering().line_height() <= points(head - lift - rim));
    title_->set_wrap(shape_ != Shape::sideways && !below_->visible());
    icon_->set_icon(interface_.icon(form_.icon));
}

void Sheet::fit_buttons() {
    const auto word = [this](std::string Wording::*part) {
        for (const Wording& words : wordings_) words.button->set_text(words.*part);
    };
    for (Button* button : buttons_) shape_button(*button);
    // The usual words go back in before measuring. Otherwise a sheet that was narrow once would be
    // measured by its brief words.
    word(&Wording::usual);
    // One gap is taken off beforehand because the loop adds one for each button, and three buttons
    // have only two between them.
    double needed = 2 * points(pad()) - points(apart);
    for (const Button* button : seen_buttons()) needed += button->least_width() + points(apart);
    if (shape_ == Shape::sideways || needed > across_) word(&Wording::brief);
    // Above a keyboard there isn't always room for both ways out.
    cross_->set_visible(shape_ != Shape::sideways || form_.closer.empty() || rail_tile() >= points(finger));
}

// Hidden buttons get neither room nor a gap, in measuring as in arranging.
std::vector<Button*> Sheet::seen_buttons() const {
    std::vector<Button*> seen;
    for (Button* button : buttons_)
        if (button->visible()) seen.push_back(button);
    return seen;
}

// With the cross above them all.
double Sheet::rail_tile() const {
    // With a pixel to a point, pad() at 12 and three buttons, a height of 360 leaves 270, so tiles
    // have their full 54. At 220 it leaves 130, about 43 each, which is less than a finger and
    // makes fit_buttons() hide the cross.
    const double count = double(seen_buttons().size()), free = most_ - points(finger + 2 * pad() + count * least_apart);
    return std::min(points(tile), free / std::max(1.0, count));
}

engine::Insets Sheet::around_body() const {
    if (shape_ == Shape::sideways) return {points(pad()), points(lid), points(pad() + rail), points(pad())};
    // The foot is kept for hidden buttons too, so the body doesn't jump when one appears. draw()
    // asks the same for its shade.
    return {points(pad()), points(head), points(pad()), points(buttons_.empty() ? pad() : pad() + foot)};
}

// Places are relative to the inner corner and heights are what each part would like; arrange()
// moves them and cuts them to what there is.
Sheet::Parts Sheet::parts(double width) const {
    constexpr double column = 150;
    const double gap = points(rim);
    Parts parts;
    double y = 0;
    if (line_->visible()) {
        parts.line = {0, 0, width, line_->least_height(width)};
        y = parts.line.height + gap;
    }
    const bool sideways = shape_ == Shape::sideways;
    const double side = sideways ? points(column) : width, high = aside_->least_height(side);
    parts.aside = {0, y, side, high};
    // Sideways the aside is a column to the left of the body, otherwise it lies above it. An empty
    // one has no height and takes neither room nor a gap.
    const double x = sideways && high > 0 ? side + points(pad()) : 0;
    if (!sideways && high > 0) y += high + gap;
    parts.area = {x, y, width - x, area_->content().least_height(width - x)};
    return parts;
}

double Sheet::measure_height(double width) const {
    const engine::Insets around = around_body();
    const Parts inside = parts(width - around.left - around.right);
    double height = around.top + std::max(inside.aside.bottom(), inside.area.bottom()) + around.bottom;
    // The rail has to fit as well, even beside a short body: three full tiles with their gaps and
    // the cross need 246 points and twice the padding.
    if (shape_ == Shape::sideways)
        height = std::max(height, points(finger + (tile + apart) * double(seen_buttons().size()) + 2 * pad()));
    return form_.fills ? most_ : std::min(most_, std::ceil(height));
}

void Sheet::arrange() {
    const engine::Insets around = around_body();
    const double width = size().x, height = size().y, cross = points(finger);
    const bool sideways = shape_ == Shape::sideways;
    const double top = sideways ? 0 : points(lift), band = around.top;

    const Vec2 sign = icon_->least_size();
    // Without an icon the title starts right at the margin.
    const double text = around.left + (sign.x > 0 ? sign.x + points(rim) : 0);
    const double end = sideways ? width - points(rail) : width - cross - points(rim);
    give(*icon_, {around.left, top, sign.x, band - top});
    const double second = below_->visible() ? below_->least_size().y + points(rim / 2) : 0;
    give(*title_, {text, top, std::max(0.0, end - text), band - top - second});
    give(*below_, {text, band - second, std::max(0.0, end - text), second - points(rim / 2)});
    const double corner = points(sideways ? 10 : 7);
    give(*cross_, {width - cross - corner, corner, cross, cross});
    Parts inside = parts(std::max(0.0, width - around.left - around.right));
    // The body takes all that is left down to the foot, whether it wants more or less. What is
    // longer scrolls inside and can't push the buttons out.
    inside.area.height = std::max(0.0, height - around.bottom - around.top - inside.area.y);
    const Vec2 start{around.left, around.top};
    give(*line_, inside.line.moved(start));
    inside.aside.height =
        std::min(inside.aside.height, std::max(0.0, height - around.bottom - around.top - inside.aside.y));
    give(*side_, inside.aside.moved(start));
    give(*area_, inside.area.moved(start));

    const std::vector<Button*> buttons = seen_buttons();
    const double count = double(buttons.size()), gap = points(apart);
    if (sideways) {
        // The tiles are stacked from the bottom. With a pixel to a point, a height of 360, the
        // cross and three tiles of 54, there are 286 free; the gaps could be 62 but are held to
        // 12, so the first tile starts at 164 and the last ends at 350, 10 above the edge.
        const double above = points(10) + (cross_->visible() ? cross + points(least_apart) : 0);
        const double free = height - above - points(10), high = std::max(points(finger), rail_tile()),
                     between = std::clamp((free - count * high) / std::max(1.0, count - 1), 0.0, gap);
        double y = height - points(10) - count * high - (count - 1) * between;
        for (Button* button : buttons) {
            give(*button, {width - points(rail - 5), y, points(rail - 13), high});
            y += high + between;
        }
        return;
    }
    // Upright they fill the width; in a window they stand in the middle. Where there is hardly room each is as wide as
    // its words need.
    const double room = width - 2 * around.left - (count - 1) * gap;
    const auto total = [&](double least) {
        double sum = 0;
        for (const Button* button : buttons) sum += std::max(button->least_width(), least);
        return sum;
    };
    const double usual = points(2.5 * finger);
    // Each should have 120 points at least. With room for 400, buttons that need 80, 100 and 150
    // become 120, 120 and 150. With room for 350 they keep their own widths, and the 20 left over
    // are shared equally.
    const bool tight = total(usual) > room;
    const double least = tight ? 0 : usual, free = room - total(least);
    const bool fills = shape_ == Shape::upright || tight;
    double x = around.left + (fills ? 0 : std::floor(free / 2));
    for (Button* button : buttons) {
        const double wide = std::max(button->least_width(), least) + (fills ? free / count : 0);
        // Rounded only here, while x goes on with the exact widths, so that errors don't add up
        // from button to button.
        give(*button, {std::round(x), height - points(foot - 4), std::floor(wide), points(finger)});
        x += wide + gap;
    }
}

void Sheet::draw(const engine::Painter& painter) const {
    engine::Painter pen = painter;
    const Palette& colors = interface_.theme_of(*this).palette();
    if (modal()) {  // the world steps back
        const Vec2 view = ui()->view().size;
        // Drawing starts at the sheet's own corner, so the shade goes back by its position to
        // cover the whole view.
        pen.rect({-rect().x, -rect().y, view.x, view.y}, colors.edge.faded(0.5f));
    }
    const double width = size().x, height = size().y;
    look(&engine::Look::panel).draw(pen, {0, 0, width, height});
    constexpr double frame = 5;
    if (form_.master) {
        const engine::Color ground = colors.pressed * engine::Color{0.58f, 0.58f, 0.6f};
        // The band ends above the body, and its height follows around_body(), so it is lower
        // sideways, where the lid replaces the head.
        const Rect band{frame + 1, frame + 3, width - 2 * frame - 2, around_body().top - frame - points(rim)};
        pen.rect(band, ground);
        draw_hatching(pen, band, colors.raised);
        pen.rect({band.x, band.bottom(), band.width, 2}, colors.pressed);
        for (const engine::Label* words : {title_, below_}) {  // they stand on plain ground
            if (!words->visible() || words->text().empty()) continue;
            const engine::Lettering letters = words->lettering();
            const Rect& place = words->rect();
            // The ground is as wide as the words and 4 pixels more at each side, but the words
            // count only up to the width of their label.
            const double high = letters.line_height(), wide = std::min(letters.width(words->text()), place.width);
            pen.rect({place.x - 4, place.y + std::floor((place.height - high) / 2), wide + 8, high}, ground);
        }
    }
    const engine::Color shade = colors.edge.faded(0.45f);
    // The shade sets the buttons apart from the content and stays inside the frame. A desktop
    // window has none.
    if (shape_ == Shape::sideways)
        pen.rect({width - points(rail), frame, points(rail) - frame, height - 2 * frame}, shade);
    else if (shape_ == Shape::upright && !buttons_.empty())
        pen.rect({frame, height - points(foot), width - 2 * frame, points(foot) - frame}, shade);
}

}  // namespace game
