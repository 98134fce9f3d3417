#pragma once
// A place on the body: what is worn there, or that it is free.
#include "game/items/thumbnails.h"
#include "game/ui/interface.h"

namespace game {

class SlotButton final : public engine::Button {
public:
    SlotButton(const Interface& interface, const Thumbnails& thumbnails, std::string id, std::string label,
               std::function<void()> on_press);
    struct Worn {
        std::string kind, name;
        engine::Color color;
    };
    void show(std::optional<Worn> worn, std::string_view told);  // nothing: it is free. `told`: in the tooltip

    const std::string id;

protected:
    double measure_width() const override { return 0; }
    double measure_height(double) const override;
    void draw(const engine::Painter& painter) const override;

private:
    double draw_picture(const engine::Painter& painter) const;  // where the words begin

    const Interface& interface_;
    const Thumbnails& thumbnails_;
    const std::string label_;
    std::optional<Worn> worn_;
};

}  // namespace game
