#pragma once
#include <string>

#include "art/synth/signal.h"

namespace sound {

struct VorbisForm {
    float quality = 0;  // as the encoder counts it, −0.1 to 1
    int rate = sound::rate;
    bool loops = false;  // then the encoder hears how it goes on
};
// As Ogg Vorbis, of one channel or two.
std::string as_vorbis(const std::vector<const Mono*>& channels, const VorbisForm& form);

}  // namespace sound
