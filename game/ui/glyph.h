#pragma once
// A tiny drawing of whole squares: what a field is for, or an ornament.
#include "engine/ui/text_field.h"
#include "game/ui/frame_definition.h"

namespace game {

class Glyph final : public engine::Control {
public:
    Glyph(std::string role, engine::Color tint) : role_(std::move(role)), tint_(tint) {}

    // At the left inside a field, with the field's text to the right of it.
    static Glyph& add_to(engine::TextField& field, std::string role, engine::Color tint,
                         const FrameDefinition& definition);

protected:
    void draw(const engine::Painter& painter) const override;

private:
    std::string role_;  // an unknown one shows a diamond
    engine::Color tint_;
};

}  // namespace game
