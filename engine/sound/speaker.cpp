/*
 * Renders whole frames for the time passed and carries the fraction over in owed_, so short
 * updates lose nothing; paused time isn't made up.
 */
#include "engine/sound/speaker.h"

namespace engine {

void SilentSpeaker::update(double seconds) {
    if (paused_) return;
    owed_ += seconds * sound_rate;
    const int frames = static_cast<int>(owed_);
    owed_ -= frames;
    frames_.resize(2 * static_cast<std::size_t>(frames));
    mixer_.render(frames_.data(), frames);
    if (recording_) recording_->insert(recording_->end(), frames_.begin(), frames_.end());
}

}  // namespace engine
