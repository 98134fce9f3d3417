#include "game/racing/prediction.h"

#include <numbers>

namespace game {

namespace {

constexpr double farthest_ahead = 250, gliding = 110;  // ms
constexpr double jump = 6;                             // metres; from there on it isn't glided over
constexpr double remembered = 1500;                    // ms
constexpr std::size_t most_turns = 120;
constexpr double clock_drift = 0.05;  // ms, with each news

}  // namespace

double shortest_turn(double from, double to) { return std::remainder(to - from, 2 * std::numbers::pi); }

void RacePrediction::set_input(const CarControls& controls, double now) {
    if (std::exchange(controls_, controls) == controls) return;
    turns_.push_back({now, controls});
    if (turns_.size() > most_turns) turns_.pop_front();
}

void RacePrediction::receive(const News& news, double now) {
    const std::optional<Car> before = sample(now);
    // A late message must not slow the service's clock down; only a steady lag does, little by little.
    const double ahead = news.server_time - now + std::clamp(round_trip_ / 2, 0.0, 125.0);
    clock_ahead_ = clock_ahead_ ? std::max(ahead, *clock_ahead_ - clock_drift) : ahead;
    news_ = news;
    received_at_ = now;
    while (turns_.size() >= 2 && turns_[1].at < now - remembered) turns_.pop_front();

    offset_ = {}, turned_ = 0;
    if (!before || !news.drives) return;
    const Car current = drive(now);
    const engine::Vec2 offset = before->place - current.place;
    if (offset.length() >= jump) return;
    offset_ = offset;
    turned_ = shortest_turn(current.yaw, before->yaw);
}

Car RacePrediction::drive(double until) const {
    Car car = news_->car;
    const double start = news_->simulation_time - *clock_ahead_;
    const double end = std::min({until, start + farthest_ahead, received_at_ + farthest_ahead});
    if (!news_->drives || end <= start) return car;

    double at = start;
    const auto drive_to = [&](double time) {
        while (time - at > 0.00001) {
            const double step = std::min(Car::longest_step, (time - at) / 1000);
            car.step(course_, step, news_->simulation_time + at - start);
            at += step * 1000;
        }
    };
    for (const Turn& turn : turns_) {
        if (turn.at > end) break;
        if (turn.at > start) drive_to(turn.at);
        car.controls = turn.controls;
    }
    drive_to(end);
    return car;
}

std::optional<Car> RacePrediction::sample(double now) const {
    if (!news_) return {};
    Car car = drive(now);
    const double left = std::exp(-std::max(0.0, now - received_at_) / gliding);
    car.place += offset_ * left;
    car.yaw += turned_ * left;
    return car;
}

void RacePrediction::reset() {
    turns_.clear();
    news_.reset();
    clock_ahead_.reset();
    offset_ = {}, turned_ = 0;
}

}  // namespace game
