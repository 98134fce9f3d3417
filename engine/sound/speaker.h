#pragma once
// Where mixed sound goes: a device, a browser page, or memory. Each has a mixer at work, wherever that runs.
#include <vector>

#include "engine/sound/mixer.h"

namespace engine {

class Speaker {
public:
    virtual ~Speaker() = default;
    virtual void lend(const ClipRef&) {}  // before it is played: for a mixer that needs a copy
    virtual void send(const SoundCommand& command) = 0;
    virtual const SoundReport& report() const = 0;
    virtual void update(double seconds) = 0;   // once a frame: this long has passed
    virtual void set_paused(bool paused) = 0;  // once paused, the mixer rests
};

// Nothing is heard, and everything goes on as if it were: for tests, and where there is no device.
class SilentSpeaker final : public Speaker {
public:
    void send(const SoundCommand& command) override { mixer_.take(command); }
    const SoundReport& report() const override { return mixer_.report(); }
    void update(double seconds) override;
    void set_paused(bool paused) override { paused_ = paused; }

    // What is played from now on, in stereo. Null: it is thrown away.
    void record_into(std::vector<float>* recording) { recording_ = recording; }

private:
    Mixer mixer_;
    std::vector<float> frames_;
    std::vector<float>* recording_ = nullptr;
    double owed_ = 0;  // frames
    bool paused_ = false;
};

}  // namespace engine
