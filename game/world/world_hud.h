#pragma once
// What lies over the world at all times: where one is and how things stand, the jump, and the turns of the view.
#include "engine/app/services.h"
#include "engine/ui/button.h"
#include "engine/ui/containers.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"
#include "game/ui/hud_space.h"

namespace game {

struct HudLayout {  // logical pixels, from the right edge of the view
    struct Place {
        double right_inset = 0, top = 0, width = 0, height = 0;
        engine::Rect on(double view_width) const { return {view_width - right_inset, top, width, height}; }
    };
    struct Turn {
        std::string label, direction;
        int steps = 0;  // quarters
        Place place;
    };
    std::string jump_label;
    Place jump;
    std::vector<Turn> turns;

    static engine::Result<HudLayout> load(const engine::Package& package);
};

class WorldHud {
public:
    static constexpr int order = 2;  // of its layer

    WorldHud(engine::Services& services, HudLayout layout, std::function<void()> jump,
             std::function<void(int steps)> turn);
    void lay_out(const HudSpace& space);
    void set_status(std::string text) { status_.set_text(std::move(text)); }

private:
    const HudLayout layout_;
    engine::Owned<engine::Layer> layer_;
    engine::Control& canvas_;
    engine::Column& lines_;
    engine::Label &header_, &status_;
    engine::Button& jump_;
    std::vector<engine::Button*> turns_;
};

}  // namespace game
