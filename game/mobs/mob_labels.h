#pragma once
// What stands over enemies: health over whoever is hurt, and a name only over the one that a strike would turn to.
#include "engine/ui/lettering.h"
#include "game/ui/design_theme.h"
#include "game/view/captions.h"
#include "game/view/moment.h"

namespace game {

class MobLabels {
public:
    explicit MobLabels(const GameFonts& fonts);

    struct About {
        std::size_t id;
        double away;              // metres from the player
        engine::Rect body;        // on the screen
        std::string_view name;    // empty: it has its health alone
        double health, mana = 0;  // parts of all that it can have
        bool has_mana = false;
    };
    void draw(const engine::Painter& painter, const Moment& now, const About& about, Captions& captions) const;

private:
    const engine::Lettering letters_;
};

}  // namespace game
