#pragma once
// What the screen says when the own character has fallen. First one sees it fall; then everything darkens, and a band
// across the middle tells what happened and where one comes back.
#include <limits>

#include "engine/ui/window.h"
#include "game/ui/design_theme.h"
#include "game/ui/hud_space.h"

namespace game {

struct DeathPolicy {
    std::string eyebrow, title, caption, back;  // the last until somebody knows better
    engine::Color title_color;
    double fade_delay = 0, fade_seconds = 1;
    static engine::Result<DeathPolicy> load(const engine::Package& package);
};

class DeathBand {
public:
    DeathBand(engine::Ui& ui, const DesignTheme& theme, const DeathPolicy& policy);

    void say_return(std::string_view where);  // where one comes back
    void update(bool fallen, double dt);
    void lay_out(const HudSpace& space);
    void end_above(double y);  // what the player writes begins there; without room the veil has to say it alone

private:
    class Band;
    void place_band();

    engine::Ui& ui_;
    const DeathPolicy policy_;
    engine::Owned<engine::Layer> layer_;
    engine::Control& veil_;
    Band& band_;
    double since_ = 0;  // the fall, seconds
    double ends_above_ = std::numeric_limits<double>::infinity();
    HudSpace space_;
};

}  // namespace game
