#pragma once
// Something to read while a scene loads: what happens now, and a tip that changes every seven seconds.
#include "engine/base/random.h"
#include "engine/ui/containers.h"
#include "engine/ui/label.h"
#include "game/ui/design_theme.h"

namespace game {

class LoadingTips final : public engine::Control {
public:
    LoadingTips(std::string phase_text, int first_tip, const DesignTheme& theme);
    static int any_tip(engine::Random& random);

    void set_phase(std::string text) { phase_->set_text(std::move(text)); }
    void update(double seconds);

protected:
    void arrange() override;

private:
    void show_tip(bool by_finger);
    const DesignTheme& theme_;
    engine::Label *phase_, *caption_, *tip_;
    engine::Panel* box_;
    int tip_index_;
    double elapsed_ = 0;  // of the tip that is shown
};

}  // namespace game
