#pragma once
// Pictures of a place that the player may enter soon. The graphics card gets one of them in each frame, because the
// first frame there would have to wait for all.
#include <vector>

#include "engine/canvas/painter.h"

namespace game {

class EarlyPictures {
public:
    void add(engine::TextureRef picture) { waiting_.push_back(std::move(picture)); }
    void draw(engine::Painter painter) {  // a pixel that nobody sees
        if (waiting_.empty()) return;
        painter.region(waiting_.back(), {0, 0, 1, 1}, {0, 0, 1, 1}, {0, 0, 0, 0});
        waiting_.pop_back();
    }

private:
    std::vector<engine::TextureRef> waiting_;
};

}  // namespace game
