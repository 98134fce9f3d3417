#include "game/world/world_hud.h"

#include <fmt/format.h>

namespace game {

using engine::JsonReader;

namespace {

constexpr char actions_file[] = "ports/attack-indicator-v1/controls-v3.json";
constexpr char view_file[] = "ports/pixel-landscape-v1/manual-view-policy-v6.json";

// Words over the world need a rim of one interface pixel.
engine::Label& add_line(engine::Control& lines, std::string text) {
    auto& line = lines.add<engine::Label>(std::move(text));
    line.set_wrap(true);
    line.restyle().font_size = 18;
    line.restyle().outline = engine::Color::rgb(0x0b1325);
    line.restyle().outline_width = 2;
    return line;
}

engine::Button& add_button(engine::Control& canvas, std::string text, std::function<void()> press) {
    auto& button = canvas.add<engine::Button>(std::move(text), std::move(press));
    button.set_focusable(false);  // the keys steer the character
    return button;
}

}  // namespace

engine::Result<HudLayout> HudLayout::load(const engine::Package& package) {
    HudLayout layout;
    engine::Result<void> done = engine::read_document(package, actions_file, [&](const JsonReader& json) {
        const JsonReader jump = json["jump"];
        layout.jump_label = jump["label"].text();
        layout.jump = {jump["rightInset"].number(), jump["top"].number(), jump["width"].number(),
                       jump["height"].number()};
    });
    if (done)
        done = engine::read_document(package, view_file, [&](const JsonReader& json) {
            const JsonReader grid = json["controls"];
            for (const JsonReader& turn : json["turns"].items()) {
                const auto column = static_cast<double>(layout.turns.size() % 2),
                           row = static_cast<double>(layout.turns.size() / 2);
                layout.turns.push_back(
                    {.label = turn["label"].text(),
                     .direction = turn["direction"].text(),
                     .steps = static_cast<int>(turn["steps"].integer()),
                     .place = {grid["logicalRightInset"].number() - column * grid["columnStep"].number(),
                               grid["logicalTop"].number() + row * grid["rowStep"].number(), grid["width"].number(),
                               grid["height"].number()}});
            }
        });
    if (!done) return engine::Error{done.error()};
    return layout;
}

WorldHud::WorldHud(engine::Services& services, HudLayout layout, std::function<void()> jump,
                   std::function<void(int steps)> turn)
    : layout_(std::move(layout)),
      layer_(services.ui.add<engine::Layer>(order)),
      canvas_(layer_->add()),
      lines_(canvas_.add<engine::Column>(6)),
      header_(add_line(lines_, "BRACKENFOLD  /  STARTING AREA")),
      status_(add_line(lines_, "")),
      jump_(add_button(canvas_, layout_.jump_label, std::move(jump))) {
    for (const HudLayout::Turn& way : layout_.turns) {
        engine::Button& button = add_button(canvas_, way.label, [turn, steps = way.steps] { turn(steps); });
        button.set_tooltip(fmt::format("{} quarter turn", way.direction));
        turns_.push_back(&button);
    }
}

void WorldHud::lay_out(const HudSpace& space) {
    const double width = space.size.x;
    canvas_.set_scale(space.scale);
    canvas_.place({0, 0, width, space.size.y});
    const bool narrow = width < 640;  // an upright phone: the lines go below the buttons
    const double margin = narrow ? 16 : 28;
    header_.restyle().font_size = narrow ? 18 : 26;
    lines_.place({margin, narrow ? 84.0 : 24.0, width - margin - (narrow ? margin : 148), 0});
    jump_.place(layout_.jump.on(width));
    for (std::size_t i = 0; i < turns_.size(); ++i) turns_[i]->place(layout_.turns[i].place.on(width));
}

}  // namespace game
