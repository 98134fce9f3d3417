#include "game/view/moment.h"

#include "game/places/solids.h"

namespace game {

int Moment::person_order(engine::Vec3 world) const {
    constexpr double toes = 0.15;  // metres before the middle: no grass grows over their shoes
    const engine::Vec2 ground = place.local(world);
    const double above = place.height(world);
    if (place.built) return view().standing_order(ground, above);
    const int order = view().depth_order(ground + view().world_axis({0, toes}));
    const Hull* thing = above > 0 && place.solids ? place.solids->below(world) : nullptr;
    return thing ? std::max(order, view().depth_order(place.local({thing->x, 0, thing->z})) + 1) : order;
}

}  // namespace game
