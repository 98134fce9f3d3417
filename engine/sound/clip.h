#pragma once
// A recording that can be played any number of times at once. WAV lies unpacked in memory; Ogg Vorbis and MP3 stay
// packed and are decoded while they play, so that music costs little memory and starts at once.
#include <memory>

#include "engine/base/bytes.h"
#include "engine/base/result.h"
#include "engine/sound/feed.h"

namespace engine {

struct Clip {
    // WAV of 16 bits, Ogg Vorbis or MP3, told by its content.
    static Result<std::shared_ptr<const Clip>> decode(Bytes file);
    static std::shared_ptr<const Clip> live(std::shared_ptr<Feed> feed);  // endless; silent while nothing comes

    double seconds() const { return static_cast<double>(frames) / rate; }

    int rate = 48000, channels = 1;     // one or two
    std::int64_t frames = 0;            // a frame has one sample for each channel
    bool loops = false;                 // the file asks for it
    std::vector<std::int16_t> samples;  // channels take turns
    Bytes packed;                       // instead: the file
    std::shared_ptr<Feed> feed;         // instead: where it comes from
};
using ClipRef = std::shared_ptr<const Clip>;

}  // namespace engine
