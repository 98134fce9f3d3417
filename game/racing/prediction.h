#pragma once
// Shows the own car where its driver has steered it by now, not where the service last saw it: what was steered since
// is driven again from there, for a quarter of a second at most. Where the service disagrees, the car glides over.
// All times are milliseconds of this machine, unless they are said to be the service's.
#include <deque>

#include "game/track/car.h"

namespace game {

class RacePrediction {
public:
    explicit RacePrediction(const Course& course) : course_(course) {}

    struct News {  // of the own car
        Car car;
        double server_time = 0, simulation_time = 0;  // the service's; the second: when the car was there
        bool drives = false;                          // not in the countdown, nor behind the finish
    };

    void set_input(const CarControls& controls, double now);
    void receive(const News& news, double now);
    void set_round_trip(double milliseconds) { round_trip_ = milliseconds; }
    std::optional<Car> sample(double now) const;  // nothing before the first news
    void reset();

private:
    struct Turn {
        double at = 0;
        CarControls controls;
    };
    Car drive(double until) const;

    const Course& course_;
    std::deque<Turn> turns_;  // of the wheel and all else, oldest first
    CarControls controls_;
    std::optional<News> news_;
    std::optional<double> clock_ahead_;  // the service's clock before ours
    double received_at_ = 0, round_trip_ = 0;
    engine::Vec2 offset_;  // what is still to be glided over, as of received_at_
    double turned_ = 0;
};

double shortest_turn(double from, double to);  // radians

}  // namespace game
