#pragma once
#include "engine/ui/button.h"

namespace game {

// Around what a button shows, whatever its state. Once it is in a tree: the rest of its look stays as it is there.
inline void set_margins(engine::Button& button, engine::Insets margins) {
    engine::Look& own = button.restyle();
    for (const auto state :
         {&engine::Look::normal, &engine::Look::hover, &engine::Look::pressed, &engine::Look::disabled}) {
        own.*state = nullptr;
        const auto style = button.look(state).copy();
        style->margins = margins;
        own.*state = style;
    }
}

}  // namespace game
