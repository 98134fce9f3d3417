#pragma once
// The shared world's time, as near as this side knows it: it runs by itself from the latest stamp that was ahead of it,
// and only jumps forward. Before the first stamp it is the time of day.
#include "engine/base/clock.h"
#include "game/net/tables.h"

namespace game {

class WorldClock {
public:
    explicit WorldClock(const engine::Clock& clock) : clock_(clock) {}

    double world_ms() const;
    void align(double stamp);
    void reset() { stamp_.reset(); }

    // Takes the stamps of the own fighter's state and of every event.
    void read(const Tables& tables, std::string_view self);

private:
    const engine::Clock& clock_;
    std::optional<double> stamp_;
    double taken_at_ = 0;  // seconds of the own clock
};

}  // namespace game
