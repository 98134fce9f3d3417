#include "game/items/loot_notice.h"

#include "game/ui/glass_pane.h"

namespace game {
namespace {

constexpr double widest = 330;  // logical pixels: where skills lie so near to the middle, it stands above them

}  // namespace

LootNotice::LootNotice(engine::Ui& ui, const Interface& interface)
    : interface_(interface),
      layer_(ui),
      pane_(layer_.canvas().add<GlassPane>(interface.theme, engine::Insets{10, 2, 12, 2})) {
    auto& row = pane_.add<engine::Row>(8);
    sign_ = &row.add<engine::Picture>();
    text_ = &row.add<engine::Label>();
    set_tone(*text_, Tone::news);
    pane_.set_visible(false);
}

void LootNotice::show(std::string text) {
    pane_.set_visible(!text.empty());
    if (!text.empty()) text_->set_text(std::move(text));
}

void LootNotice::lay_out(const HudSpace& space, double bottom) {
    layer_.lay_out(space);
    sign_->set_icon(interface_.icons.texture("pickup", 16, 2, interface_.display.scale()));
    text_->restyle().font_size = space.letters;
    const engine::Rect strip = space.turn_strip();
    if (space.size.x / 2 + widest / 2 > strip.x) bottom = std::max(bottom, space.size.y - strip.y + HudSpace::gap);
    pane_.attach({0.5, 1}, {0, -bottom});
}

}  // namespace game
