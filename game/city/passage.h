#pragma once
// The player's way through a portal, whoever offers it. The world decides: it puts the character there, refuses in
// words, or never answers. Meanwhile one walks on where one is.
#include "game/live/live_controller.h"
#include "game/net/world_link.h"
#include "game/ui/prompt.h"

namespace game {

class Passage {
public:
    Passage(WorldLink world, LiveController& live, Prompt& prompt) : world_(world), live_(live), prompt_(prompt) {}

    void ask(std::string_view portal);  // once, until there is an answer
    void refuse(std::string reason);
    void arrive();                               // the character is in another place
    void lose_world() { waited_.reset(); }       // nobody will answer any more
    void update(double dt, bool reads = false);  // the pictures of where one is

    bool waits() const { return waited_.has_value(); }  // for the world's answer
    bool wanted() const { return wanted_; }             // the player had asked for the last arrival
    bool rides() const;                                 // or flies: nobody gets in like that

private:
    const WorldLink world_;
    LiveController& live_;
    Prompt& prompt_;
    std::optional<double> waited_;  // seconds for an answer
    double reads_for_ = 0;          // seconds
    bool wanted_ = false;
};

}  // namespace game
