#pragma once
// Nobody hides the own character: through whoever stands before it, it is seen as a bright shape.
#include "engine/canvas/painter.h"
#include "game/avatar/figure_picture.h"

namespace game {

class OwnShape {
public:
    // As it is drawn in this frame: its foot in screen pixels, and how many of these to one of the art. Null: not seen.
    void set(const FigurePicture* picture, engine::Vec2 foot, double scale, int order);
    // On top of a figure that has just been drawn with this order. Nothing, unless it hides the character.
    void shine_through(const engine::Painter& painter, const FigurePicture& figure, engine::Vec2 foot, double scale,
                       int order);
    bool hidden() const { return hidden_; }  // by somebody, in this frame

private:
    std::shared_ptr<const engine::Texture> texture_;
    engine::Rect place_, body_;  // of the whole picture, and of what is always in it
    int order_ = 0;
    bool hidden_ = false;
};

}  // namespace game
