#pragma once
// The training room as one sees it, from its side: the wall stands still, the floor moves under whoever walks and
// mirrors what is above it. Lengths are pixels of the canvas over which the controls lie; two make one of the art.
#include "engine/files/files.h"
#include "game/ui/design_theme.h"
#include "game/ui/hud_space.h"

namespace game {

class Dojo {
public:
    static constexpr float mirrored = 0.2f;  // of a figure's strength, in the floor
    struct Stand {                           // a thing with its foot
        engine::Rect source;
        engine::Vec2 foot;
        double seconds = 0;  // since the blow, when this begins
    };
    struct Art {
        engine::TextureRef room, boards, things;
        double floor_row = 0;  // where the wall ends
        Stand mat, dummy;
        std::vector<Stand> blow;  // from the dummy's left

        static engine::Result<Art> load(const engine::Package& package);
    };

    explicit Dojo(const DesignTheme& theme, const Art& art) : theme_(theme), art_(art) {}

    void lay_out(const HudSpace& space) { space_ = space, free_ = space.size; }
    void keep_within(engine::Vec2 free) { free_ = free; }  // of the canvas, from its upper left: the rest is covered
    void look_at(double x) { x_ = x; }                     // metres along the room: the view follows the player

    // Where something stands: metres along the room, and toward the viewer as it is drawn.
    engine::Vec2 point(double x, double depth) const;

    void draw(engine::Painter& painter, engine::Vec2 mat) const;
    void draw_shadow(engine::Painter& painter, engine::Vec2 foot, double radius) const;
    struct Blow {
        double seconds;  // since it landed
        bool from_left;
    };
    void draw_dummy(engine::Painter& painter, engine::Vec2 foot, const Blow& blow, double health) const;
    void draw_wood(engine::Painter painter, engine::Vec2 foot, const Blow& blow) const;  // of the dummy, alone
    void draw_beam(engine::Painter& painter, engine::Vec2 from, engine::Vec2 to) const;  // between two feet
    void draw_pulse(engine::Painter& painter, engine::Vec2 foot, double part) const;     // 0 to 1

private:
    engine::Vec2 foot() const;  // of whoever stands in the middle of the view
    void draw_boards(engine::Painter& painter, double top) const;

    const DesignTheme& theme_;
    const Art& art_;
    HudSpace space_;
    engine::Vec2 free_;
    double x_ = 0;
};

}  // namespace game
