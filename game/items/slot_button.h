#pragma once
// A place on the body: what is worn there, or that it is free.
#include "engine/ui/button.h"
#include "game/ui/interface.h"

namespace game {

class SlotButton final : public engine::Button {
public:
    SlotButton(const Interface& interface, std::string id, std::string label, std::function<void()> on_press);
    // An empty name: nothing is worn there. `told`: more of it, in the tooltip.
    void show(std::string name, engine::Color color, std::string_view told);

    const std::string id;

protected:
    double measure_width() const override { return 0; }
    double measure_height(double) const override;
    void draw(const engine::Painter& painter) const override;

private:
    const Interface& interface_;
    const std::string label_;
    std::string name_;
    engine::Color color_;
};

}  // namespace game
