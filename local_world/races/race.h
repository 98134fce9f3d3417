#pragma once
// One race, from the countdown to the last of its cars. People and computer drivers steer by the same physics; a driver
// of the world's own looks a little ahead and has the same pedals as everybody else. It knows no accounts and no lines.
#include "engine/base/json.h"
#include "engine/base/random.h"
#include "game/track/car.h"

namespace local_world {

class Race {
public:
    struct Driver {
        std::string name;
        std::uint32_t mask = 0;          // armour
        std::vector<std::string> kinds;  // clothes
        double pace = 1;                 // how far the throttle goes down
        double lift = 0;                 // how much of it is taken back in tight bends
        double line = 0;                 // metres right of the middle of the road
    };
    struct Rules {
        game::Course course;
        int course_revision = 0;
        std::size_t grid = 0;  // cars
        int laps = 0;
        std::int64_t countdown_msec = 0, race_msec = 0;
        std::vector<Driver> drivers;        // as many as may be needed
        std::vector<std::string> arrivals;  // what one is told, by place
    };
    struct Person {
        std::string name;
        std::uint32_t mask = 0;
        std::vector<std::string> kinds;
    };

    Race(const Rules& rules, std::string id, const std::vector<Person>& people, engine::Random random,
         std::int64_t now);

    void advance(std::int64_t now);
    void steer(std::size_t person, const game::CarControls& controls, std::int64_t sequence);
    void let_go(std::size_t person);   // of all pedals: nobody is there
    void recover(std::size_t person);  // onto the road, at rest
    void give_up(std::size_t person);  // its car stays where it is

    const std::string& id() const { return id_; }
    bool complete() const { return complete_; }
    bool finished(std::size_t person) const { return racers_[person].finished_at != 0; }
    int place(std::size_t person) const;  // from 1
    // For one of the people, as the game reads it.
    engine::Json told_to(std::size_t person) const;

private:
    struct Racer {
        std::string name;
        std::uint32_t mask = 0;
        std::vector<std::string> kinds;
        const Driver* driver = nullptr;  // null: a person
        game::Car car;
        int node = 0;                 // of the course, the nearest behind or at the car
        int checkpoint = 0, lap = 0;  // passed; completed
        std::int64_t sequence = 0;    // of the last input
        std::int64_t finished_at = 0;
        bool left = false;
    };
    void line_up(Racer& racer, std::size_t place);
    void follow_road(Racer& racer);
    double turn_ahead(const Racer& racer, double line) const;  // to keep so far right of the middle; −1 to 1
    game::CarControls drive(const Racer& racer) const;
    game::CarControls roll_out(const Racer& racer) const;
    double throttle(const Racer& racer) const;  // of a driver of the world's own, on a straight
    bool ahead(const Racer& a, const Racer& b) const;
    int nodes_passed(const Racer& racer) const;  // since the start

    const Rules& rules_;
    const std::string id_;
    std::vector<Racer> racers_;  // people first
    const std::int64_t starts_at_, ends_at_;
    std::int64_t now_;
    double driven_ = 0;  // milliseconds of the race that have been driven
    bool complete_ = false;
};

}  // namespace local_world
