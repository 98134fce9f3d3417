#pragma once
// What disturbed the own character's movement of late, for whoever looks into a complaint about it.
#include <array>
#include <deque>
#include <string>

#include "engine/base/clock.h"

namespace game {

class MotionLog {
public:
    enum class Kind {
        stale_correction,  // came after better news; by how many milliseconds
        frame_stall,       // a frame took longer than movement follows; by how many seconds
        revision,          // the server put the character somewhere; how many metres away
        correction,        // the server disagreed; by how many metres
    };
    struct Event {
        Kind kind;
        double amount, seconds;  // of the program's clock
        std::string reason;      // as the server gave it
    };

    MotionLog(const engine::Clock& clock, std::size_t most) : clock_(clock), most_(most) {}

    void note(Kind kind, double amount, std::string reason = {}) {
        ++counts_[static_cast<std::size_t>(kind)];
        events_.push_back({kind, amount, clock_.seconds(), std::move(reason)});
        if (events_.size() > most_) events_.pop_front();
    }
    int count(Kind kind) const { return counts_[static_cast<std::size_t>(kind)]; }
    const std::deque<Event>& events() const { return events_; }  // oldest first

private:
    const engine::Clock& clock_;
    const std::size_t most_;
    std::array<int, 4> counts_{};
    std::deque<Event> events_;
};

}  // namespace game
