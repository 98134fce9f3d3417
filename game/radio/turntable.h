#pragma once
// One of the radio's two decks. Its record turns while it plays.
#include "engine/canvas/resources.h"
#include "engine/ui/control.h"
#include "game/ui/interface.h"

namespace game {

struct TurntableArt {
    engine::TextureRef page;
    engine::Vec2 deck;   // pixels, one deck above the other
    engine::Rect label;  // of the record, on its deck
    int turns = 0, turns_in_a_row = 0;

    static engine::Result<TurntableArt> load(const engine::Package& package);
};

class Turntable final : public engine::Control {
public:
    Turntable(const TurntableArt& art, int side);
    void update(double dt, bool spins);

protected:
    double measure_width() const override;
    double measure_height(double width) const override;
    void draw(const engine::Painter& painter) const override;

private:
    double zoom(double width) const;

    const TurntableArt& art_;
    const int side_;
    double turned_ = 0;  // of a whole turn
    int shown_ = 0;
};

}  // namespace game
