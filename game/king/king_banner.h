#pragma once
// At the upper middle of the screen, near the King: how much of him is left, and what to do now.
#include "game/king/king_state.h"
#include "game/ui/hud_layer.h"
#include "game/ui/interface.h"

namespace game {

class KingBanner {
public:
    KingBanner(engine::Ui& ui, const Interface& interface);

    void show(const KingState::Boss& boss, std::string advice);
    void hide();
    void lay_out(const HudSpace& space);

private:
    class Pane;
    HudLayer layer_;
    Pane& pane_;
};

}  // namespace game
