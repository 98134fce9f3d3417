#include "game/items/loot_notice.h"

#include "game/ui/glass_pane.h"

namespace game {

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
    pane_.attach({0.5, 1}, {0, -bottom});
}

}  // namespace game
