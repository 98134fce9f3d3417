#pragma once
// Brackets around the enemy that a strike would turn to.
#include "engine/canvas/painter.h"
#include "game/combat/aim_model.h"
#include "game/view/moment.h"

namespace game {

void draw_aim_marker(const engine::Painter& painter, const AimModel::Policy::Marker& marker, engine::Vec3 target,
                     const Moment& now);

}  // namespace game
