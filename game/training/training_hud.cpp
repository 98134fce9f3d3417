/*
 * Places the controls from the edges of the safe area and sizes the buttons by what they have to
 * hold. The constructor makes a button for each entry of policy.keys, and lay_out() goes through
 * them in that order, so it is also the order on the screen. lay_out() has to run before draw(),
 * which takes the scale and the place of the map from space_. The map is no control: draw() paints
 * it where lay_out() has left room.
 */
#include "game/training/training_hud.h"

namespace game {

using engine::Color;
using engine::Rect;

namespace {

constexpr double edge = 24, gap = 8;
constexpr engine::Vec2 map{156, 92}, menu_size{156, 46};
constexpr double menu_top = 128;

const char* name_of(Practice::Deed deed) {
    // Has to follow the order of Practice::Deed, whose value is the index.
    constexpr const char* names[] = {"Idle", "Combat", "Strike", "Pulse", "Bankai"};
    return names[static_cast<std::size_t>(deed)];
}

}  // namespace

TrainingHud::TrainingHud(engine::Ui& ui, const Interface& interface, const TrainingPolicy& policy, Uses uses)
    : theme_(interface.theme),
      policy_(policy),
      key_of_(std::move(uses.key_of)),
      layer_(ui),
      title_(layer_.canvas().add<engine::Label>("BRACKENFOLD  /  TRAINING ROOM")),
      status_(layer_.canvas().add<engine::Label>()),
      remark_(layer_.canvas().add<engine::Label>("Practice · no progression changes")),
      menu_(layer_.canvas().add<GlassButton>(theme_, "Menu", std::move(uses.menu))),
      reset_(layer_.canvas().add<GlassButton>(theme_, "Reset targets", std::move(uses.reset))),
      jump_(layer_.canvas().add<GlassButton>(theme_, "Jump", std::move(uses.jump))),
      map_ground_(theme_.box(Color::rgb(0x091321, 0.87f), Color::rgb(0x4b857b))) {
    menu_.set_icon(interface.icons.texture("menu"));
    title_.restyle().font = theme_.fonts().title;
    set_ink(title_, Color::rgb(0x8bf3c5));
    set_ink(status_, Color::rgb(0xbbccd6));
    set_ink(remark_, Color::rgb(0x87a0b5));
    set_ink(jump_, Color::rgb(0xaaffd7));
    for (const TrainingPolicy::Keys& each : policy.keys) {
        // The button gets its own copies of the function and the deed, since uses ends with the
        // constructor and the button is pressed later.
        auto& button = layer_.canvas().add<GlassButton>(theme_, name_of(each.deed),
                                                        [press = uses.press, deed = each.deed] { press(deed); });
        button.restyle().font = theme_.fonts().title;
        button.set_press_at_once(true);
        deeds_.push_back({each.deed, button});
    }
    jump_.set_press_at_once(true);
}

void TrainingHud::lay_out(const HudSpace& space) {
    space_ = space;
    layer_.lay_out(space);
    const engine::Insets& safe = space.safe_area;
    const double right = space.size.x - safe.right, bottom = space.size.y - safe.bottom;
    // The words end a gap before the map: on a canvas 1280 wide without insets, 1060 are left for
    // them.
    const double beside_map = right - edge - 4 - map.x - gap - safe.left - 28;
    for (engine::Label* words : {&title_, &status_}) words->set_wrap(space.upright());
    title_.restyle().font_size = space.letters + 4;
    // Asked for after the font size is set, as a wrapped title grows with its letters and pushes
    // the status down.
    const double lines = std::max(30.0, title_.least_height(beside_map));
    title_.place({safe.left + 28, safe.top + 18, beside_map, lines});
    status_.place({safe.left + 28, safe.top + 20 + lines, beside_map, space.upright() ? 0. : 30.});
    const double height = std::max(48.0, space.finger);
    double width = std::max(132.0, 2.2 * space.finger);
    jump_.restyle().font_size = space.letters;
    for (const Deed& deed : deeds_) {
        deed.button.set_key(space.touch ? "" : key_of_(deed.what));
        deed.button.restyle().font_size = space.letters;
        width = std::max(width, deed.button.least_width());
    }
    // The widest button sets the width for the whole grid, so keys and letters are set above,
    // before the widths are asked for.
    width = std::max(width, jump_.least_width());
    // Cells are counted from the lower right, where cell(1, 3) lies. With buttons of 132 by 48,
    // cell(0, 0) starts 288 left of the safe edge and 232 above the lower one.
    const auto cell = [&](int column, int row) {
        return Rect{right - 16 - width - (1 - column) * (width + gap),
                    bottom - 16 - height - (3 - row) * (height + gap), width, height};
    };
    reset_.place({cell(0, 0).x, cell(0, 0).y, 2 * width + gap, height});
    Rect menu{right - edge - 4 - menu_size.x, safe.top + menu_top, menu_size.x, std::max(menu_size.y, space.finger)};
    // With buttons 48 high and no insets, a menu 46 high would end at 174, so a canvas lower than
    // 414 moves it.
    if (menu.bottom() + gap > cell(0, 0).y)  // on a low screen it stands beside the map
        menu = {menu.x - gap - menu.width, safe.top + 22, menu.width, menu.height};
    menu_.place(menu);
    // The reset button takes the first row, so the deeds start in cell 2. Five of them end in cell
    // 6 and leave the last, 7, for the jump.
    int next = 2;
    for (const Deed& deed : deeds_) {
        deed.button.place(cell(next % 2, next / 2));
        ++next;
    }
    jump_.place(cell(1, 3));
    for (engine::Control* control : std::initializer_list<engine::Control*>{&menu_, &reset_, &status_, &remark_})
        control->restyle().font_size = space.letters;
    // The remark gets what is left between the stick and the grid. Where its words don't fit
    // there, it is hidden rather than cut off.
    const double beside_stick = space.stick_center().x + space.stick_radius() + 62,
                 room = cell(0, 3).x - gap - beside_stick;
    remark_.place({beside_stick, bottom - 48, std::min(360.0, room), 30});
    remark_.set_visible(!space.upright() && room >= remark_.lettering().width(remark_.text()));
}

void TrainingHud::show(const Practice& practice) {
    for (const Deed& deed : deeds_) {
        deed.button.set_enabled(practice.allows(deed.what));
        // The button names what a press would bring about, so its words change with the form.
        if (deed.what == Practice::Deed::burst) deed.button.set_text(practice.burst() ? "Revert" : "Bankai");
    }
}

void TrainingHud::draw(engine::Painter painter, double x) const {
    painter = painter.transformed(engine::Transform::scaling(space_.scale));
    const double left = space_.size.x - space_.safe_area.right - edge - 4 - map.x, top = space_.safe_area.top + 22;
    map_ground_->draw(painter, {left, top, map.x, map.y});
    painter.text(theme_.fonts().small, 16, "TRAINING", {left + 12, top + 26}, Color::rgb(0xb7d8d1));
    painter.rect({left + 14, top + 68, 128, 2}, Color::rgb(0x48746e));
    // Maps the bounds onto the line of 128: with bounds from -2 and 16 wide, a place at 6 comes to
    // 64, the middle.
    const auto dot = [&](double at, Color color) {
        painter.circle({left + 14 + (at - policy_.bounds.x) / policy_.bounds.width * 128, top + 58}, 4, color, 12);
    };
    dot(policy_.dummy.x, Color::rgb(0xe4b888));
    dot(x, Color::rgb(0x92ffce));
}

}  // namespace game
