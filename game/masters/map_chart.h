#pragma once
// Where everybody is on a live map, seen from above with north up.
#include "game/masters/live_signs.h"
#include "game/ui/interface.h"

namespace game {

class MapChart final : public engine::Control {
public:
    MapChart(const Interface& interface, const LiveSigns& signs) : interface_(interface), signs_(signs) {}

    // Null: nothing is known. `sure`: that is how it is now; else its colours fade.
    void present(const LiveMap* map, std::string_view chosen, bool sure);

protected:
    void draw(const engine::Painter& painter) const override;

private:
    const Interface& interface_;
    const LiveSigns& signs_;
    std::optional<LiveMap> map_;
    std::string chosen_;
    bool sure_ = false;
};

}  // namespace game
