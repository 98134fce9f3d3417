#pragma once
// Reads a clip frame after frame, in stereo, round its loop if it has one. It owns nothing and takes no memory.
#include <limits>

#include "engine/sound/decoder.h"

namespace engine {

class ClipReader {
public:
    static constexpr std::int64_t no_loop = std::numeric_limits<std::int64_t>::max();

    void start(const Clip& clip, Decoder* decoder, std::int64_t at, std::int64_t loop_from);
    void stop() { clip_ = nullptr; }
    void seek(std::int64_t frame);
    int read(float* stereo, int count);  // fewer than asked for: the clip is over

    const Clip* clip() const { return clip_; }  // null: stopped
    bool loops() const { return loop_from_ < clip_->frames; }
    std::int64_t loop_from() const { return loop_from_; }

private:
    void go_to(std::int64_t frame);
    int decode(float* stereo, int count);
    void mend(float* stereo, int count);

    const Clip* clip_ = nullptr;
    Decoder* decoder_ = nullptr;
    std::int64_t at_ = 0, loop_from_ = no_loop;
    float last_[2] = {}, before_last_[2] = {};
    float step_[2] = {};
    int mending_ = 0;
};

}  // namespace engine
