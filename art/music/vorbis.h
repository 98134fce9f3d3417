#pragma once
#include <string>

#include "art/synth/signal.h"

namespace sound {

// As Ogg Vorbis. Quality as the encoder counts it, −0.1 to 1; the encoder hears how a loop goes on.
std::string as_vorbis(const Stereo& s, float quality);

}  // namespace sound
