#pragma once
// Nobody hides the own character: through whoever stands before it, it is seen as a bright shape.
//     if (const auto shape = own_shape.pen(painter, area, order)) figure.draw(*shape, …);
#include "game/avatar/avatar.h"

namespace game {

class OwnShape {
public:
    OwnShape() : material_(std::make_shared<engine::Material>(shader())) {}
    static const engine::ShaderRef& shader();

    // As it is drawn in this frame. Null: not seen.
    void set(const FigurePicture* picture, engine::Vec2 foot, double scale, const Jolt& jolt, int order);
    // What lies in that area of the screen and was drawn with that order is drawn once more with this pen, and becomes
    // the shape wherever it hides the character. None: it hides nothing of it.
    std::optional<engine::Painter> pen(const engine::Painter& screen, const engine::Rect& area, int order);
    bool hidden() const { return hidden_; }  // by somebody, in this frame

private:
    std::shared_ptr<engine::Material> material_;  // one for all who hide it: they are drawn in the same frame
    engine::Rect place_, body_;                   // on the screen; empty: not seen
    int order_ = 0;
    bool hidden_ = false;
};

}  // namespace game
