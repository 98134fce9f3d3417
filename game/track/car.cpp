#include "game/track/car.h"

#include <numbers>

namespace game {

using engine::Vec2;

namespace {

constexpr double tiny = 1e-7;
constexpr double top_speed = 39, backward_speed = 7, off_road_speed = 17;  // metres a second
constexpr double wheel_base = 2.55;
constexpr double sliding_from = 0.15;  // of the handbrake
constexpr double glances = 7;          // radians a second by which the nose turns along what it runs into

struct Hit {
    double part = 2;  // of the way; above 1: none
    Vec2 normal;
};

// From the nearest point of a box to a car beside it: its corners throw one farther aside than its faces do.
Vec2 away_from(const Course::Box& box, Vec2 place) {
    const Vec2 from = place - box.middle,
               nearest{std::clamp(from.x, -box.half.x, box.half.x), std::clamp(from.y, -box.half.y, box.half.y)};
    return (from - nearest) / std::max(tiny, (from - nearest).length());
}

// Where a way meets a box that is grown by the car's radius. Who is inside, if only by a rounding, may leave.
Hit meet(Vec2 from, Vec2 way, const Course::Box& box) {
    const Vec2 inside = from - box.middle;
    const double beside = box.half.x + Car::radius - std::abs(inside.x),
                 before = box.half.y + Car::radius - std::abs(inside.y);
    if (beside >= 0 && before >= 0) {
        const Vec2 out = beside < before ? Vec2{std::copysign(1, inside.x), 0} : Vec2{0, std::copysign(1, inside.y)};
        return dot(way, out) < 0 ? Hit{0, out} : Hit();
    }
    double enter = 0, leave = 1;
    Hit hit;
    for (double Vec2::*axis : {&Vec2::x, &Vec2::y}) {
        const double at = from.*axis - box.middle.*axis, pace = way.*axis, half = box.half.*axis + Car::radius;
        if (std::abs(pace) < tiny) {
            if (std::abs(at) > half) return {};
            continue;
        }
        const double first = (-half - at) / pace, second = (half - at) / pace;
        if (std::min(first, second) > enter) {
            enter = std::min(first, second);
            hit.normal = {};
            hit.normal.*axis = pace > 0 ? -1 : 1;
        }
        leave = std::min(leave, std::max(first, second));
        if (enter - leave > tiny) return {};
    }
    if (enter > 1 + tiny) return {};
    hit.part = enter;
    return hit;
}

}  // namespace

std::optional<Vec2> Car::sweep(const Course& course, Vec2 way) {
    std::optional<Vec2> hit;
    const auto& boxes = course.near_boxes(place);
    for (int round = 0; round < 3 && way.length() >= tiny; ++round) {
        Hit first;
        const Course::Box* met = nullptr;
        for (const std::uint16_t box : boxes)
            if (const Hit found = meet(place, way, course.boxes[box]); found.part < first.part)
                first = found, met = &course.boxes[box];
        if (first.part > 1 + tiny) {
            place += way;
            break;
        }
        place += way * std::max(0.0, first.part - 0.0005);
        hit = hit.value_or(Vec2()) + away_from(*met, place);
        way = way * (1 - first.part);
        way -= first.normal * std::min(0.0, dot(way, first.normal));  // on along the wall
    }
    const engine::Rect land = course.bounds.grown(-radius);
    const Vec2 kept{std::clamp(place.x, land.x, land.right()), std::clamp(place.y, land.y, land.bottom())};
    if (const Vec2 back = kept - place; back != Vec2()) hit = hit.value_or(Vec2()) + back / back.length();
    place = kept;
    return hit;
}

// Head-on it loses most of its speed, along a wall hardly any. The nose turns to the side that is nearer, or where the
// driver steers: so nobody is held by what they ran into.
void Car::glance(Vec2 away, double dt) {
    const Vec2 nose = ahead();
    away = away / std::max(tiny, away.length());
    const double straight = std::max(0.0, -dot(nose, away)), aside = dot(away, {nose.y, -nose.x});
    forward *= 1 - 0.64 * straight * straight;
    lateral *= 0.22;
    yaw += std::copysign(glances * straight * dt, aside + 0.3 * controls.steer);
}

void Car::step(const Course& course, double dt, double time) {
    const double speed = std::abs(forward), backward = forward < 0 ? -1 : 1;
    const double steepest = 0.52 - 0.23 * std::clamp(speed / 38, 0.0, 1.0);
    steering += (std::clamp(controls.steer, -1.0, 1.0) * steepest - steering) * std::min(1.0, 9 * dt);

    const double band = std::clamp((rpm - 1100) / 6200, 0.0, 1.0);
    const double power = 0.62 + 0.38 * std::sin(std::numbers::pi * std::clamp((band - 0.08) / 0.9, 0.0, 1.0));
    const double push = controls.throttle * 17.5 * power, brake = controls.brake * (forward >= 0 ? 32 : 18);
    const double rolling = (0.38 + 0.018 * speed * speed) * backward;
    const double before = std::exchange(
        forward, std::clamp(forward + (push - brake * backward - rolling) * dt, -backward_speed, top_speed));
    if (controls.throttle == 0 && before * forward <= 0) forward = 0;  // it comes to rest, and never turns back

    const bool on_road = course.on_road(place, radius), slides = controls.handbrake > sliding_from;
    if (!on_road && forward > off_road_speed) forward = std::max(off_road_speed, forward - 24 * dt);
    const double grip = !on_road ? 4.2 : slides ? 3.1 : 10.5;
    lateral -= lateral * std::min(0.95, grip * dt);
    yaw += forward / wheel_base * std::tan(steering) * (slides ? 1.12 : 1) * dt;

    const Vec2 nose = ahead(), right{nose.y, -nose.x};
    if (const auto away = sweep(course, (nose * forward + right * lateral) * dt)) {
        glance(*away, dt);
        collided_at = time;
    }
    const double now = std::abs(forward);
    gear = now > 28 ? 3 : now > 15 ? 2 : 1;
    rpm = std::clamp(rpm + (900 + now * (gear == 1 ? 210 : 145) - rpm) * std::min(1.0, 8 * dt), 850.0, 7600.0);
}

}  // namespace game
