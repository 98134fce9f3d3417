#pragma once
// The pictures of the player's plate: the character at rest inside the ring of health and mana with its numbers below,
// and the bar of its stamina.
#include "engine/ui/control.h"
#include "game/avatar/idle_figure.h"
#include "game/hud/vitals.h"
#include "game/ui/design_theme.h"

namespace game {

class PortraitCard final : public engine::Control {
public:
    PortraitCard(const PortraitPolicy& policy, const GameFonts& fonts, std::shared_ptr<Wardrobe> wardrobe);

    void show(const Vitals& vitals);
    void animate_figure(double dt, const Loadout& worn, bool lies);
    std::string_view text() const override { return told_; }

protected:
    void draw(const engine::Painter& painter) const override;

private:
    void draw_bust(engine::Painter& painter) const;

    const PortraitPolicy& policy_;
    engine::FontRef font_;
    PixelFrame pane_, plaque_;
    IdleFigure figure_;
    std::shared_ptr<engine::Texture> ring_;
    Vitals vitals_;
    std::string told_;  // to screen readers
};

class StaminaBar final : public engine::Control {
public:
    StaminaBar(const PortraitPolicy& policy, const GameFonts& fonts);
    void show(const Metric& stamina);

protected:
    void draw(const engine::Painter& painter) const override;

private:
    const PortraitPolicy& policy_;
    engine::FontRef font_;
    Metric stamina_;
};

}  // namespace game
