#pragma once
// When what lies at the character's feet is free for it: one line in the lower middle, above what is said.
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "game/ui/hud_layer.h"
#include "game/ui/interface.h"

namespace game {

class LootNotice {
public:
    LootNotice(engine::Ui& ui, const Interface& interface);
    void show(std::string text);  // in each frame; empty: there is nothing to tell
    bool visible() const { return pane_.visible(); }
    void lay_out(const HudSpace& space, double bottom);  // so far above the lower edge

private:
    const Interface& interface_;
    HudLayer layer_;
    engine::Control& pane_;
    engine::Picture* sign_;
    engine::Label* text_;
};

}  // namespace game
