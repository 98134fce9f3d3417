#pragma once
// One way of a bad connection, for tests and measurements: what is sent arrives in its order, later than it was sent. A
// lost packet is sent again, and everything behind it waits.
#include <algorithm>
#include <deque>
#include <utility>

#include "engine/base/random.h"

namespace engine {

template <class Message>
class BadWay {
public:
    explicit BadWay(Random& chance, double delay = 0.15) : chance_(chance), delay_(delay) {}  // seconds

    void send(Message message, double now) {
        constexpr double jitter = 0.04, resent_after = 0.3;
        const bool lost = chance_.unit() < 0.02;
        last_ = std::max(last_, now + delay_ + jitter * chance_.unit() + (lost ? resent_after : 0));
        under_way_.push_back({last_, std::move(message)});
    }
    void stall(double until) { last_ = std::max(last_, until); }
    template <class Take>
    void deliver(double now, Take take) {
        for (; !under_way_.empty() && under_way_.front().first <= now; under_way_.pop_front())
            take(under_way_.front().second);
    }

private:
    Random& chance_;
    const double delay_;
    double last_ = 0;
    std::deque<std::pair<double, Message>> under_way_;
};

}  // namespace engine
