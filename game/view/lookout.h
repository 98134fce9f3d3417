#pragma once
// Where what one comes for lies behind the camera: there the view turns to it, and back when one leaves.
#include <optional>

#include "engine/files/files.h"

namespace game {

class Lookout {
public:
    struct Spot {
        engine::Rect ground;  // x and z in the place
        int quarter = 0;      // from which it is seen
        static engine::Result<Spot> load(const engine::Package& package);
    };
    explicit Lookout(const Spot& spot) : spot_(spot) {}

    // The quarter that the view has to turn to now.
    std::optional<int> visit(engine::Vec2 character, int quarter);
    void arrive() { there_.reset(), before_.reset(); }  // who comes from elsewhere looks ahead first

private:
    const Spot spot_;
    std::optional<bool> there_;
    std::optional<int> before_;  // the quarter to turn back to
};

}  // namespace game
