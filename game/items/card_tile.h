#pragma once
// One stack of cards to press: its picture on the ground of its tier, how many there are, and whether it is worn.
#include "engine/ui/button.h"
#include "game/items/item_parts.h"
#include "game/ui/design_theme.h"

namespace game {

class CardTile final : public engine::Button {
public:
    CardTile(const ItemParts& items, const DesignTheme& theme, const GearCards& cards, const CardStack& stack,
             std::function<void()> on_press, double points = 72);

protected:
    double measure_width() const override { return side_; }
    double measure_height(double) const override { return side_; }
    void draw(const engine::Painter& painter) const override;

private:
    const Thumbnails& thumbnails_;
    const CardPainter& painter_;
    const Rarity& rarity_;
    const engine::Lettering digits_;
    const std::string kind_, count_, upgrade_;
    const bool worn_;
    const double side_;
};

}  // namespace game
