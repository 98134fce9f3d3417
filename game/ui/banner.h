#pragma once
// The ribbon above the sign-in panel: the game's name, a line below it, and a curious slime. Other children stand where
// they are placed.
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "game/ui/glyph.h"
#include "game/ui/interface.h"

namespace game {

class Banner final : public engine::Control {
public:
    explicit Banner(const Interface& interface);

protected:
    void arrange() override;
    void draw(const engine::Painter& painter) const override;

private:
    const Interface& interface_;
    const FrameDefinition::Banner& definition_;
    engine::StyleRef body_;
    engine::Color tails_;
    engine::Label *title_, *subtitle_;
    engine::Picture* badge_;
    Glyph* diamond_ = nullptr;
};

}  // namespace game
