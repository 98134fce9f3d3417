/*
 * Shows one stack of cards as a square button. The texts and the worn mark are copied when the
 * tile is made, so a changed stack needs a new tile, while thumbnails, painter and rarity are held
 * by reference and must outlive it. Drawing goes from the back forwards: frame, ground, picture,
 * highlight, writing, and last the veil of a disabled tile.
 */
#include "game/items/card_tile.h"

#include <fmt/format.h>

#include "engine/ui/ui.h"

namespace game {

using engine::Color;
using engine::Rect;

namespace {

constexpr engine::Vec2 up{0, 22}, aside{16, 0};  // to the corners of the sign for what has no picture

// A level that is missing, zero or negative gives an empty text, which draw leaves out; 3 gives
// "+3".
std::string upgrade_of(const OwnedItem& item) {
    const std::int64_t level = engine::integer_or(item.record, "upgradeLevel", 0);
    return level > 0 ? fmt::format("+{}", level) : "";
}

}  // namespace

CardTile::CardTile(const ItemParts& items, const DesignTheme& theme, const GearCards& cards, const CardStack& stack,
                   std::function<void()> press, double points)
    : Button({}, std::move(press)),
      thumbnails_(items.thumbnails),
      painter_(items.painter),
      rarity_(cards.rarity(*stack.item)),
      digits_{theme.fonts().small, theme.small_font(), theme.palette().edge, 2},
      kind_(stack.item->kind),
      count_(stack.count > 1 ? fmt::format("×{}", stack.count) : ""),
      upgrade_(upgrade_of(*stack.item)),
      worn_(stack.item->equipped),
      side_(theme.points(points)) {
    set_focusable(false);
    const std::string& name = cards.info(*stack.item).name;
    set_accessible_name(name);
    // Names the count even for a single card, where the tile itself shows none.
    set_tooltip(fmt::format("{} ×{} — Click for details", name, stack.count));
}

void CardTile::draw(const engine::Painter& painter) const {
    const Rect area{0, 0, size().x, size().y}, inside = area.grown(-6);
    engine::Painter pen = painter;
    painter_.frame(pen, area.grown(-2), rarity_);
    // Covers the muted ground that the frame has just painted. On a tile of 72 the frame is 68
    // wide with a unit of 2, so this ground begins at 6, just where the rim in the tier's colour
    // ends.
    painter_.ground(pen, inside, rarity_.tier, true);
    // The scale turns the tile's units into physical pixels. If no picture was drawn, an outlined
    // diamond in the tier's colour takes its place.
    if (!thumbnails_.draw(pen, kind_, inside, global_scale() * ui()->view().physical_per_logical)) {
        const engine::Vec2 middle = area.center();
        const engine::Vec2 sign[] = {middle - up, middle + aside, middle + up, middle - aside};
        pen.polyline(sign, rarity_.color, 2, true);
    }
    if (hovered() || held()) pen.frame(inside, Color{1, 1, 1, held() ? 0.9f : 0.5f}, 2);
    const double line = digits_.line_height();
    if (!count_.empty())
        digits_.draw(pen, count_, {area.right() - 7 - digits_.width(count_), area.bottom() - 5 - line}, Color{});
    if (!upgrade_.empty())
        digits_.draw(pen, upgrade_, {area.right() - 7 - digits_.width(upgrade_), 6}, Color::rgb(0xf7d271));
    const double marks = area.bottom() - 10;  // the tier's
    // One bar per tier, so tier 3 has them at 8, 14 and 20 and tier 0 has none. The "E" below
    // stands above the bars, or without them sinks to the height of the count.
    for (int i = 0; i < rarity_.tier; ++i) pen.rect({8.0 + 6 * i, marks, 4, 2}, rarity_.color);
    if (worn_) digits_.draw(pen, "E", {8, (rarity_.tier ? marks : area.bottom() - 5) - line}, Color::rgb(0x83dcb3));
    if (!enabled()) pen.rect(area, Color::rgb(0x0b1325, 0.4f));
}

}  // namespace game
