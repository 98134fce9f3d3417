#pragma once
// What one hears of a race: the countdown and the start, one's laps and finish, and the motor.
#include "game/racing/race_state.h"
#include "game/sound/game_sound.h"

namespace game {

class RaceSounds {
public:
    explicit RaceSounds(GameSound& sound) : sound_(sound) {}
    ~RaceSounds() { sound_.reset_session(); }

    void update(const RaceState& state, double clock, double speed);  // the service's clock; metres a second
    void rest() { sound_.ambience(""); }                              // until the next update

private:
    struct Known {
        std::string match;
        RaceState::Phase phase = RaceState::Phase::countdown;
        int lap = 0;
        double count = 0;  // seconds to the start, whole ones
        bool finished = false;
    };
    GameSound& sound_;
    Known known_;
};

}  // namespace game
