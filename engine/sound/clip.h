#pragma once
// A recording that can be played any number of times at once. WAV lies unpacked in memory; Ogg Vorbis stays packed and
// is decoded while it plays, so that music costs little memory and starts at once.
#include <memory>

#include "engine/base/bytes.h"
#include "engine/base/result.h"

namespace engine {

struct Clip {
    static Result<std::shared_ptr<const Clip>> decode(Bytes file);  // WAV of 16 bits or Ogg Vorbis, told by its content

    double seconds() const { return static_cast<double>(frames) / rate; }

    int rate = 48000, channels = 1;     // one or two
    std::int64_t frames = 0;            // a frame has one sample for each channel
    bool loops = false;                 // the file asks for it
    std::vector<std::int16_t> samples;  // channels take turns
    Bytes packed;
};
using ClipRef = std::shared_ptr<const Clip>;

}  // namespace engine
