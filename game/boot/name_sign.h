#pragma once
// The game's name above the start picture, as large as fits with whole pixels.
#include "engine/canvas/shipped_pictures.h"
#include "engine/ui/ui.h"

namespace game {

class NameSign final : public engine::Control {
public:
    explicit NameSign(const engine::Package& package);
    std::string_view text() const override { return "Brackenfold"; }

protected:
    void draw(const engine::Painter& painter) const override;

private:
    engine::TextureRef letters_;
};

}  // namespace game
