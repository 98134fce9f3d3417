#pragma once
// Whether one kind of sound is off, as the player chose it; kept for the next start.
#include "engine/base/signal.h"
#include "engine/files/files.h"

namespace game {

class SavedMute {
public:
    SavedMute(engine::UserFiles& files, std::string kind) : files_(files), kind_(std::move(kind)) {}
    void load(std::string file);

    bool on() const { return on_; }
    void set(bool on);
    engine::Signal<bool> changed;

private:
    engine::UserFiles& files_;
    const std::string kind_;
    std::string file_;
    bool on_ = false;
};

}  // namespace game
