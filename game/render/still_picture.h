#pragma once
// What stands still in the world is drawn anew only when the view changes.
//     still.draw(painter, screen, [&](const engine::Painter& pen) { pen.at(order).picture(…); });
#include <optional>

#include "engine/canvas/painter.h"
#include "game/view/screen_mapping.h"

namespace game {

class StillPicture {
public:
    template <class Draw>
    void draw(engine::Painter painter, const ScreenMapping& screen, const Draw& draw) {
        const Navigation& navigation = screen.navigation();
        const View now{navigation.focus,   screen.anchor(), navigation.view_angle(),
                       navigation.quarter, screen.zoom(),   screen.viewport()};
        if (view_ != now) {
            view_ = now;
            drawn_.clear();
            draw(painter.onto(drawn_));
        }
        painter.replay(drawn_);
    }
    void forget() { view_.reset(); }  // once what it shows has changed

private:
    struct View {
        engine::Vec2 focus, anchor;
        double angle = 0;
        int quarter = 0;
        double zoom = 0;
        engine::Rect viewport;
        friend bool operator==(const View&, const View&) = default;
    };
    engine::DrawList drawn_;
    std::optional<View> view_;  // that it was drawn for
};

}  // namespace game
