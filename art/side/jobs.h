#pragma once
// The jobs of the race; those of the training room stand beside their list.
#include "art/core/bakery.h"

namespace art::beside {

void bake_course(Tray& tray);      // the circuit, as game and server read it
void bake_street(Tray& tray);      // what lies and stands around it
void bake_sprites(Tray& tray);     // in all sizes
void bake_definition(Tray& tray);  // pins the first two

}  // namespace art::beside
