#pragma once
// One car on a course, moved step by step by what its driver does. The world and the game both drive by it, so that a
// game can show its own car ahead of the world's answer.
#include "game/track/course.h"

namespace game {

struct CarControls {
    double throttle = 0, steer = 0, brake = 0, handbrake = 0;  // 0 to 1; steer: −1, left, to 1
    friend bool operator==(const CarControls&, const CarControls&) = default;
};

struct Car {
    static constexpr double radius = 1.05;            // metres
    static constexpr double longest_step = 1 / 60.0;  // seconds

    engine::Vec2 place;
    double yaw = 0;                   // radians; 0 looks along z, a quarter along x
    double forward = 0, lateral = 0;  // metres a second
    double steering = 0;              // of the front wheel, radians
    CarControls controls;
    double rpm = 850;
    int gear = 1;
    double collided_at = 0;  // in the caller's time

    engine::Vec2 ahead() const { return {std::sin(yaw), std::cos(yaw)}; }
    void step(const Course& course, double dt, double time = 0);  // dt: at most `longest_step`

private:
    std::optional<engine::Vec2> sweep(const Course& course, engine::Vec2 way);  // if it hits something: where away is
    void glance(engine::Vec2 away, double dt);
};

}  // namespace game
