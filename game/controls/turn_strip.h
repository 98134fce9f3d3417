#pragma once
// Turns the view by one quarter: drag it sideways, or press one of its ends.
#include "engine/files/files.h"
#include "engine/ui/control.h"
#include "game/ui/design_theme.h"
#include "game/ui/icons.h"

namespace game {

class TurnStrip final : public engine::Control {
public:
    struct Gesture {
        double turns_at = 0;     // logical pixels sideways
        double ends_beyond = 0;  // up or down: it was meant for something else
        static engine::Result<Gesture> load(const engine::Package& package);
    };
    TurnStrip(const DesignTheme& theme, const Icons& icons, Gesture gesture, std::function<void(int quarters)> turn);

    std::string_view text() const override { return "Drag to rotate"; }
    bool pointer(const engine::PointerEvent& event) override;
    bool keeps_drag() const override { return true; }

protected:
    void draw(const engine::Painter& painter) const override;

private:
    const DesignTheme& theme_;
    const std::optional<engine::Icon> left_, right_;
    const Gesture gesture_;
    const std::function<void(int)> turn_;
    std::optional<engine::Vec2> start_;  // of a drag that can still turn
};

}  // namespace game
