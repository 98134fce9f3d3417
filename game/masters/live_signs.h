#pragma once
// The signs of who is on a map, told apart by shape: the same on the chart, in the list and before the totals.
#include "engine/ui/button.h"
#include "game/masters/live_map.h"

namespace game {

class LiveSigns {
public:
    LiveSigns();

    engine::Icon icon(LiveKind kind, bool faded = false) const;  // faded: that may have changed
    static engine::Color color(LiveKind kind);

private:
    engine::TextureRef texture_;
};

}  // namespace game
