#pragma once
// A character as dialogs and the portrait show it: on foot, in its normal form, at rest, seen from the front, or with
// the face of somebody who was hit. It moves ten times a second.
#include "game/avatar/avatar.h"

namespace game {

// The largest scale up to a wished one that covers whole pixels of the screen with each pixel of the art.
double whole_scale(double wished, double screen_pixels);

class IdleFigure {
public:
    explicit IdleFigure(std::shared_ptr<Wardrobe> wardrobe) : avatar_(std::move(wardrobe)) {}

    // False: it can't be drawn, and error() says why. What waits for its pages comes with advance().
    bool wear(const Loadout& loadout);
    bool advance(double dt, bool hurt = false);  // true: there is another picture
    const std::string& error() const { return avatar_.error(); }

    bool awaits_clothes() const { return avatar_.awaits_clothes(); }  // until then it wears the last

    // Null while there is nothing to draw.
    const FigurePicture* picture() const { return dressed_ || awaits_clothes() ? avatar_.picture() : nullptr; }
    // Of the body in all its pictures, in pixels of the art from the foot point.
    const engine::Rect& bounds() const { return bounds_; }
    double middle() const { return middle_; }  // across, with all that it wears and wields

private:
    bool dress();
    void measure();

    Avatar avatar_;
    Loadout wanted_;
    bool dressed_ = false, changed_ = false;  // the latter: and that has to be drawn
    engine::Rect bounds_;
    double middle_ = 0;
    double seconds_ = 0, since_drawn_ = 0;
};

}  // namespace game
