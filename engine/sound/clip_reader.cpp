#include "engine/sound/clip_reader.h"

#include <algorithm>

namespace engine {
namespace {

// A clip's end rarely meets silence or the start of its loop to the sample. What follows begins where the end was
// heading, and is itself again after so many frames.
constexpr int seam = 240;

}  // namespace

void ClipReader::start(const Clip& clip, Decoder* decoder, std::int64_t at, std::int64_t loop_from) {
    clip_ = &clip;
    decoder_ = decoder;
    loop_from_ = loop_from;
    seek(at);
}

void ClipReader::seek(std::int64_t frame) {
    for (int side = 0; side < 2; ++side) last_[side] = before_last_[side] = 0;
    go_to(frame);
}

void ClipReader::go_to(std::int64_t frame) {
    at_ = std::clamp<std::int64_t>(frame, 0, clip_->frames);
    mending_ = 0;
    if (decoder_ && at_ < clip_->frames) decoder_->seek(at_);
}

int ClipReader::read(float* stereo, int count) {
    int done = 0;
    while (done < count) {
        if (at_ == clip_->frames) {
            if (loops()) go_to(loop_from_);
            mending_ = seam;
        }
        const int part = decode(stereo + 2 * done, count - done);
        if (part == 0) break;
        if (mending_ > 0) mend(stereo + 2 * done, part);
        const float* end = stereo + 2 * (done + part);
        for (int side = 0; side < 2; ++side) {
            before_last_[side] = part > 1 ? end[side - 4] : last_[side];
            last_[side] = end[side - 2];
        }
        at_ += part;
        done += part;
    }
    return done;
}

// Up to the clip's end, or of the short silence after it.
int ClipReader::decode(float* stereo, int count) {
    if (at_ >= clip_->frames) {
        const int part = static_cast<int>(std::min<std::int64_t>(count, clip_->frames + seam - at_));
        std::fill_n(stereo, 2 * part, 0.f);
        return part;
    }
    const int part = static_cast<int>(std::min<std::int64_t>(count, clip_->frames - at_));
    if (clip_->samples.empty()) return decoder_ ? decoder_->read(stereo, part) : 0;
    const bool mono = clip_->channels == 1;
    const std::int16_t* sample = clip_->samples.data() + at_ * clip_->channels;
    for (int frame = 0; frame < part; ++frame) {
        const float left = static_cast<float>(*sample++) / 32768;
        stereo[2 * frame] = left;
        stereo[2 * frame + 1] = mono ? left : static_cast<float>(*sample++) / 32768;
    }
    return part;
}

void ClipReader::mend(float* stereo, int count) {
    for (int side = 0; side < 2; ++side)
        if (mending_ == seam) step_[side] = 2 * last_[side] - before_last_[side] - stereo[side];
    for (int frame = 0; frame < count && mending_ > 0; ++frame, --mending_)
        for (int side = 0; side < 2; ++side)
            stereo[2 * frame + side] += step_[side] * static_cast<float>(mending_) / seam;
}

}  // namespace engine
