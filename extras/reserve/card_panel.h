#pragma once
// A gear card in full: the frame of its tier around all that can be said about it.
#include "engine/ui/containers.h"
#include "game/items/card_painter.h"

namespace reserve {

class CardPanel final : public engine::Margin {
public:
    CardPanel(const game::CardPainter& painter, const game::Rarity& rarity)
        : Margin(engine::Insets{16, 16, 21, 22}), painter_(painter), rarity_(rarity) {}

protected:
    void draw(const engine::Painter& painter) const override {
        painter_.frame(painter, {2, 2, size().x - 7, size().y - 8}, rarity_);  // its shadow falls beside it
    }

private:
    const game::CardPainter& painter_;
    const game::Rarity& rarity_;
};

}  // namespace reserve
