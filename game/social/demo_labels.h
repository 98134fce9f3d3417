#pragma once
// Names over the people of the world's own who join anybody's party, and what each is good at.
#include "game/live/peers.h"
#include "game/ui/design_theme.h"
#include "game/view/captions.h"
#include "game/view/moment.h"

namespace game {

class DemoLabels {
public:
    explicit DemoLabels(const GameFonts& fonts);
    void draw(const engine::Painter& painter, const Moment& now, const Peers& peers, Captions& captions) const;

private:
    const engine::Lettering letters_;
};

}  // namespace game
