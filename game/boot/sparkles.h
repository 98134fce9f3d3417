#pragma once
// Faint lights that flash over the start, each once in six seconds.
#include "engine/ui/control.h"

namespace game {

class Sparkles final : public engine::Control {
public:
    Sparkles();
    void set_active(bool active) { set_visible(active); }
    void update(double seconds);

protected:
    void draw(const engine::Painter& painter) const override;

private:
    double elapsed_ = 0, since_redraw_ = 0;
};

}  // namespace game
