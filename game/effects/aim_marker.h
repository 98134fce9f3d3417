#pragma once
// Brackets around the enemy that a strike would turn to.
#include "engine/canvas/painter.h"
#include "game/combat/aim_model.h"
#include "game/view/moment.h"

namespace game {

// `body`: where that one stands on the screen; empty: nowhere.
void draw_aim_marker(const engine::Painter& painter, const AimModel::Policy::Marker& marker, const engine::Rect& body,
                     const Moment& now);

}  // namespace game
