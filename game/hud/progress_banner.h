#pragma once
// Two lines at the upper middle of the screen: how far a common undertaking is, and who takes part.
#include "engine/ui/containers.h"
#include "engine/ui/label.h"
#include "game/ui/hud_layer.h"
#include "game/ui/interface.h"

namespace game {

class ProgressBanner {
public:
    ProgressBanner(engine::Ui& ui, const Interface& interface);

    void show(std::string progress, std::string company);
    void hide();
    void lay_out(const HudSpace& space);

private:
    HudLayer layer_;
    engine::Column& lines_;
    engine::Label &progress_, &company_;
};

}  // namespace game
