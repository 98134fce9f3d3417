#pragma once
// The finger or the mouse that leads the brush over the map. However fast it goes it leaves no gap, and other fingers
// don't disturb it.
#include "game/masters/map_draft.h"

namespace game {

class BrushHand {
public:
    explicit BrushHand(MapDraft& draft) : draft_(draft) {}

    Brush brush;

    // Places are metres on the map.
    static constexpr int mouse = -1;
    bool press(int finger, engine::Vec2 ground);  // false: another one holds it, or painting isn't allowed
    bool holds(int finger) const { return finger_ == finger; }
    bool busy() const { return finger_.has_value(); }
    void move(engine::Vec2 ground);
    bool finish_stroke();  // true: the map has changed

private:
    struct Cell {
        int x, z;
        friend bool operator==(const Cell&, const Cell&) = default;
    };

    MapDraft& draft_;
    std::optional<int> finger_;
    std::optional<Cell> last_;  // that was stamped
};

}  // namespace game
