#pragma once
// Somebody who walks and runs, and the long coat that swings behind.
#include "extras/models/bake/figure.h"

namespace models {

engine::model::Model wearer();
engine::model::Model coat_body();
engine::model::Model coat_sleeves();
engine::Json wearer_motion();

}  // namespace models
