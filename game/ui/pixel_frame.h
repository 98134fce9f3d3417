#pragma once
// The look of every panel, button and field: a box whose corners are cut in two steps, with an outer stroke and a
// thin line inside it.
#include <array>
#include <optional>

#include "engine/ui/theme.h"

namespace game {

class PixelFrame final : public engine::StyleBox {
public:
    using StyleBox::StyleBox;

    engine::Color fill = engine::Color::rgb(0x08142b), stroke = engine::Color::rgb(0x78d9aa),
                  inner = engine::Color::rgb(0x253354);
    double notch = 12;  // what is cut from a corner, at most a quarter of the shorter side
    double outer_width = 2, inner_width = 1, inner_inset = 4;
    bool outline_only = false;
    std::optional<std::array<engine::Color, 2>> accents;  // two short bars at the upper left of large frames

    void draw(const engine::Painter& painter, const engine::Rect& area) const override;
    std::shared_ptr<StyleBox> copy() const override { return std::make_shared<PixelFrame>(*this); }

    static std::array<engine::Vec2, 20> points(const engine::Rect& area, double cut);
};

}  // namespace game
