#pragma once
// Small things to own, built of boxes: a phone, a laptop, and a blade for whatever else there is.
#include "extras/space/scene.h"

namespace models {

engine::model::Node& add_keepsake(engine::model::Node& into, const std::string& kind);  // a node of that name

}  // namespace models
