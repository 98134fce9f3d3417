#pragma once
// A match as the racing service tells it, twenty times a second.
#include <optional>
#include <string>

#include "engine/base/json.h"
#include "game/track/car.h"

namespace game {

struct Racer {
    std::string id, name;
    bool bot = false, finished = false;
    int mask = 0;                    // the armour it wears
    std::vector<std::string> kinds;  // and its clothes, where the service tells them
    Car car;
    int lap = 0, checkpoint = 0;  // laps completed; the last checkpoint passed
    int place = 0;                // from 1, where the service tells it
    std::optional<std::int64_t> accepted_input, applied_input;

    int progress() const { return lap * 1000 + checkpoint; }
};

struct RaceState {
    enum class Phase { countdown, playing, complete };
    static constexpr std::size_t most_racers = 8;

    std::string match;
    int course_revision = 0;
    std::int64_t server_time = 0, simulation_time = 0;  // milliseconds; the second: of what it shows
    std::int64_t starts_at = 0, ends_at = 0;
    Phase phase = Phase::countdown;
    std::string message, self_id;
    std::optional<std::int64_t> last_input;  // of one's own that the service knows of
    std::vector<Racer> racers;

    // Nothing for what makes no sense as a whole.
    static std::optional<RaceState> read(const engine::Json& json);

    const Racer& self() const { return *std::ranges::find(racers, self_id, &Racer::id); }  // it is always there
    bool over_for_self() const { return phase == Phase::complete || self().finished; }
    int place_of(const Racer& racer) const;  // from 1
};

}  // namespace game
