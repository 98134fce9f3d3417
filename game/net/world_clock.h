#pragma once
// The shared world's time, as near as this side knows it: it runs by itself from the latest stamp that was ahead of it,
// and only jumps forward. Before the first stamp it is the time of day. While the line is broken it goes on; another
// world may have another time.
#include "engine/base/clock.h"
#include "game/net/tables.h"

namespace game {

class WorldClock {
public:
    explicit WorldClock(const engine::Clock& clock) : clock_(clock) {}

    double world_ms() const;
    void align(double stamp);
    void lose_world() { sure_ = false; }  // the next stamp counts, whatever it says

    // Takes the stamps of the own fighter's state and of every event.
    void read(const Tables& tables, std::string_view self);

private:
    const engine::Clock& clock_;
    std::optional<double> stamp_;
    bool sure_ = false;
    double taken_at_ = 0;  // seconds of the own clock
};

}  // namespace game
