#pragma once
// The training enemy: a figure of plates on a frame, and how it fights.
#include "extras/models/bake/figure.h"

namespace models {

engine::model::Model warden();
engine::Json warden_motion();  // for the bones of that figure

}  // namespace models
