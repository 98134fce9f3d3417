#pragma once
// The doors of the city. Whoever stands at one sees above it where it leads, and can ask to go there: it slides open
// first.
#include "game/city/passage.h"
#include "game/places/places.h"
#include "game/render/landscape.h"

namespace game {

class Doors {
public:
    struct Policy {
        double height_tolerance = 0;             // metres off the floor
        engine::Vec2 mobile_size, desktop_size;  // of the prompt, logical pixels
        double inset = 0;                        // which it keeps from the edges of the screen

        static engine::Result<Policy> load(const engine::Package& package);
    };

    Doors(const Places& places, const Policy& policy, const DesignTheme& theme, Passage& passage, Prompt& prompt)
        : places_(places), policy_(policy), theme_(theme), passage_(passage), prompt_(prompt) {}

    void update(const Moment& now);
    void draw(const engine::Painter& painter, const Moment& now, Landscape& landscape) const;

private:
    bool open(const Door& door, const Moment& now) const;
    void enter(const Door& door);
    void slide(double dt);

    const Places& places_;
    const Policy policy_;
    const DesignTheme& theme_;
    Passage& passage_;
    Prompt& prompt_;
    const Door* opening_ = nullptr;  // the one that is being used
    double opened_ = 0;              // 0 to 1
    bool asked_ = false;             // the world, to let the player in
};

}  // namespace game
