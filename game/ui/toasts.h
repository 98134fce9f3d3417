#pragma once
// Short news at the lower middle of the screen, gone after a few seconds. The newest takes the place of the last.
#include "engine/ui/label.h"
#include "game/ui/design_theme.h"
#include "game/ui/hud_layer.h"

namespace game {

class Toasts {
public:
    Toasts(engine::Ui& ui, const DesignTheme& theme);
    void show(std::string text);
    void remind(std::string text);               // why a key does nothing: not again while somebody goes on pressing it
    void update(double dt, bool waits = false);  // while something else has its place, it waits
    void lay_out(const HudSpace& space, double bottom);  // that far above the lower edge

private:
    HudLayer layer_;
    engine::Control& pane_;
    engine::Label& text_;
    double left_ = 0;  // seconds
    std::string reminder_;
    double quiet_ = 0;  // seconds until the same reminder may come again
};

}  // namespace game
