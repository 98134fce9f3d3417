#pragma once
// Where the player chooses how many pixels are drawn.
#include "game/settings/choice_dialog.h"
#include "game/settings/render_quality.h"

namespace game {

class GraphicsDialog {
public:
    GraphicsDialog(engine::Ui& ui, const Interface& interface, RenderQuality& quality);
    void open() { dialog_.open(quality_.selected()); }

private:
    RenderQuality& quality_;
    ChoiceDialog dialog_;
};

}  // namespace game
