#pragma once
// The own character beside its bag, dressed as the saved inventory says; or why it can't be shown.
#include "engine/ui/label.h"
#include "game/avatar/idle_figure.h"

namespace game {

class CharacterPreview final : public engine::Control {
public:
    explicit CharacterPreview(std::shared_ptr<Wardrobe> wardrobe);

    void update_snapshot(const Inventory* inventory);  // null: there is none

protected:
    bool tick(double dt) override;
    void draw(const engine::Painter& painter) const override;

private:
    void fail(const std::string& reason);

    std::shared_ptr<Wardrobe> wardrobe_;
    IdleFigure figure_;
    bool ready_ = false, awaits_pages_ = false;
    double patience_ = 0;  // seconds left for clothes that are on their way
    engine::Label& notice_;
};

}  // namespace game
