#pragma once
// What lies on the glass of the training room: how the practice goes, where one stands, and a button for every deed.
#include "game/training/training_policy.h"
#include "game/ui/glass_button.h"
#include "game/ui/hud_layer.h"
#include "game/ui/interface.h"

namespace game {

class TrainingHud {
public:
    struct Uses {
        std::function<void(Practice::Deed)> press;
        std::function<void()> jump, reset, menu;
        std::function<std::string(Practice::Deed)> key_of;  // its name; empty: none
    };
    TrainingHud(engine::Ui& ui, const Interface& interface, const TrainingPolicy& policy, Uses uses);

    void lay_out(const HudSpace& space);
    void show(const Practice& practice);  // which deeds are possible
    void say(std::string status) { status_.set_text(std::move(status)); }
    void draw(engine::Painter painter, double x) const;  // where the player stands, metres along the room

private:
    struct Deed {
        Practice::Deed what;
        GlassButton& button;
    };

    const DesignTheme& theme_;
    const TrainingPolicy& policy_;
    const std::function<std::string(Practice::Deed)> key_of_;
    HudSpace space_;
    HudLayer layer_;
    engine::Label &title_, &status_, &remark_;
    GlassButton &menu_, &reset_, &jump_;
    std::vector<Deed> deeds_;
    const std::shared_ptr<PixelFrame> map_ground_;
};

}  // namespace game
