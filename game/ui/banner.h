#pragma once
// The ribbon above the sign-in panel: the game's name, a line below it, and a curious slime. Other children stand where
// they are placed.
#include "engine/ui/label.h"
#include "game/ui/design_theme.h"
#include "game/ui/glyph.h"

namespace game {

class Banner final : public engine::Control {
public:
    Banner(const DesignTheme& theme, const FrameDefinition& definition);

protected:
    void arrange() override;
    void draw(const engine::Painter& painter) const override;

private:
    const FrameDefinition::Banner definition_;
    engine::StyleRef body_;
    engine::Color tails_;
    engine::Label *title_, *subtitle_;
    Glyph *badge_, *diamond_ = nullptr;
};

}  // namespace game
