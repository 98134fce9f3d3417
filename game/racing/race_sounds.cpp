#include "game/racing/race_sounds.h"

namespace game {

void RaceSounds::update(const RaceState& state, double clock, double speed) {
    constexpr double first_count = 3;
    const Racer& self = state.self();
    const Known now{state.match, state.phase, self.lap, std::ceil((double(state.starts_at) - clock) / 1000),
                    self.finished};
    const Known before = std::exchange(known_, now);
    const bool playing = now.phase == RaceState::Phase::playing;
    if (before.match == now.match) {  // whoever joins later has missed what happened
        if (playing && before.phase == RaceState::Phase::countdown) sound_.play_action("race-start");
        if (now.phase == RaceState::Phase::countdown && now.count < before.count && now.count > 0 &&
            now.count <= first_count)
            sound_.play_action("race-count");
        if (now.finished && !before.finished)
            sound_.play_action("race-finish");
        else if (now.lap > before.lap)
            sound_.play_action("race-lap");
    }
    sound_.ambience(playing && !now.finished ? "race-motor" : "");
    sound_.set_ambience_speed(0.85 + std::clamp(std::abs(speed) / 30, 0.0, 0.7));
}

}  // namespace game
