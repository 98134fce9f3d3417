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
    double measure_height(double width) const override { return shown_size(width).y; }
    void draw(const engine::Painter& painter) const override;

private:
    engine::Vec2 shown_size(double width) const;
    engine::TextureRef letters_;
};

}  // namespace game
