#pragma once
// The browser's sound. The mixer runs beside the page, as a program of its own (web/mixer.cpp), and gets copies of what
// it plays. Until the player's first gesture browsers keep silent: what would have been heard by then is left out, and
// loops begin when they may. MP3 is unpacked by the page; a voice that is to play such a song waits for it.
#include <deque>
#include <map>

#include "engine/sound/speaker.h"

namespace engine {

class WebSpeaker final : public Speaker {
public:
    WebSpeaker();

    void lend(const ClipRef& clip) override;
    void send(const SoundCommand& command) override;
    const SoundReport& report() const override { return report_; }
    void update(double seconds) override;
    void set_paused(bool paused) override;

private:
    struct Waiting {
        SoundCommand command;
        ClipRef clip;  // of a play, whose voice may let go of it meanwhile
    };
    void pass_on(const SoundCommand& command);
    void post(const SoundCommand& command);

    SoundReport report_;
    std::map<const Clip*, std::weak_ptr<const Clip>> lent_;
    std::array<std::deque<Waiting>, most_voices> waiting_;
    std::map<int, Processor*> effects_;  // the game's own, that hear what the mixer's analysers heard
    std::vector<float> heard_;
};

}  // namespace engine
