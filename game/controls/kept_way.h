#pragma once
// Where the view turns by itself, whoever is walking walks on: the keys mean what they did until the hand does
// something else.
#include "engine/base/geometry.h"

namespace game {

class KeptWay {
public:
    // `hand`: what the player steers, right and towards the viewer. `way`: what that means in the world, in this view.
    void keep(engine::Vec2 hand, engine::Vec2 way) {
        if (hand != engine::Vec2()) hand_ = hand / hand.length(), way_ = way / way.length();
    }
    engine::Vec2 follow(engine::Vec2 hand, engine::Vec2 way) {
        constexpr double same = 0.9;  // cosine
        const double length = hand.length();
        if (length == 0 || hand.x * hand_.x + hand.y * hand_.y < same * length) forget();
        return way_ == engine::Vec2() ? way : way_ * length;
    }
    void forget() { hand_ = way_ = {}; }

private:
    engine::Vec2 hand_, way_;  // each 1 long, or nothing is kept
};

}  // namespace game
