#pragma once
// The own character beside its bag, dressed as the saved inventory says; or why it can't be shown.
#include "engine/ui/label.h"
#include "game/avatar/idle_figure.h"

namespace game {

class CharacterPreview final : public engine::Control {
public:
    explicit CharacterPreview(std::shared_ptr<Wardrobe> wardrobe);

    void update_snapshot(const Inventory* inventory);  // null: there is none
    // So high, on the lower edge, and as wide as it is; 0: what fits.
    void set_figure_height(double height) { figure_height_ = height, redraw(); }

protected:
    bool tick(double dt) override;
    void draw(const engine::Painter& painter) const override;

private:
    void fail(const std::string& reason);
    void take_picture();

    std::shared_ptr<Wardrobe> wardrobe_;
    IdleFigure figure_;
    engine::TextureRef picture_;  // of it, enlarged
    double figure_height_ = 0;
    bool ready_ = false, awaits_pages_ = false;
    double patience_ = 0;  // seconds left for clothes that are on their way
    engine::Label& notice_;
};

}  // namespace game
